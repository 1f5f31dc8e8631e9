// PVRTC: two small images, with one pixel for each block, are scaled up smoothly. Each pixel of the result has a weight
// for mixing the two. The image wraps around at its edges.
#include "engine/base/ByteReader.h"
#include "engine/image/blocks/Blocks.h"

#include <algorithm>

namespace cc {

namespace {

constexpr int blockHeight = 4;

/// Red, green, blue and alpha of the first small image, then of the second one. Colours go up to 31, alpha up to 30.
using Endpoints = std::int16_t __attribute__((vector_size(16)));

/// The share of the second image in a pixel, in eighths, or a code such as fromAll for interpolating it.
using Weight = std::uint8_t;
constexpr Weight hole = 16;                                     // added for a transparent pixel
constexpr Weight fromAll = 32, fromRow = 33, fromColumn = 34;   // the mean of the neighbours' weights
constexpr Weight weights[4] = {0, 3, 5, 8}, weightsWithHole[4] = {0, 4, 4 + hole, 8};

class Decoder {
public:
    Decoder(PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height);
    void write(int width, int height, bool hasAlpha, std::uint8_t* out) const;

private:
    void readBlock(std::span<const std::uint8_t> bytes, int blockX, int blockY);
    void readPackedWeights(std::uint32_t bits, Weight* out);
    void fillGaps();
    std::vector<Endpoints> enlargeRow(int y) const;

    const int _blockWidth, _across, _down, _stride;
    std::vector<Endpoints> _endpoints;
    std::vector<Weight> _weights;
};

/// Blocks are stored in Z-order (Morton order), in squares as large as the shorter side.
std::size_t blockIndex(std::size_t x, std::size_t y, std::size_t across, std::size_t down)
{
    std::size_t index = 0;
    int level = 0;
    for (; std::size_t(1) << level < std::min(across, down); ++level)
        index |= (y >> level & 1) << 2 * level | (x >> level & 1) << (2 * level + 1);
    return index | (across > down ? x : y) >> level << 2 * level;
}

Endpoints readEndpoints(std::uint32_t word)
{
    const auto widen = [](int value, int bits) { return value << (5 - bits) | value >> (2 * bits - 5); };
    Endpoints endpoints;
    for (const int i : {0, 4}) {
        // In the first colour, the lowest bit of blue is the block's mode.
        const int colour = i == 0 ? word & 0xFFFF : word >> 16, lost = i == 0;
        const auto blue = [&](int bits) { return widen((colour & ((1 << bits) - 1)) >> lost, bits - lost); };
        const bool isOpaque = colour >> 15;
        endpoints[i] = isOpaque ? colour >> 10 & 31 : widen(colour >> 8 & 15, 4);
        endpoints[i + 1] = isOpaque ? colour >> 5 & 31 : widen(colour >> 4 & 15, 4);
        endpoints[i + 2] = blue(isOpaque ? 5 : 4);
        endpoints[i + 3] = isOpaque ? 30 : (colour >> 12 & 7) * 4;
    }
    return endpoints;
}

Decoder::Decoder(PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height)
    : _blockWidth(format == PixelFormat::PVRTC2 || format == PixelFormat::PVRTC2A ? 8 : 4),
      _across(std::max(width / _blockWidth, 2)),
      _down(std::max(height / blockHeight, 2)),
      _stride(_across * _blockWidth),
      _endpoints(std::size_t(_across) * _down),
      _weights(std::size_t(_stride) * _down * blockHeight)
{
    for (int y = 0; y < _down; ++y)
        for (int x = 0; x < _across; ++x) readBlock(blocks.subspan(8 * blockIndex(x, y, _across, _down), 8), x, y);
    if (_blockWidth == 8) fillGaps();
}

void Decoder::readBlock(std::span<const std::uint8_t> bytes, int blockX, int blockY)
{
    ByteReader reader(bytes);
    auto bits = reader.little<std::uint32_t>();
    const auto colours = reader.little<std::uint32_t>();
    const bool mode = colours & 1;

    _endpoints[std::size_t(blockY) * _across + blockX] = readEndpoints(colours);
    Weight* out = &_weights[std::size_t(blockY) * blockHeight * _stride + blockX * _blockWidth];
    if (_blockWidth == 8 && mode) return readPackedWeights(bits, out);
    const int bitsEach = _blockWidth == 8 ? 1 : 2;
    const auto& weightsOfMode = mode ? weightsWithHole : weights;
    for (int y = 0; y < blockHeight; ++y, out += _stride)
        for (int x = 0; x < _blockWidth; ++x, bits >>= bitsEach)
            if (bitsEach == 1) out[x] = bits & 1 ? 8 : 0;
            else out[x] = weightsOfMode[bits & 3];
}

/// The block has two bits for every other pixel, as on a chessboard. The lowest bits of the first pixel and of the one
/// in the middle may say how the pixels between are interpolated. These two pixels then use their upper bit twice.
void Decoder::readPackedWeights(std::uint32_t bits, Weight* out)
{
    const auto repeatUpperBit = [&](int bit) { bits = (bits & ~(1u << bit)) | (bits >> 1 & 1u << bit); };
    Weight gap = fromAll;
    if (bits & 1) {
        gap = bits >> 20 & 1 ? fromColumn : fromRow;
        repeatUpperBit(20);
    }
    repeatUpperBit(0);
    for (int y = 0; y < blockHeight; ++y, out += _stride) {
        for (int x = 0; x < 8; ++x) {
            const bool isStored = (x + y) % 2 == 0;
            out[x] = isStored ? weights[bits & 3] : gap;
            if (isStored) bits >>= 2;
        }
    }
}

void Decoder::fillGaps()
{
    const int rows = _down * blockHeight;
    for (int y = 0; y < rows; ++y) {
        const auto row = [&](int at) { return &_weights[std::size_t((at + rows) % rows) * _stride]; };
        Weight* const here = row(y);
        const Weight *const above = row(y - 1), *const below = row(y + 1);
        for (int x = 0; x < _stride; ++x) {
            if (here[x] < fromAll) continue;
            const int sides = here[(x + _stride - 1) % _stride] + here[(x + 1) % _stride], ends = above[x] + below[x];
            if (here[x] == fromAll) here[x] = (sides + ends + 2) / 4;
            else here[x] = ((here[x] == fromRow ? sides : ends) + 1) / 2;
        }
    }
}

/// Interpolates the small images between two rows of blocks. The sums are four times as large as the colours. The
/// colours of a block apply to its middle.
std::vector<Endpoints> Decoder::enlargeRow(int y) const
{
    const int fromMiddle = y + blockHeight * _down - blockHeight / 2;
    const Endpoints* upper = &_endpoints[std::size_t(fromMiddle / blockHeight % _down) * _across];
    const Endpoints* lower = &_endpoints[std::size_t((fromMiddle / blockHeight + 1) % _down) * _across];
    const auto part = std::int16_t(fromMiddle % blockHeight), rest = std::int16_t(blockHeight - part);
    std::vector<Endpoints> row(_across);
    for (int x = 0; x < _across; ++x) row[x] = upper[x] * rest + lower[x] * part;
    return row;
}

void Decoder::write(int width, int height, bool hasAlpha, std::uint8_t* out) const
{
    // Repeat the upper bits to fill 8 bits; alpha has one bit less.
    constexpr Endpoints lowBits{1, 1, 1, 2, 1, 1, 1, 2};
    const int shift = _blockWidth == 8;   // wider blocks have larger sums
    for (int y = 0; y < height; ++y) {
        const auto row = enlargeRow(y);
        const Weight* const rowWeights = &_weights[std::size_t(y) * _stride];
        int left = _across - 1, right = 0;   // the pixel is between the middles of these blocks
        std::int16_t part = std::int16_t(_blockWidth / 2);
        for (int x = 0; x < width; ++x, out += 4) {
            const Endpoints sum = (row[left] * std::int16_t(_blockWidth - part) + row[right] * part) >> shift;
            const Endpoints bytes = (sum >> 1) + (sum * lowBits >> 6);

            const auto second = std::int16_t(rowWeights[x] % hole), first = std::int16_t(8 - second);
            const Endpoints parts = bytes * Endpoints{first, first, first, first, second, second, second, second};
            for (int i = 0; i < 4; ++i) out[i] = std::uint8_t((parts[i] + parts[i + 4]) >> 3);
            if (!hasAlpha) out[3] = 255;
            else if (rowWeights[x] >= hole) out[3] = 0;
            ++part;
            if (part == _blockWidth) {
                part = 0;
                left = right;
                right = (right + 1) % _across;
            }
        }
    }
}

}

void decodePVRTC(
    PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height, std::span<std::uint8_t> pixels)
{
    const bool hasAlpha = format == PixelFormat::PVRTC2A || format == PixelFormat::PVRTC4A;
    Decoder(format, blocks, width, height).write(width, height, hasAlpha, pixels.data());
}

}
