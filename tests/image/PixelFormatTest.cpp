#include "engine/image/PixelFormat.h"

#include <gtest/gtest.h>

#include <cstring>

using namespace cc;
using enum PixelFormat;
using Bytes = std::vector<std::uint8_t>;

namespace {

Bytes word(std::uint16_t value)
{
    Bytes bytes(2);
    std::memcpy(bytes.data(), &value, 2);
    return bytes;
}

TEST(PixelFormat, ConvertsBetweenSupportedFormats)
{
    const Bytes rgba{200, 100, 50, 130}, rgb{200, 100, 50}, greyAlpha{90, 130}, grey{90};
    const std::uint8_t luminance = 124;   // 0.299 * 200 + 0.587 * 100 + 0.114 * 50
    struct {
        PixelFormat from, to;
        Bytes pixel, expected;   // empty if there is no such conversion
    } const cases[] = {
        {RGBA8888, RGB888, rgba, rgb},
        {RGBA8888, RGB565, rgba, word(25 << 11 | 25 << 5 | 6)},
        {RGBA8888, A8, rgba, {130}},
        {RGBA8888, I8, rgba, {luminance}},
        {RGBA8888, AI88, rgba, {luminance, 130}},
        {RGBA8888, RGBA4444, rgba, word(0xC638)},
        {RGBA8888, RGB5A1, rgba, word(25 << 11 | 12 << 6 | 6 << 1 | 1)},
        {RGB888, RGBA8888, rgb, {200, 100, 50, 255}},
        {RGB888, RGBA4444, rgb, word(0xC63F)},
        {RGB888, AI88, rgb, {luminance, 255}},
        {RGB888, A8, rgb, {}},
        {AI88, RGBA8888, greyAlpha, {90, 90, 90, 130}},
        {AI88, A8, greyAlpha, {130}},
        {AI88, I8, greyAlpha, grey},
        {I8, RGBA8888, grey, {90, 90, 90, 255}},
        {I8, RGB5A1, grey, word(11 << 11 | 11 << 6 | 11 << 1 | 1)},
        {I8, A8, grey, {}},
        {RGBA8888, AUTO, rgba, {}},
        {RGBA8888, RGBA8888, rgba, {}},
        {RGB565, RGBA8888, word(0), {}},
        {RGBA8888, PVRTC4, rgba, {}},
    };
    for (const auto& c : cases) {
        Bytes out{1, 2, 3};
        const PixelFormat format = convertPixels(c.pixel, c.from, c.to, out);
        EXPECT_EQ(c.expected, out) << int(c.from) << " to " << int(c.to);
        EXPECT_EQ(c.expected.empty() ? c.from : c.to, format);
    }
}

TEST(PixelFormat, ReturnsTheSizeOfEveryFormat)
{
    for (int format = 1; format <= int(ATC_INTERPOLATED_ALPHA); ++format) {
        const auto* info = getPixelFormatInfo(PixelFormat(format));
        ASSERT_TRUE(info) << format;
        EXPECT_EQ(std::uint64_t(64 * 64 * info->bitsPerPixel / 8), getPixelDataSize(PixelFormat(format), 64, 64))
            << format;
    }
    EXPECT_FALSE(getPixelFormatInfo(NONE));
    EXPECT_FALSE(getPixelFormatInfo(AUTO));
    EXPECT_FALSE(getPixelFormatInfo(PixelFormat(99)));

    EXPECT_EQ(9u, getPixelDataSize(RGB888, 3, 1));
    EXPECT_EQ(8u, getPixelDataSize(S3TC_DXT1, 1, 1));   // a whole block
    EXPECT_EQ(4 * 16u, getPixelDataSize(S3TC_DXT5, 5, 5));
    EXPECT_EQ(32u, getPixelDataSize(PVRTC4A, 1, 1));   // at least four blocks
}

}
