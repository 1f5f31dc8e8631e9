#include "engine/image/Image.h"
#include "tests/image/Pictures.h"

#include <cstdlib>
#include <filesystem>

using namespace cc;
using test::Bytes;
using enum PixelFormat;

namespace {

class ImageTest : public testing::Test {
protected:
    ImageTest()
    {
        char name[] = "/tmp/image-XXXXXX";
        folder = std::string(mkdtemp(name)) + '/';
    }
    ~ImageTest() override { std::filesystem::remove_all(folder); }

    std::string folder;
};

Bytes toBytes(std::span<const std::uint8_t> bytes) { return {bytes.begin(), bytes.end()}; }

TEST_F(ImageTest, SavesPNGWithOrWithoutAlpha)
{
    Image image;
    const Bytes pixels{100, 50, 0, 100, 10, 20, 30, 255};
    ASSERT_TRUE(image.initWithRawData(pixels, 2, 1, 8, true));
    ASSERT_TRUE(image.saveToFile(folder + "alpha.png", false));
    ASSERT_TRUE(image.saveToFile(folder + "plain.png"));

    Image loaded;
    ASSERT_TRUE(loaded.initWithImageFile(folder + "alpha.png"));
    EXPECT_TRUE(loaded.hasAlpha() && loaded.isPremultipliedAlpha());
    EXPECT_EQ(pixels, toBytes(loaded.getData()));
    ASSERT_TRUE(loaded.initWithImageFile(folder + "plain.png"));
    EXPECT_EQ((Bytes{100, 50, 0, 10, 20, 30}), toBytes(loaded.getData()));
}

TEST_F(ImageTest, SavesTransparentColoursWithoutLoss)
{
    constexpr int side = 256;
    Bytes pixels;
    for (int alpha = 0; alpha < side; ++alpha)
        for (int i = 0; i < side; ++i) {
            const auto channel = std::uint8_t(std::min(i, alpha));
            pixels.insert(pixels.end(), {channel, std::uint8_t(alpha - channel), 0, std::uint8_t(alpha)});
        }
    Image image, loaded;
    ASSERT_TRUE(image.initWithRawData(pixels, side, side, 8, true));
    ASSERT_TRUE(image.saveToFile(folder + "drawing.png", false));
    ASSERT_TRUE(loaded.initWithImageFile(folder + "drawing.png"));
    EXPECT_TRUE(pixels == toBytes(loaded.getData()));
}

TEST_F(ImageTest, SavesStraightAlphaUnchanged)
{
    Image image, loaded;
    ASSERT_TRUE(image.initWithImageData(test::readFile("image/files/lossless.webp")));   // white, half transparent
    ASSERT_TRUE(image.saveToFile(folder + "white.png", false));
    ASSERT_TRUE(loaded.initWithImageFile(folder + "white.png"));
    EXPECT_EQ((Bytes{128, 128, 128, 128}), toBytes(loaded.getData().last(4)));
}

TEST_F(ImageTest, SavesGreyscaleImagesAsJPEG)
{
    Image image, loaded;
    ASSERT_TRUE(image.initWithImageData(test::readFile("image/files/grey.png")));
    ASSERT_TRUE(image.saveToFile(folder + "grey.jpg", false));
    ASSERT_TRUE(loaded.initWithImageFile(folder + "grey.jpg"));
    EXPECT_EQ(Image::Format::JPG, loaded.getFileType());
    EXPECT_EQ(24, loaded.getBitPerPixel());
    EXPECT_NEAR(54, loaded.getData()[0], 3);
}

TEST_F(ImageTest, ReturnsFalseIfItCannotBeSaved)
{
    Image image;
    EXPECT_FALSE(image.saveToFile(folder + "empty.png"));
    ASSERT_TRUE(image.initWithRawData(Bytes(4), 1, 1, 8));
    EXPECT_FALSE(image.saveToFile(folder + "missing/x.png"));
    EXPECT_TRUE(std::filesystem::is_empty(folder));
}

TEST_F(ImageTest, KeepsItsPixelsIfLoadingFails)
{
    Image image;
    ASSERT_TRUE(image.initWithRawData(Bytes(16, 7), 2, 2, 8));
    EXPECT_FALSE(image.initWithRawData(Bytes(15), 2, 2, 8));
    EXPECT_FALSE(image.initWithRawData(Bytes(16), 0, 2, 8));
    EXPECT_FALSE(image.initWithImageData(Bytes(16)));
    EXPECT_FALSE(image.initWithImageFile(folder + "missing.png"));
    EXPECT_EQ(Bytes(16, 7), toBytes(image.getData()));
}

}
