#include "tests/image/Pictures.h"

using namespace cc;
using test::Bytes;
using test::FileMaker;
using test::join;
using enum PixelFormat;

namespace {

constexpr GPUFormats all{true, true, true, true, true, true}, none{.npot = true};

Bytes pvr2(std::uint32_t type, std::uint32_t width, std::uint32_t height, const Bytes& data)
{
    const auto size = std::uint32_t(data.size());
    return FileMaker()
        .numbers({52, height, width, 0, type, size, 0, 0, 0, 0, 0})
        .text("PVR!")
        .numbers({1})
        .bytes(data)
        .file;
}

Bytes pvr3(std::uint32_t names, std::uint32_t bits, std::uint32_t width, std::uint32_t height, std::uint32_t mipmaps,
    const Bytes& data, std::uint32_t flags = 0)
{
    return FileMaker()
        .text("PVR\3")
        .numbers({flags, names, bits, 0, 0, height, width, 1, 1, 1, mipmaps, 5})
        .text("notes")
        .bytes(data)
        .file;
}

Bytes dds(std::string_view code, std::uint32_t width, std::uint32_t height, std::uint32_t mipmaps, const Bytes& data)
{
    return FileMaker()
        .text("DDS ")
        .numbers({124, 0, height, width, 0, 0, mipmaps})
        .zeros(52)
        .text(code)
        .zeros(40)
        .bytes(data)
        .file;
}

Bytes ktx(std::uint32_t format, std::uint32_t width, std::uint32_t height, std::uint32_t mipmaps, const Bytes& levels)
{
    return FileMaker()
        .text("\xABKTX 11\xBB\r\n\x1A\n")
        .numbers({0x04030201, 0, 1, 0, format, 0, width, height, 0, 0, 1, mipmaps, 4, 0})
        .bytes(levels)
        .file;
}

Bytes pkm(
    std::uint8_t width, std::uint8_t height, std::uint8_t storedWidth, std::uint8_t storedHeight, const Bytes& data)
{
    return FileMaker()
        .text("PKM 10")
        .bytes({0, 0, 0, storedWidth, 0, storedHeight, 0, width, 0, height})
        .bytes(data)
        .file;
}

const Bytes redBlock{0x00, 0xF8, 0x00, 0x00, 0, 0, 0, 0}, blueBlock{0x1F, 0x00, 0x00, 0x00, 0, 0, 0, 0};   // DXT1
const Color4B decodedRed{248, 0, 0, 255}, decodedBlue{0, 0, 248, 255};

// 6 x 5 pixels are four blocks, and the smaller levels have one each.
TEST(GPUFiles, DecodeBlocksAtTheEdgesOfTheImage)
{
    const auto picture = decodePicture(
        dds("DXT1", 6, 5, 3, join({redBlock, blueBlock, blueBlock, redBlock, blueBlock, redBlock})), "x.dds", none);
    ASSERT_TRUE(picture);
    EXPECT_EQ(RGBA8888, picture->format);
    EXPECT_EQ(decodedRed, test::pixel(*picture, 3, 3));
    EXPECT_EQ(decodedBlue, test::pixel(*picture, 4, 3));
    EXPECT_EQ(decodedBlue, test::pixel(*picture, 3, 4));
    EXPECT_EQ(decodedRed, test::pixel(*picture, 5, 4));

    const auto levels = picture->getMipmaps();
    ASSERT_EQ(3u, levels.size());
    EXPECT_EQ(6u * 5 * 4, levels[0].size());
    EXPECT_EQ((std::vector<std::uint8_t>{0, 0, 248, 255}), Bytes(levels[1].end() - 4, levels[1].end()));   // 3 x 2
    EXPECT_EQ((std::vector<std::uint8_t>{248, 0, 0, 255}), Bytes(levels[2].begin(), levels[2].end()));     // 1 x 1
}

TEST(GPUFiles, DecodeFormatsThatTheGPUDoesNotSupport)
{
    // Each level has a size field in front of it, which may be 0.
    const Bytes twoLevels = join({Bytes(4), Bytes(16), Bytes(4), Bytes(16)});
    struct {
        const char* name;
        Bytes file;
        PixelFormat kept, decoded;
        int mipmaps;
    } const cases[] = {
        {"DXT1", dds("DXT1", 4, 4, 0, Bytes(8)), S3TC_DXT1, RGBA8888, 1},
        {"DXT3", dds("DXT3", 4, 4, 1, Bytes(16)), S3TC_DXT3, RGBA8888, 1},
        {"DXT5", dds("DXT5", 4, 4, 9, Bytes(48)), S3TC_DXT5, RGBA8888, 3},   // 4 x 4 has no more than three levels
        {"ATC", ktx(0x8C92, 4, 4, 1, Bytes(12)), ATC_RGB, RGBA8888, 1},
        {"ATC, explicit alpha", ktx(0x8C93, 4, 4, 2, twoLevels), ATC_EXPLICIT_ALPHA, RGBA8888, 2},
        {"ATC, interpolated alpha", ktx(0x87EE, 4, 4, 2, twoLevels), ATC_INTERPOLATED_ALPHA, RGBA8888, 2},
        {"ETC1", pkm(6, 4, 8, 4, Bytes(16)), ETC, RGB888, 1},
        {"ETC1 in KTX", ktx(0x8D64, 4, 4, 1, Bytes(12)), ETC, RGB888, 1},
        {"PVRTC, 2 bits", pvr2(24, 8, 8, Bytes(32)), PVRTC2A, RGBA8888, 1},
        {"PVRTC, 4 bits", pvr3(2, 0, 8, 8, 2, Bytes(64)), PVRTC4, RGBA8888, 2},
        {"RGB565", pvr2(19, 4, 4, Bytes(42)), RGB565, RGB565, 3},
        {"RGBA4444", pvr3(0x61626772, 0x04040404, 4, 4, 1, Bytes(32)), RGBA4444, RGBA4444, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto kept = decodePicture(c.file, c.name, all), decoded = decodePicture(c.file, c.name, none);
        ASSERT_TRUE(kept && decoded);
        EXPECT_EQ(c.kept, kept->format);
        EXPECT_EQ(c.decoded, decoded->format);
        EXPECT_EQ(c.mipmaps, kept->mipmaps);
        EXPECT_EQ(c.mipmaps, decoded->mipmaps);
        for (const auto& gpu : {all, none}) test::readDamaged(c.file, gpu);
    }
}

TEST(GPUFiles, ReportPremultipliedAlpha)
{
    const auto old = decodePicture(pvr2(18, 1, 1, Bytes(4)), "", all);
    EXPECT_FALSE(old->premultipliedKnown);
    const auto plain = decodePicture(pvr3(0x61626772, 0x08080808, 1, 1, 1, Bytes(4)), "", all);
    EXPECT_TRUE(plain->premultipliedKnown && !plain->premultiplied);
    const auto premultiplied = decodePicture(pvr3(0x61626772, 0x08080808, 1, 1, 1, Bytes(4), 2), "", all);
    EXPECT_TRUE(premultiplied->premultipliedKnown && premultiplied->premultiplied);
}

TEST(GPUFiles, LogOneLineIfTheyAreDamagedOrUnsupported)
{
    constexpr std::uint32_t huge = 0xFFFFFFFF;
    struct {
        const char* name;
        Bytes file;
        GPUFormats gpu = none;
    } const cases[] = {
        {"PVR 2, cut", pvr2(18, 4, 4, Bytes(63))},
        {"PVR 2, header only", pvr2(18, 4, 4, {})},
        {"PVR 2, huge", pvr2(18, huge, huge, Bytes(64))},
        {"PVR 2, no size", pvr2(18, 0, 4, Bytes(64))},
        {"PVR 2, unknown pixels", pvr2(99, 4, 4, Bytes(64))},
        {"PVR 2, sides for other GPUs", pvr2(18, 3, 4, Bytes(48)), {}},
        {"PVR 2, channels for other GPUs", pvr2(26, 4, 4, Bytes(64))},
        {"PVRTC with odd sides", pvr2(25, 12, 8, Bytes(48))},
        {"PVR 3, cut", pvr3(0x61626772, 0x08080808, 4, 4, 2, Bytes(64))},
        {"PVR 3, over 16384", pvr3(0x6C, 8, 16385, 1, 1, Bytes(16385))},
        {"PVR 3, unknown pixels", pvr3(0x7A, 8, 4, 4, 1, Bytes(64))},
        {"DDS, cut", dds("DXT1", 4, 4, 2, Bytes(8))},
        {"DDS, over the limit in all", dds("DXT1", 16384, 16384, 1, Bytes(8))},
        {"DDS, unknown blocks", dds("DX10", 4, 4, 1, Bytes(64))},
        {"KTX, cut", ktx(0x8C92, 4, 4, 1, Bytes(11))},
        {"KTX, unknown pixels", ktx(0x1234, 4, 4, 1, Bytes(12))},
        {"PKM, cut", pkm(6, 4, 8, 4, Bytes(8))},
        {"PKM, sizes that don't fit", pkm(6, 4, 12, 4, Bytes(24))},
        {"PKM, no size", pkm(0, 0, 0, 0, Bytes(8))},
        {"tex, no size", FileMaker().text("tex").zeros(100).file},
        {"tex, cut", FileMaker().text("tex").zeros(2).file, all},
    };
    for (const auto& c : cases) {
        const test::LogLines log;
        EXPECT_FALSE(decodePicture(c.file, c.name, c.gpu)) << c.name;
        ASSERT_EQ(1u, log.lines.size()) << c.name;
        EXPECT_TRUE(log.lines[0].starts_with(c.name)) << log.lines[0];
    }
}

}
