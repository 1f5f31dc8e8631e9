#include "tests/image/Pictures.h"

#include <zlib.h>

#include <array>
#include <cstdlib>
#include <ctime>

using namespace cc;
using test::Bytes;
using enum PixelFormat;
using FileType = Picture::FileType;

namespace {

/// All files show the same: red and green above blue and white.
struct File {
    std::string name;
    FileType type;
    PixelFormat format;
    Color4B lowerRight = Color4B::WHITE;   // half transparent in some
    bool premultiplied = false;
    int tolerance = 0;
};

const File files[] = {
    {"rgb.png", FileType::PNG, RGB888},
    {"palette.png", FileType::PNG, RGB888},
    {"deep.png", FileType::PNG, RGB888},
    {"palette-alpha.png", FileType::PNG, RGBA8888, {128, 128, 128, 128}, true},
    {"interlaced.png", FileType::PNG, RGBA8888, {128, 128, 128, 128}, true},
    {"grey.png", FileType::PNG, I8},
    {"grey-alpha.png", FileType::PNG, AI88, {255, 255, 255, 128}},
    {"baseline.jpg", FileType::JPG, RGB888, Color4B::WHITE, false, 3},
    {"progressive.jpg", FileType::JPG, RGB888, Color4B::WHITE, false, 3},
    {"grey.jpg", FileType::JPG, I8, Color4B::WHITE, false, 3},
    {"cmyk.jpg", FileType::JPG, RGB888, Color4B::WHITE, false, 3},
    {"cmyk-without-marker.jpg", FileType::JPG, RGB888, Color4B::WHITE, false, 3},
    {"lossless.webp", FileType::WEBP, RGBA8888, {255, 255, 255, 128}},
    {"movie.webp", FileType::WEBP, RGBA8888, {255, 255, 255, 128}},
    {"grey-alpha.tif", FileType::TIFF, RGBA8888, {255, 255, 255, 128}},
    {"lzw.tif", FileType::TIFF, RGBA8888, Color4B::WHITE, true},
    {"alpha.tif", FileType::TIFF, RGBA8888, {128, 128, 128, 128}, true},
    {"plain24.tga", FileType::TGA, RGB888},
    {"packed32.tga", FileType::TGA, RGBA8888, {255, 255, 255, 128}},
    {"grey.tga", FileType::TGA, I8},
};

Bytes read(const File& file) { return test::readFile("image/files/" + file.name); }

Bytes bigEndian(std::uint32_t n)
{
    return {std::uint8_t(n >> 24), std::uint8_t(n >> 16), std::uint8_t(n >> 8), std::uint8_t(n)};
}

/// All of its tiles are the same 8 KB. The offset of each tile is also its size, so one list contains both.
Bytes makeTIFFWithOverlappingTiles()
{
    constexpr std::uint32_t side = 1024, tileSide = 16, tiles = 4096, listStart = 8, longs = 4 << 16;
    test::FileMaker file;
    file.numbers({0x2A4949, listStart + tiles * 4});
    for (std::uint32_t i = 0; i < tiles; ++i) file.numbers({8192});
    file.bytes({8, 0});   // the number of tags
    for (const auto& [tag, count, value] :
        std::initializer_list<std::array<std::uint32_t, 3>>{{256, 1, side}, {257, 1, side}, {258, 1, 8}, {262, 1, 1},
            {322, 1, tileSide}, {323, 1, tileSide}, {324, tiles, listStart}, {325, tiles, listStart}})
        file.numbers({tag | longs, count, value});
    return file.numbers({0}).file;
}

bool isNear(Color4B a, Color4B b, int tolerance)
{
    return std::abs(a.r - b.r) <= tolerance && std::abs(a.g - b.g) <= tolerance && std::abs(a.b - b.b) <= tolerance &&
           std::abs(a.a - b.a) <= tolerance;
}

TEST(Picture, ReadsAllFileFormats)
{
    for (const File& file : files) {
        SCOPED_TRACE(file.name);
        const test::LogLines log;
        const auto picture = decodePicture(read(file), file.name, {});
        ASSERT_TRUE(picture);
        EXPECT_TRUE(log.lines.empty());
        EXPECT_EQ(file.type, picture->fileType);
        EXPECT_EQ(file.format, picture->format);
        EXPECT_EQ(file.premultiplied, picture->premultiplied);
        EXPECT_EQ(16, picture->width);
        EXPECT_EQ(16, picture->height);

        const bool isGrey = file.name.starts_with("grey");
        const auto expected = [&](Color4B colour, std::uint8_t brightness) {
            return isGrey ? Color4B(brightness, brightness, brightness, 255) : colour;
        };
        const auto expectNear = [&](Color4B colour, int x, int y) {
            EXPECT_PRED3(isNear, colour, test::pixel(*picture, x, y), file.tolerance) << x << ' ' << y;
        };
        expectNear(expected(Color4B::RED, 54), 7, 7);
        expectNear(expected(Color4B::GREEN, 182), 8, 7);
        expectNear(expected(Color4B::BLUE, 18), 7, 8);
        expectNear(file.lowerRight, 8, 8);
    }
}

TEST(Picture, CanHaveStraightAlpha)
{
    for (const File& file : files) {
        const auto picture = decodePicture(read(file), file.name, {}, Alpha::straight);
        const Color4B white{255, 255, 255, file.lowerRight.a};
        EXPECT_PRED3(isNear, white, test::pixel(*picture, 8, 8), file.tolerance) << file.name;
        EXPECT_FALSE(picture->premultiplied) << file.name;
    }
}

// Encoders store fully transparent pixels as black. Texture filtering would mix this black into the edges of light
// shapes, so the transparent pixels beside a shape get its colour.
TEST(Picture, ExtendsColoursIntoTransparentPixels)
{
    // Both files have two clear pixels, a half transparent one and an opaque one. The first is from an encoder.
    const Bytes webp{'R', 'I', 'F', 'F', 36, 0, 0, 0, 'W', 'E', 'B', 'P', 'V', 'P', '8', 'L', 24, 0, 0, 0, 0x2F, 3, 0,
        0, 0x10, 0x17, 0x30, 0xF0, 0xF3, 0x3F, 0xC8, 2, 0x82, 0xA2, 0xE7, 0x4C, 0x0F, 0xF8, 8, 0x85, 0x8C, 0xE8, 0x7F,
        0};
    const auto tga = [](std::uint8_t red) {
        return test::join({{0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 4, 0, 1, 0, 32, 8}, Bytes(8), {0, 0, red, 128},
            {200, 240, 255, 255}});
    };
    const struct {
        const char* name;
        Bytes file;
        Alpha alpha;
        Color4B besideFigure;
    } cases[]{
        {"webp", webp, Alpha::forSprites, {255, 240, 200, 0}},
        {"webp for 3D models", webp, Alpha::straight, {0, 0, 0, 0}},
        {"tga", tga(255), Alpha::forSprites, {255, 0, 0, 0}},
        {"tga that may be premultiplied", tga(128), Alpha::forSprites, {0, 0, 0, 0}},
    };
    for (const auto& [name, file, alpha, besideFigure] : cases) {
        const auto picture = decodePicture(file, name, {}, alpha);
        ASSERT_TRUE(picture) << name;
        EXPECT_EQ(Color4B(0, 0, 0, 0), test::pixel(*picture, 0, 0)) << name;
        EXPECT_EQ(besideFigure, test::pixel(*picture, 1, 0)) << name;
        EXPECT_FALSE(picture->premultiplied) << name;
    }
}

TEST(Picture, LogsOneLineForADamagedFile)
{
    const auto expectRefusal = [](const Bytes& bytes, const std::string& name) {
        const test::LogLines log;
        EXPECT_FALSE(decodePicture(bytes, name, {})) << name;
        ASSERT_EQ(1u, log.lines.size()) << name;
        EXPECT_TRUE(log.lines[0].starts_with(name + ": ")) << log.lines[0];
    };
    for (const File& file : files) {
        Bytes bytes = read(file);
        bytes.resize(bytes.size() * 2 / 3);
        expectRefusal(bytes, "cut " + file.name);
        bytes.resize(16);
        expectRefusal(bytes, "tiny " + file.name);
    }
    expectRefusal({}, "empty");
    expectRefusal({0xFF, 0xD8}, "two bytes");
    expectRefusal(Bytes(100, 'x'), "noise");

    // Headers that ask for gigabytes.
    const auto expectRefusalOf = [&](const char* file, std::size_t offset, const Bytes& bytes) {
        Bytes changed = test::readFile(std::string("image/files/") + file);
        std::ranges::copy(bytes, changed.begin() + std::ptrdiff_t(offset));
        expectRefusal(changed, file);
    };
    expectRefusalOf("plain24.tga", 12, {0xFF, 0xFF, 0xFF, 0xFF});
    expectRefusalOf("packed32.tga", 12, {0, 0x40, 0, 0x40});
    expectRefusalOf("plain24.tga", 12, {0, 0});
    expectRefusalOf("plain24.tga", 16, {7});

    // Small files that would keep the libraries busy for minutes.
    Bytes scans = test::readFile("image/files/progressive.jpg");
    const Bytes lastScan(scans.end() - 13, scans.end() - 2);
    for (int i = 0; i < 100; ++i) scans.insert(scans.end() - 2, lastScan.begin(), lastScan.end());
    expectRefusal(scans, "scans.jpg");
    expectRefusal(makeTIFFWithOverlappingTiles(), "tiles.tif");
    expectRefusal(test::readFile("image/files/jbig.tif"), "jbig.tif");   // any file with this compression could do so
}

TEST(Picture, SkipsCompressedTextInPNGFiles)
{
    Bytes text(8 << 10);
    uLongf size = text.size();
    compress(text.data(), &size, Bytes(7 << 20).data(), 7 << 20);
    text.resize(size);
    const Bytes body = test::join({{'z', 'T', 'X', 't', 'a', 0, 0}, text});
    const Bytes chunk = test::join({bigEndian(body.size() - 4), body, bigEndian(crc32(0, body.data(), body.size()))});
    Bytes file = test::readFile("image/files/rgb.png");
    for (int i = 0; i < 100; ++i) file.insert(file.begin() + 33, chunk.begin(), chunk.end());

    const std::clock_t start = std::clock();
    EXPECT_TRUE(decodePicture(file, "texts.png", {}));
    EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 0.3);
}

TEST(Picture, ShowsTheFirstFrameOfAnAnimation)
{
    Bytes file = test::readFile("image/files/movie.webp");
    ASSERT_EQ(100, file[64]);   // the duration of the first frame in milliseconds
    file[64] = 0;
    EXPECT_EQ(Color4B::RED, test::pixel(*decodePicture(file, "", {}), 0, 0));
}

TEST(Picture, RejectsHugeSizesBeforeDecoding)
{
    const auto change = [](const char* name, const Bytes& mark, std::ptrdiff_t offset, const Bytes& bytes) {
        Bytes file = test::readFile(std::string("image/files/") + name);
        std::ranges::copy(bytes, std::ranges::search(file, mark).begin() + offset);
        return file;
    };
    Bytes png = change("rgb.png", {'I', 'H', 'D', 'R'}, 4, {0, 0, 0x40, 0, 0, 0, 0x40, 0});
    std::ranges::copy(bigEndian(crc32(0, &png[12], 17)), &png[29]);   // a wrong checksum would hide the wrong size
    const std::pair<std::string, Bytes> cases[]{
        {"huge.png", png},
        {"huge.jpg", change("baseline.jpg", {0xFF, 0xC0}, 5, {0x40, 0, 0x40, 0})},
        {"huge.webp", change("lossless.webp", {'V', 'P', '8', 'L'}, 9, {0xFF, 0xFF, 0xFF, 0x0F})},
        {"huge.tif", change("alpha.tif", {0, 1, 3, 0, 1, 0, 0, 0}, 8, {0xFF, 0xFF})},
    };
    for (const auto& [name, file] : cases) {
        const test::LogLines log;
        EXPECT_FALSE(decodePicture(file, name, {})) << name;
        ASSERT_EQ(1u, log.lines.size()) << name;
        EXPECT_TRUE(log.lines[0].starts_with(name + ": ") && log.lines[0].ends_with("too large\n")) << log.lines[0];
    }
}

TEST(Picture, ReadsJPEGFilesWithoutAnEndMarker)
{
    const Bytes file = test::readFile("image/files/baseline.jpg");
    const auto whole = decodePicture(file, "", {}), cut = decodePicture(std::span(file).first(file.size() - 2), "", {});
    ASSERT_TRUE(cut);
    EXPECT_TRUE(std::ranges::equal(whole->pixels.bytes(), cut->pixels.bytes()));
    const test::LogLines log;
    EXPECT_FALSE(decodePicture(std::span(file).first(file.size() - 12), "", {}));
}

TEST(Picture, SurvivesTruncatedAndChangedFiles)
{
    for (const File& file : files) test::readDamaged(read(file), {});
}

TEST(Picture, ReadsTGAFilesInBothRowOrders)
{
    Bytes file = test::readFile("image/files/plain24.tga");
    EXPECT_EQ(Color4B::RED, test::pixel(*decodePicture(file, "", {}), 0, 0));
    file[17] |= 32;   // now the file has its top row first
    EXPECT_EQ(Color4B::BLUE, test::pixel(*decodePicture(file, "", {}), 0, 0));
    // Tile maps have the bottom row first.
    EXPECT_EQ(Color4B::BLUE, test::pixel(*tgaLoad("image/files/plain24.tga"), 0, 0));
}

TEST(Picture, ReadsTGAFilesWith16BitsPerPixel)
{
    const auto pixel = [](std::uint8_t low, std::uint8_t high, std::uint8_t alphaBits) {
        const Bytes file{0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 0, 16, alphaBits, low, high};
        const auto picture = decodePicture(file, "", {});
        EXPECT_EQ(RGB5A1, picture->format);
        return picture->pixels.getBytes()[0] | picture->pixels.getBytes()[1] << 8;
    };
    EXPECT_EQ(0xF801, pixel(0x00, 0x7C, 0));   // red; without alpha it is opaque
    EXPECT_EQ(0xF800, pixel(0x00, 0x7C, 1));
    EXPECT_EQ(0x003F, pixel(0x1F, 0x80, 1));
}

}
