#include "engine/image/blocks/Blocks.h"

#include <algorithm>
#include <cstring>

namespace cc {

/// Decodes all blocks. Those at the right and bottom edge may extend beyond the image, so pixels outside are skipped.
template<std::size_t Channels, Block decodeBlock(PixelFormat, const std::uint8_t*)>
static void decodeAll(
    PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height, std::span<std::uint8_t> pixels)
{
    const std::size_t blockSize = getPixelDataSize(format, 4, 4);
    const std::uint8_t* in = blocks.data();
    for (int y = 0; y < height; y += 4) {
        for (int x = 0; x < width; x += 4, in += blockSize) {
            const Block block = decodeBlock(format, in);
            const int columns = std::min(width - x, 4), rows = std::min(height - y, 4);
            for (int row = 0; row < rows; ++row) {
                std::uint8_t* out = pixels.data() + (std::size_t(y + row) * width + x) * Channels;
                for (int column = 0; column < columns; ++column, out += Channels)
                    std::memcpy(out, &block[row * 4 + column], Channels);
            }
        }
    }
}

constexpr BlockDecoder pvrtcBlocks{decodePVRTC, PixelFormat::RGBA8888, true};
constexpr BlockDecoder etc1Blocks{decodeAll<3, decodeETC1Block>, PixelFormat::RGB888};
constexpr BlockDecoder s3tcBlocks{decodeAll<4, decodeS3TCBlock>, PixelFormat::RGBA8888};
constexpr BlockDecoder atcBlocks{decodeAll<4, decodeATCBlock>, PixelFormat::RGBA8888};

}
