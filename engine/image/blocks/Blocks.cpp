#include "engine/image/blocks/Blocks.h"

#include <algorithm>
#include <cstring>

namespace cc {

using enum PixelFormat;

static bool isETC1(PixelFormat format) { return format >= ETC1_ATLAS_ALPHA && format <= ETC; }

/// Blocks on the right and lower edge may reach out of the picture: only what lies inside is written.
template<std::size_t Channels, class DecodeBlock>
static void writeBlocks(const std::uint8_t* blocks, std::size_t blockSize, int width, int height, std::uint8_t* pixels,
    DecodeBlock decodeBlock)
{
    for (int y = 0; y < height; y += 4) {
        for (int x = 0; x < width; x += 4, blocks += blockSize) {
            const Block block = decodeBlock(blocks);
            const int columns = std::min(width - x, 4), rows = std::min(height - y, 4);
            for (int row = 0; row < rows; ++row) {
                std::uint8_t* out = pixels + (std::size_t(y + row) * width + x) * Channels;
                for (int column = 0; column < columns; ++column, out += Channels)
                    std::memcpy(out, &block[row * 4 + column], Channels);
            }
        }
    }
}

PixelFormat decodedFormat(PixelFormat compressed) { return isETC1(compressed) ? RGB888 : RGBA8888; }

void decodeBlocks(
    PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height, std::span<std::uint8_t> pixels)
{
    if (format >= PVRTC4 && format <= PVRTC2A) return decodePVRTC(format, blocks, width, height, pixels);

    const std::size_t blockSize = getPixelDataSize(format, 4, 4);
    if (isETC1(format)) {
        writeBlocks<3>(blocks.data(), blockSize, width, height, pixels.data(), decodeETC1Block);
    } else {
        const auto decodeBlock = format >= ATC_RGB ? decodeATCBlock : decodeS3TCBlock;
        writeBlocks<4>(blocks.data(), blockSize, width, height, pixels.data(),
            [&](const std::uint8_t* bytes) { return decodeBlock(format, bytes); });
    }
}

}
