// ETC1: each half of a block has a colour of its own, and each pixel makes it lighter or darker by a step from a table.
#include "engine/base/ByteReader.h"
#include "engine/image/blocks/Blocks.h"

#include <algorithm>

namespace cc {

static constexpr int steps[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

/// The values of one channel for both halves. The byte has either two values of 4 bits, or one of 5 bits and a
/// difference of 3 bits.
static std::array<int, 2> readChannel(int byte, bool differential)
{
    if (!differential) return {(byte >> 4) * 17, (byte & 15) * 17};
    const auto expand = [](int fiveBits) { return fiveBits << 3 | fiveBits >> 2; };
    const int base = byte >> 3, difference = ((byte & 7) ^ 4) - 4;
    return {expand(base), expand((base + difference) & 31)};
}

Block decodeETC1Block(PixelFormat, const std::uint8_t* bytes)
{
    const int flags = bytes[3];
    const bool differential = flags & 2, upperAndLowerHalf = flags & 1;
    const auto red = readChannel(bytes[0], differential), green = readChannel(bytes[1], differential),
               blue = readChannel(bytes[2], differential);
    const int tables[2] = {flags >> 5, flags >> 2 & 7};
    const int negative = bytes[4] << 8 | bytes[5],
              large = bytes[6] << 8 | bytes[7];   // one bit for each pixel, column by column

    Block block;
    for (int x = 0; x < 4; ++x) {
        for (int y = 0; y < 4; ++y) {
            const int half = (upperAndLowerHalf ? y : x) / 2, bit = x * 4 + y;
            const int size = steps[tables[half]][large >> bit & 1], step = negative >> bit & 1 ? -size : size;
            const auto lit = [&](int channel) { return std::uint8_t(std::clamp(channel + step, 0, 255)); };
            block[y * 4 + x] = {lit(red[half]), lit(green[half]), lit(blue[half]), 255};
        }
    }
    return block;
}

}
