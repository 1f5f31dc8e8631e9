#include "engine/image/blocks/Blocks.h"
#include "tests/image/Pictures.h"

using namespace cc;
using test::Bytes;
using test::join;
using enum PixelFormat;

namespace {

Bytes repeat(const Bytes& block, int times) { return join(std::vector(times, block)); }

/// Decodes blocks of 4 x 4 pixels, or a picture of 8 x 8 or 16 x 8 for PVRTC.
std::vector<Color4B> decodeRow(PixelFormat format, const Bytes& blocks, int row)
{
    const bool isPVRTC = format >= PVRTC4 && format <= PVRTC2A, isWide = format == PVRTC2 || format == PVRTC2A;
    Picture picture;
    const BlockDecoder& decoder = *getPixelFormatInfo(format)->decoder;
    EXPECT_TRUE(picture.allocate(isPVRTC ? isWide ? 16 : 8 : 4, isPVRTC ? 8 : 4, decoder.decoded));
    EXPECT_EQ(getPixelDataSize(format, picture.width, picture.height), blocks.size());
    decoder.decode(format, blocks, picture.width, picture.height,
        {picture.pixels.getBytes(), std::size_t(picture.pixels.getSize())});
    std::vector<Color4B> pixels;
    for (int x = 0; x < std::min(picture.width, 8); ++x) pixels.push_back(test::pixel(picture, x, row));
    return pixels;
}

Color4B grey(std::uint8_t value) { return {value, value, value, 255}; }
Color4B red(std::uint8_t value) { return {value, 0, 0, 255}; }

struct Case {
    const char* name;
    PixelFormat format;
    Bytes blocks;
    int row;
    std::vector<Color4B> expected;
};

// The expected colours were calculated by hand.
TEST(Blocks, AreDecodedInAllFormats)
{
    const Bytes redAndBlue{0x00, 0xF8, 0x1F, 0x00, 0xE4, 0xE4, 0xE4, 0xE4};   // the indices of each row: 0 1 2 3
    const Bytes blueAndRed{0x1F, 0x00, 0x00, 0xF8, 0xE4, 0xE4, 0xE4, 0xE4};

    const Case cases[] = {
        {"four colours", S3TC_DXT1, redAndBlue, 0,
            {{248, 0, 0, 255}, {0, 0, 248, 255}, {162, 0, 81, 255}, {81, 0, 162, 255}}},
        {"three colours", S3TC_DXT1, blueAndRed, 0,
            {{0, 0, 248, 255}, {248, 0, 0, 255}, {124, 0, 124, 255}, {0, 0, 0, 0}}},
        {"equal colours", S3TC_DXT1, {0xE0, 0x07, 0xE0, 0x07, 0xE4, 0, 0, 0}, 0,
            {{0, 255, 0, 255}, {0, 255, 0, 255}, {0, 255, 0, 255}, {0, 0, 0, 0}}},
        {"alpha of 4 bits", S3TC_DXT3, join({{0x00, 0x00, 0x10, 0xF8, 0, 0, 0, 0}, blueAndRed}), 1,
            {{0, 0, 248, 0}, {248, 0, 0, 17}, {81, 0, 162, 136}, {162, 0, 81, 255}}},
        {"alpha in seven steps", S3TC_DXT5, join({{200, 60, 0x88, 0x0E, 0, 0, 0, 0}, redAndBlue}), 0,
            {{248, 0, 0, 200}, {0, 0, 248, 60}, {162, 0, 81, 180}, {81, 0, 162, 80}}},
        {"alpha in five steps", S3TC_DXT5, join({{100, 100, 0xF0, 0x05, 0, 0, 0, 0}, redAndBlue}), 0,
            {{248, 0, 0, 100}, {0, 0, 248, 0}, {162, 0, 81, 255}, {81, 0, 162, 100}}},

        {"even steps", ATC_RGB, {0x0F, 0x00, 0x00, 0xF8, 0xE4, 0, 0, 0}, 0,
            {{0, 0, 120, 255}, {81, 0, 78, 255}, {162, 0, 39, 255}, {248, 0, 0, 255}}},
        {"black and a darker colour", ATC_RGB, {0x0F, 0x80, 0x00, 0xF8, 0xE4, 0, 0, 0}, 0,
            {{0, 0, 0, 255}, {0, 0, 120, 255}, {0, 0, 120, 255}, {248, 0, 0, 255}}},

        {"left and right half", ETC, {0x84, 0x84, 0x84, 0x1C, 0x11, 0x00, 0x10, 0x10}, 0,
            {grey(138), grey(144), grey(21), grey(0)}},
        {"upper half", ETC, {0x87, 0x87, 0x87, 0x03, 0, 0, 0, 0}, 1, std::vector(4, grey(134))},
        {"lower half, by difference", ETC, {0x87, 0x87, 0x87, 0x03, 0, 0, 0, 0}, 2, std::vector(4, grey(125))},

        {"from black to white", PVRTC4, repeat({0xE4, 0xE4, 0xE4, 0xE4, 0x00, 0x80, 0xFF, 0xFF}, 4), 0,
            {grey(0), grey(95), grey(159), grey(255), grey(0), grey(95), grey(159), grey(255)}},
        {"a hole", PVRTC4A, repeat({0xE4, 0xE4, 0xE4, 0xE4, 0x01, 0x80, 0xFF, 0xFF}, 4), 0,
            {grey(0), grey(127), {127, 127, 127, 0}, grey(255), grey(0), grey(127), {127, 127, 127, 0}, grey(255)}},
        {"a translucent colour", PVRTC4A, repeat({0, 0, 0, 0, 0x00, 0x7F, 0, 0}, 4), 0,
            std::vector(8, Color4B(255, 0, 0, 238))},
        {"smooth from black to red", PVRTC4,
            join({repeat({0, 0, 0, 0, 0x00, 0x80, 0, 0}, 2), repeat({0, 0, 0, 0, 0x00, 0xFC, 0, 0}, 2)}), 5,
            {red(127), red(63), red(0), red(63), red(127), red(191), red(255), red(191)}},
        {"a bit a pixel", PVRTC2, repeat({0xCA, 0, 0, 0, 0x00, 0x80, 0xFF, 0xFF}, 4), 0,
            {grey(0), grey(255), grey(0), grey(255), grey(0), grey(0), grey(255), grey(255)}},
        {"gaps between four", PVRTC2A, repeat({0x00, 0xFF, 0x00, 0xFF, 0x01, 0x80, 0xFF, 0xFF}, 4), 0,
            {grey(0), grey(127), grey(0), grey(127), grey(0), grey(127), grey(0), grey(127)}},
        {"gaps in a row", PVRTC2A, repeat({0x01, 0xFF, 0x00, 0xFF, 0x01, 0x80, 0xFF, 0xFF}, 4), 0,
            std::vector(8, grey(0))},
        {"gaps in a column", PVRTC2A, repeat({0x01, 0xFF, 0x10, 0xFF, 0x01, 0x80, 0xFF, 0xFF}, 4), 0,
            {grey(0), grey(255), grey(0), grey(255), grey(0), grey(255), grey(0), grey(255)}},
    };
    for (const Case& c : cases) EXPECT_EQ(c.expected, decodeRow(c.format, c.blocks, c.row)) << c.name;
}

}
