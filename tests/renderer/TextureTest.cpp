#include "engine/base/Scheduler.h"
#include "engine/image/Image.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/texture/TextureCache.h"
#include "tests/image/Pictures.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/renderer/Drawing.h"

#include <chrono>

using namespace cc;

namespace {

class TextureTest : public test::Drawing {
protected:
    /// The pixel in the middle of a texture that covers the screen.
    Color4B show(Texture2D* texture)
    {
        draw([&](Renderer& renderer) {
            renderer.addCommand(CustomCommand{0, texture, [texture] {
                                                  GL::blendFunc(GL_ONE, GL_ZERO);
                                                  texture->drawInRect({0, 0, 64, 64});
                                              }});
        });
        return pixel(32, 32);
    }
};

TEST_F(TextureTest, UploadsAllPixelFormats)
{
    struct {
        PixelFormat format;
        std::vector<std::uint8_t> pixel;
        Color4B shown;
    } const cases[]{
        {PixelFormat::RGBA8888, {10, 20, 30, 40}, {10, 20, 30, 40}},
        {PixelFormat::BGRA8888, {10, 20, 30, 40}, {30, 20, 10, 40}},
        {PixelFormat::RGB888, {10, 20, 30}, {10, 20, 30, 255}},
        {PixelFormat::RGB565, {0x00, 0xF8}, Color4B::RED},
        {PixelFormat::RGBA4444, {0x0F, 0x0F}, {0, 255, 0, 255}},
        {PixelFormat::RGB5A1, {0x3F, 0x00}, {0, 0, 255, 255}},
        {PixelFormat::A8, {50}, {0, 0, 0, 50}},
        {PixelFormat::I8, {50}, {50, 50, 50, 255}},
        {PixelFormat::AI88, {50, 60}, {50, 50, 50, 60}},
    };
    for (auto& row : cases) {
        std::vector<std::uint8_t> pixels;   // 3 x 3: rows of an odd length
        for (int i = 0; i < 9; ++i) pixels.insert(pixels.end(), row.pixel.begin(), row.pixel.end());
        auto texture = makeRef<Texture2D>();
        ASSERT_TRUE(texture->initWithData(pixels, row.format, 3, 3)) << int(row.format);
        EXPECT_EQ(row.shown, show(texture)) << int(row.format);
        EXPECT_TRUE(texture->updateWithData(pixels, 0, 0, 3, 3));
        EXPECT_EQ(row.shown, show(texture)) << int(row.format);
    }
}

TEST_F(TextureTest, CanBeUpdatedWhileAnotherTextureUnitIsActive)
{
    const auto first = texture(), second = texture();
    first->bind();
    GL::bindTexture2DN(1, second->getName());   // as after drawing with a second texture
    ASSERT_TRUE(first->updateWithData({&Color4B::RED.r, 4}, 0, 0, 1, 1));
    EXPECT_EQ(Color4B::RED, show(first));
    EXPECT_EQ(Color4B::WHITE, show(second));
}

TEST_F(TextureTest, ShowsFilesInBGRAFormat)
{
    const auto file =
        test::FileMaker().numbers({52, 1, 1, 0, 26, 4, 0, 0, 0, 0, 0}).text("PVR!").numbers({1, 0xFF0000FF}).file;
    Image image;
    const auto blue = makeRef<Texture2D>();
    ASSERT_TRUE(image.initWithImageData(file) && blue->initWithImage(&image));
    EXPECT_EQ(Color4B::BLUE, show(blue));
}

TEST_F(TextureTest, UploadsCompressedMipmaps)
{
    const std::uint8_t red[]{0, 0xF8, 0, 0xF8, 0, 0, 0, 0};   // a block of 4 x 4, also where the level is smaller
    const std::span<const std::uint8_t> levels[]{red, red, red};
    auto texture = makeRef<Texture2D>();
    ASSERT_TRUE(texture->initWithMipmaps(levels, PixelFormat::S3TC_DXT1, 4, 4));
    EXPECT_TRUE(texture->hasMipmaps());
    EXPECT_EQ(Color4B::RED, show(texture));
}

TEST_F(TextureTest, ShowsImagesWithIncompleteMipmaps)
{
    const std::vector<std::uint8_t> white(16 * 16 * 4, 255);
    const std::span<const std::uint8_t> levels[]{white, std::span(white).first(8 * 8 * 4)};
    auto texture = makeRef<Texture2D>();
    ASSERT_TRUE(texture->initWithMipmaps(levels, PixelFormat::RGBA8888, 16, 16));
    texture->setAliasTexParameters();
    EXPECT_EQ(Color4B::WHITE, show(texture));
}

TEST_F(TextureTest, RejectsInvalidSizesAndFormats)
{
    const std::vector<std::uint8_t> bytes(64);
    const std::span all(bytes);
    auto texture = makeRef<Texture2D>();
    EXPECT_FALSE(texture->initWithData(all.first(63), PixelFormat::RGBA8888, 4, 4));
    EXPECT_FALSE(texture->initWithData(all, PixelFormat::RGBA8888, 0, 4));
    EXPECT_FALSE(texture->initWithData(all, PixelFormat::NONE, 4, 4));
    EXPECT_FALSE(texture->initWithData(all, PixelFormat::PVRTC4, 8, 8));   // the GPU doesn't support it
    EXPECT_FALSE(texture->initWithMipmaps({}, PixelFormat::RGBA8888, 4, 4));
    EXPECT_FALSE(texture->initWithImage(nullptr));
    EXPECT_FALSE(texture->updateWithData(all, 0, 0, 1, 1));
    ASSERT_TRUE(texture->initWithData(all, PixelFormat::RGBA8888, 4, 4));
    EXPECT_FALSE(texture->updateWithData(all, 2, 2, 4, 4));
    EXPECT_FALSE(texture->updateWithData(all.first(8), 0, 0, 2, 2));
}

TEST_F(TextureTest, ReadsTexFiles)
{
    const auto makeFile = [](std::uint8_t hasAlpha) {
        std::vector<std::uint8_t> file{'t', 'e', 'x', 0, 3, 0, 3, 0, 4, 0, 4, 0, hasAlpha, 0, 0, 0};
        const std::uint8_t red[]{0xF8, 0, 0, 2, 0, 0, 0, 0}, faint[]{0x60, 0, 0, 2, 0, 0, 0, 0};   // blocks of 4 x 4
        file.insert(file.end(), red, red + 8);
        if (hasAlpha) file.insert(file.end(), faint, faint + 8);
        return file;
    };
    auto texture = makeRef<Texture2D>();
    ASSERT_TRUE(texture->initWithTex0Data(makeFile(0)));
    EXPECT_EQ(PixelFormat::ETC, texture->getPixelFormat());
    EXPECT_FALSE(texture->isMultiTexture());
    const Color4B opaque = show(texture);
    EXPECT_GT(opaque.r, 240);
    EXPECT_EQ(255, opaque.a);

    ASSERT_TRUE(texture->initWithTex0Data(makeFile(1)));
    EXPECT_EQ(PixelFormat::KTXA, texture->getPixelFormat());
    EXPECT_EQ(Size(3, 3), texture->getContentSizeInPixels());
    const GLuint alpha = texture->getExtraTexNames()[0];
    const Color4B faint = show(texture);
    EXPECT_NEAR(101, faint.a, 3);
    EXPECT_NEAR(faint.a, faint.r, 6);

    EXPECT_TRUE(texture->initWithTex0Data(makeFile(0)));
    EXPECT_FALSE(glIsTexture(alpha));
    auto image = makeRef<Image>();
    for (const bool gpuHasIt : {true, false}) {
        ASSERT_TRUE(image->initWithPicture(decodePicture(makeFile(1), "", {.tex = gpuHasIt})));
        ASSERT_TRUE(texture->initWithImage(image));
        EXPECT_EQ(gpuHasIt, texture->isMultiTexture());
        EXPECT_EQ(Size(3, 3), texture->getContentSizeInPixels());
        EXPECT_NEAR(faint.a, show(texture).a, 1);
        EXPECT_NEAR(faint.r, show(texture).r, 1);
    }
    auto file = makeFile(1);
    for (std::size_t size : {0, 15, 20, 28})
        EXPECT_FALSE(texture->initWithTex0Data(std::span(file).first(size))) << size;
}

TEST_F(TextureTest, ConvertsImagesToTheDefaultFormat)
{
    auto image = makeRef<Image>();
    const std::uint8_t pixel[]{255, 0, 0, 255};
    ASSERT_TRUE(image->initWithRawData(pixel, 1, 1, 8));
    auto texture = makeRef<Texture2D>();
    const auto before = Texture2D::getDefaultAlphaPixelFormat();
    for (auto format : {PixelFormat::RGBA4444, PixelFormat::RGB565, PixelFormat::RGBA8888}) {
        Texture2D::setDefaultAlphaPixelFormat(format);
        ASSERT_TRUE(texture->initWithImage(image));
        EXPECT_EQ(format, texture->getPixelFormat());
        EXPECT_EQ(Color4B::RED, show(texture));
    }
    Texture2D::setDefaultAlphaPixelFormat(before);
}

class TextureCacheTest : public TextureTest {
protected:
    TextureCacheTest()
    {
        auto image = makeRef<Image>();
        const std::uint8_t pixel[]{0, 255, 0, 255};
        image->initWithRawData(pixel, 1, 1, 8);
        for (const char* name : {"good.png", "other.png"}) image->saveToFile(folder + name, false);
        temporary.write("broken.png", "\x89PNG\r\n\x1a\n and then nothing");
    }
    ~TextureCacheTest() override { cache.removeAllTextures(); }

    /// Updates the scheduler until `done` returns true, for at most a minute.
    void stepUntil(const std::function<bool()>& done)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!done() && std::chrono::steady_clock::now() < end) scheduler->update(1 / 60.0f);
        EXPECT_TRUE(done());
    }

    TextureCache& cache = *textures;
    const TemporaryFolder temporary;
    const std::string folder = temporary / "";
};

TEST_F(TextureCacheTest, SharesTheTextureOfAFile)
{
    auto* texture = cache.addImage(folder + "good.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(Color4B(0, 255, 0, 255), show(texture));
    EXPECT_EQ(texture, cache.addImage(folder + "good.png"));
    EXPECT_EQ(texture, cache.getTextureForKey(folder + "good.png"));
    EXPECT_FALSE(cache.addImage(folder + "broken.png"));
    EXPECT_FALSE(cache.addImage(folder + "missing.png"));
    EXPECT_FALSE(cache.addImage(""));
    EXPECT_EQ("<TextureCache | Number of textures = 1>", cache.getDescription());

    EXPECT_TRUE(cache.reloadTexture(folder + "good.png"));
    EXPECT_FALSE(cache.reloadTexture(folder + "missing.png"));
    EXPECT_EQ(texture, cache.addImage(folder + "good.png"));
    EXPECT_EQ(Color4B(0, 255, 0, 255), show(texture));
    EXPECT_NE(std::string::npos, cache.getCachedTextureInfo().find("1 textures, for 0 KB (0.00 MB)"));
}

TEST_F(TextureCacheTest, RemovesTexturesByKeyAndUnusedOnes)
{
    RefPtr used = cache.addImage(folder + "good.png");
    cache.addImage(folder + "other.png");
    cache.removeUnusedTextures();
    EXPECT_EQ(used, cache.getTextureForKey(folder + "good.png"));
    EXPECT_FALSE(cache.getTextureForKey(folder + "other.png"));
    for (const char* key : {"good", "good.png"}) {
        EXPECT_TRUE(cache.addImage(folder + "good.png"));
        cache.removeTextureForKey(folder + key);
        EXPECT_FALSE(cache.getTextureForKey(folder + "good.png")) << key;
    }
}

TEST_F(TextureCacheTest, CallsTheCallbackOfEachAsynchronousLoad)
{
    int answers = 0, textures = 0;
    const auto answer = [&](Texture2D* texture) { ++answers, textures += texture != nullptr; };
    for (int i = 0; i < 100; ++i) {
        const char* names[]{"good.png", "broken.png", "missing.png", "other.png"};
        cache.addImageAsync(folder + names[i % 4], answer);
    }
    EXPECT_EQ(0, answers);
    stepUntil([&] { return answers == 100; });
    EXPECT_EQ(50, textures);
    cache.addImageAsync(folder + "good.png", answer);
    EXPECT_EQ(101, answers);   // at once
}

TEST_F(TextureCacheTest, AllowsACallbackToLoadTheNextTexture)
{
    std::vector<std::string> names{"good.png", "missing.png", "other.png"};
    std::function<void(Texture2D*)> loadNext = [&](Texture2D*) {
        if (names.empty()) return;
        const std::string name = names.back();
        names.pop_back();
        cache.addImageAsync(folder + name, loadNext);
    };
    loadNext(nullptr);
    stepUntil([&] { return cache.getTextureForKey(folder + "good.png") != nullptr; });
}

TEST_F(TextureCacheTest, DeliversOneTexturePerFrameUnlessManyWait)
{
    constexpr std::size_t many = 400;
    std::vector<int> answers;
    for (int i = 0; i < int(many); ++i)
        cache.addImageAsync(folder + std::to_string(i) + ".png", [&answers, i](Texture2D*) { answers.push_back(i); });
    // Other deliveries in the same frame don't change the number of textures.
    int messages = 0;
    Scheduler::getInstance()->startDelivery(&messages, [&] { return ++messages % 5 != 0; });
    std::size_t before = 0, most = 0;
    stepUntil([&] {
        const std::size_t fresh = answers.size() - std::exchange(before, answers.size());
        most = std::max(most, fresh);
        EXPECT_TRUE(fresh <= 1 || answers.size() <= many - 60) << fresh << " at " << answers.size();
        return answers.size() == many;
    });
    Scheduler::getInstance()->endDelivery(&messages);
    EXPECT_GT(most, 1u);
    EXPECT_TRUE(std::ranges::is_sorted(answers));
}

TEST_F(TextureCacheTest, UsesTheDefaultFormatAtTheEndOfALoad)
{
    using enum PixelFormat;
    for (const auto& [asked, made] : {std::pair(RGBA8888, RGBA4444), {RGBA4444, RGBA8888}}) {
        Texture2D::setDefaultAlphaPixelFormat(asked);
        RefPtr<Texture2D> texture;
        cache.addImageAsync(folder + "good.png", [&](Texture2D* loaded) { texture = loaded; });
        Texture2D::setDefaultAlphaPixelFormat(made);
        stepUntil([&] { return texture != nullptr; });
        EXPECT_EQ(made, texture->getPixelFormat());
        cache.removeAllTextures();
    }
    Texture2D::setDefaultAlphaPixelFormat(RGBA8888);
}

TEST_F(TextureCacheTest, CanBeStoppedWhileItLoads)
{
    for (int i = 0; i < 3; ++i) {
        cache.addImageAsync(folder + "good.png", [](Texture2D*) { FAIL(); });
        cache.waitForQuit();
        for (int frame = 0; frame < 3; ++frame) scheduler->update(1 / 60.0f);
    }
    bool loaded = false;
    cache.addImageAsync(folder + "good.png", [&](Texture2D* texture) { loaded = texture; });
    stepUntil([&] { return loaded; });
}

}
