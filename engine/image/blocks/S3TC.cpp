// S3TC and ATC: a block has two colours, which define a palette of four, and an index for each pixel. If there is
// alpha, it comes first.
#include "engine/base/ByteReader.h"
#include "engine/image/blocks/Blocks.h"

#include <algorithm>

namespace cc {

namespace {

using enum PixelFormat;

Color4B opaque(int r, int g, int b) { return {std::uint8_t(r), std::uint8_t(g), std::uint8_t(b), 255}; }
int expandGreen(int sixBits) { return sixBits * 4 + sixBits / 16; }
Color4B expand565(int c) { return opaque((c >> 11) * 8, expandGreen(c >> 5 & 63), (c & 31) * 8); }

template<class Mix> Color4B mix(const Color4B& a, const Color4B& b, Mix channel)
{
    return opaque(channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b));
}
int nearFirst(int a, int b) { return (2 * a + b) * 21 >> 6; }   // 21/64 is nearly a third
int half(int a, int b) { return (a + b) >> 1; }
int lessAQuarter(int a, int b) { return std::max(a - b / 4, 0); }

using Palette = std::array<Color4B, 4>;

Palette paletteOfS3TC(std::uint16_t first, std::uint16_t second, bool mayBeTransparent)
{
    const Color4B a = expand565(first), b = expand565(second);
    if (first > second || !mayBeTransparent) return {a, b, mix(a, b, nearFirst), mix(b, a, nearFirst)};
    return {a, b, mix(a, b, half), Color4B()};
}

Palette paletteOfATC(std::uint16_t first, std::uint16_t second)
{
    const Color4B a = opaque((first >> 10 & 31) * 8, expandGreen(first >> 4 & 63), (first & 31) * 8);
    const Color4B b = expand565(second);
    const bool hasBlack = first >> 15;
    if (hasBlack) return {Color4B::BLACK, mix(a, b, lessAQuarter), a, b};
    return {a, mix(a, b, nearFirst), mix(b, a, nearFirst), b};
}

std::array<std::uint8_t, 8> paletteOfAlpha(int a, int b)
{
    std::array<std::uint8_t, 8> palette{std::uint8_t(a), std::uint8_t(b), 0, 0, 0, 0, 0, 255};
    const int steps = a > b ? 7 : 5;
    for (int i = 1; i < steps; ++i) palette[i + 1] = std::uint8_t(((steps - i) * a + i * b) / steps);
    return palette;
}

void readExplicitAlpha(std::uint64_t bits, Block& block)
{
    for (Color4B& pixel : block) pixel.a = std::uint8_t((bits & 15) * 17), bits >>= 4;
}

void readInterpolatedAlpha(std::uint64_t bits, Block& block)
{
    const auto palette = paletteOfAlpha(bits & 255, bits >> 8 & 255);
    bits >>= 16;
    for (Color4B& pixel : block) pixel.a = palette[bits & 7], bits >>= 3;
}

template<class MakePalette> Block decodeBlock(PixelFormat format, const std::uint8_t* bytes, MakePalette makePalette)
{
    const bool hasAlpha = format != S3TC_DXT1 && format != ATC_RGB;
    ByteReader reader({bytes, hasAlpha ? 16u : 8u});
    const auto alpha = hasAlpha ? reader.little<std::uint64_t>() : 0;
    const auto first = reader.little<std::uint16_t>(), second = reader.little<std::uint16_t>();
    auto indices = reader.little<std::uint32_t>();

    const Palette palette = makePalette(first, second);
    Block block;
    for (Color4B& pixel : block) pixel = palette[indices & 3], indices >>= 2;
    if (format == S3TC_DXT3 || format == ATC_EXPLICIT_ALPHA) readExplicitAlpha(alpha, block);
    if (format == S3TC_DXT5 || format == ATC_INTERPOLATED_ALPHA) readInterpolatedAlpha(alpha, block);
    return block;
}

}

Block decodeS3TCBlock(PixelFormat format, const std::uint8_t* bytes)
{
    return decodeBlock(format, bytes,
        [&](std::uint16_t first, std::uint16_t second) { return paletteOfS3TC(first, second, format == S3TC_DXT1); });
}

Block decodeATCBlock(PixelFormat format, const std::uint8_t* bytes) { return decodeBlock(format, bytes, paletteOfATC); }

}
