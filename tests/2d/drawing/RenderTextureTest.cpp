#include "engine/2d/drawing/RenderTexture.h"

#include "engine/2d/drawing/ClippingNode.h"
#include "engine/2d/drawing/DrawNode.h"
#include "engine/file/FileUtils.h"
#include "engine/image/Image.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "tests/scene/Pictures.h"

#include <GLES2/gl2ext.h>
#include <gtest/gtest.h>

#include <filesystem>

using namespace cc;
using test::rectangle;

namespace {

class RenderTextureTest : public testing::Test {
protected:
    RenderTextureTest() { stage.director()->setProjection(Director::Projection::_2D); }

    /// The colours of a texture of 16 x 16 pixels, as letters for 4 x 4 fields, row by row from the top.
    static std::string look(RenderTexture& texture)
    {
        const auto image = texture.newImage();
        std::string letters;
        for (int y = 2; y < 16; y += 4) {
            for (int x = 2; x < 16; x += 4) {
                const auto pixel = image->getData().subspan((y * 16 + x) * 4, 4);
                letters += test::letterOf({pixel[0], pixel[1], pixel[2], pixel[3]});
            }
            letters += '/';
        }
        return letters;
    }

    test::Stage stage{64, 64};
    RefPtr<RenderTexture> texture = RenderTexture::create(16, 16);
};

TEST_F(RenderTextureTest, ShowsNodesThatAreVisitedBetweenBeginAndEnd)
{
    for (auto projection : {Director::Projection::_2D, Director::Projection::_3D}) {
        stage.director()->setProjection(projection);
        texture->beginWithClear(0, 0, 0, 1);
        rectangle(0, 0, 8, 4)->visit();
        rectangle(12, 12, 50, 50)->visit();
        texture->end();
        stage.step();
        EXPECT_EQ("...r/..../..../rr../", look(*texture));
        EXPECT_EQ(Color4B::BLACK, stage.pixel(4, 2));   // nothing was drawn on the screen
    }

    // The sprite of the texture isn't upside down, whatever its position.
    stage.director()->setProjection(Director::Projection::_2D);
    stage.scene()->addChild(texture);
    texture->setPosition(32, 32);
    stage.step();
    EXPECT_EQ(Color4B::RED, stage.pixel(24 + 2, 24 + 2));
    EXPECT_EQ(Color4B::RED, stage.pixel(24 + 14, 24 + 14));
    EXPECT_EQ(Color4B::BLACK, stage.pixel(24 + 2, 24 + 14));
}

TEST_F(RenderTextureTest, LooksLikeTheScreenWithAnyBlendFunction)
{
    const auto draw = [](const BlendFunc& blend) {
        rectangle(0, 0, 16, 16)->visit();
        auto* veil = LayerColor::create({0, 0, 255, 128}, 16, 16);
        veil->setBlendFunc(blend);
        veil->visit();
    };
    stage.scene()->addChild(rectangle(0, 0, 64, 64, {0, 255, 0, 255}));
    stage.scene()->addChild(texture);
    texture->setPosition(8, 8);
    for (const auto& blend : {BlendFunc::ALPHA_NON_PREMULTIPLIED, BlendFunc::ADDITIVE}) {
        texture->beginWithClear(0, 0, 0, 0);
        draw(blend);
        texture->end();
        stage.step();
        const Color4B shown = stage.pixel(8, 8);
        EXPECT_EQ(blend == BlendFunc::ADDITIVE ? 255 : 127, shown.r);
        EXPECT_EQ(0, shown.g);   // the background is hidden
        EXPECT_EQ(128, shown.b);
    }
}

TEST_F(RenderTextureTest, FadesLikeItsContent)
{
    stage.scene()->addChild(rectangle(0, 0, 64, 64, {0, 255, 0, 255}));
    stage.scene()->addChild(texture);
    auto* copy = Sprite::createWithTexture(texture->getSprite()->getTexture());
    stage.scene()->addChild(copy);
    texture->setPosition(8, 8);
    copy->setPosition(40, 40);
    texture->beginWithClear(0.5f, 0, 0, 0.5f);
    texture->end();
    for (Sprite* sprite : {texture->getSprite(), copy}) sprite->setOpacity(128);
    stage.step();
    EXPECT_EQ(64, stage.pixel(8, 8).r);
    EXPECT_EQ(191, stage.pixel(8, 8).g);
    EXPECT_EQ(stage.pixel(8, 8), stage.pixel(40, 40));

    texture->beginWithClear(1, 0, 0, 1);
    texture->end();
    for (Sprite* sprite : {texture->getSprite(), copy})
        // Like games that cross-fade to a picture of a scene.
        sprite->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    stage.step();
    EXPECT_EQ(128, stage.pixel(8, 8).r);
    EXPECT_EQ(stage.pixel(8, 8), stage.pixel(40, 40));
}

TEST_F(RenderTextureTest, DrawsSeveralTimesInAFrame)
{
    const RefPtr brush = rectangle(0, 0, 4, 4);
    texture->clear(0, 0, 0, 1);
    for (float x : {0, 8}) {
        texture->begin();
        brush->setPosition(x, x);
        brush->visit();
        texture->end();
    }
    stage.step();
    EXPECT_EQ("..../..r./..../r.../", look(*texture));

    texture->begin();
    texture->clear(0, 0, 1, 1);   // a drawing within another one
    brush->setPosition(12, 0);
    brush->setGlobalZOrder(-5);
    brush->visit();
    texture->end();
    stage.scene()->addChild(rectangle(0, 0, 64, 64, {0, 255, 0, 255}));
    stage.step();
    EXPECT_EQ("bbbb/bbbb/bbbb/bbbb/", look(*texture));   // sorted by the global Z order
    EXPECT_EQ(Color4B::GREEN, stage.pixel(60, 60));
}

TEST_F(RenderTextureTest, ShowsANodeThatIsVisitedAtSeveralPositions)
{
    const RefPtr program = GLProgram::createWithByteArrays(
        "attribute vec4 a_position; void main() { gl_Position = CC_MVPMatrix * a_position; }",
        "void main() { gl_FragColor = vec4(1.0, 0.0, 0.0, 1.0); }");
    const RefPtr shapes = DrawNode::create();
    const auto dab = [&shapes](int triangles, bool clears = true) {
        return [&shapes, triangles, clears](float x) {
            if (clears) shapes->clear();
            for (int i = 0; i < triangles; ++i) shapes->drawTriangle({x, 0}, {x, 8}, {x + 5, 0}, Color4F::RED);
        };
    };
    const RefPtr sprites = SpriteBatchNode::createWithTexture(test::picture("r", 1, 4));
    auto* sprite = Sprite::createWithTexture(sprites->getTexture());
    sprite->setAnchorPoint({0, 0});
    sprites->addChild(sprite);
    const struct {
        const char* what;
        Node* pen;
        GLProgram* program;
        std::function<void(float)> dab;
    } cases[]{
        {"a few shapes", shapes, nullptr, dab(1)},
        {"many shapes", shapes, nullptr, dab(200)},
        {"a program of its own", shapes, program, dab(1)},
        {"more and more shapes", shapes, program, dab(1, false)},
        {"a batch", sprites, nullptr, [=](float x) { sprite->setPosition(x, 0); }},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        const RefPtr usual = test.pen->getGLProgramState();
        if (test.program) test.pen->setGLProgram(test.program);
        shapes->clear();
        texture->beginWithClear(0, 0, 0, 1);
        for (const float x : {0, 8, 12}) {
            test.dab(x);
            test.pen->visit();
        }
        texture->end();
        test.dab(4);   // not drawn before the next frame
        stage.step();
        EXPECT_EQ("..../..../..../r.rr/", look(*texture));
        test.pen->setGLProgramState(usual);
    }
}

TEST_F(RenderTextureTest, RestoresTheStateOfTheScreen)
{
    const auto state = [] {
        std::vector<float> values(11);
        glGetFloatv(GL_COLOR_CLEAR_VALUE, &values[0]);
        glGetFloatv(GL_DEPTH_CLEAR_VALUE, &values[4]);
        glGetFloatv(GL_STENCIL_CLEAR_VALUE, &values[5]);
        glGetFloatv(GL_FRAMEBUFFER_BINDING, &values[6]);
        glGetFloatv(GL_VIEWPORT, &values[7]);
        return values;
    };
    const auto before = state();
    texture->beginWithClear(1, 0, 0, 1, 0.5f, 3);
    texture->end();
    texture->clearDepth(0.25f);
    texture->clearStencil(7);
    texture->end();   // without `begin`
    stage.step();
    EXPECT_EQ("rrrr/rrrr/rrrr/rrrr/", look(*texture));
    EXPECT_EQ(before, state());
    EXPECT_EQ(0.25f, texture->getClearDepth());
}

TEST_F(RenderTextureTest, ShrinksTheWindowIfItKeepsTheMatrix)
{
    texture->setKeepMatrix(true);
    texture->beginWithClear(0, 0, 0, 1);
    rectangle(0, 0, 32, 32)->visit();
    texture->end();
    stage.step();
    EXPECT_EQ("..../..../rr../rr../", look(*texture));
}

TEST_F(RenderTextureTest, ShowsAPartOfALargerArea)
{
    texture->setVirtualViewport({8, 0}, {0, 0, 32, 32}, {0, 0, 32, 32});
    texture->beginWithClear(0, 0, 0, 1);
    rectangle(4, 0, 4, 4)->visit();   // the part of the window that fits into the texture is enlarged to the whole area
    texture->end();
    stage.step();
    EXPECT_EQ("..../..../rr../rr../", look(*texture));
    texture->setVirtualViewport({}, {}, {0, 0, 1e30f, 1e30f});   // invalid values have no effect
    texture->clear(0, 0, 1, 1);
    stage.step();
    EXPECT_EQ("bbbb/bbbb/bbbb/bbbb/", look(*texture));
}

TEST_F(RenderTextureTest, IgnoresTheClippingOfTheScreen)
{
    auto* outer = ClippingNode::create(rectangle(0, 0, 2, 2));
    const RefPtr inner = ClippingNode::create(rectangle(4, 4, 8, 8));
    inner->addChild(rectangle(0, 0, 16, 16));
    for (GLuint depthStencilFormat : {0, GL_DEPTH_COMPONENT16, GL_DEPTH24_STENCIL8_OES}) {
        texture = RenderTexture::create(16, 16, PixelFormat::RGBA8888, depthStencilFormat);
        texture->setAutoDraw(true);
        texture->setClearFlags(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        texture->setClearColor(Color4F::BLACK);
        texture->addChild(inner);
        outer->addChild(texture);
        if (!outer->getParent()) stage.scene()->addChild(outer);
        stage.step();
        EXPECT_EQ("..../.rr./.rr./..../", look(*texture));
        texture->removeFromParent();
    }
}

TEST_F(RenderTextureTest, RestoresTheScreenIfEndIsNotCalled)
{
    stage.scene()->addChild(rectangle(32, 32, 8, 8));
    texture->begin();   // then the script fails before `end`
    stage.step();
    EXPECT_EQ(Color4B::RED, stage.pixel(36, 36));
    texture->end();   // after the frame, `end` has no effect
    stage.step();
    EXPECT_EQ(Color4B::RED, stage.pixel(36, 36));
}

TEST_F(RenderTextureTest, ReturnsAndSavesItsImage)
{
    texture->beginWithClear(0, 0, 1, 1);
    rectangle(0, 0, 16, 4)->visit();
    texture->end();
    const std::string name = "render-texture.png", path = FileUtils::getInstance()->getWritablePath() + name;
    EXPECT_TRUE(texture->saveToFile(name));
    stage.step();
    EXPECT_EQ("bbbb/bbbb/bbbb/rrrr/", look(*texture));
    EXPECT_EQ(255, texture->newImage(false)->getData()[0]);   // OpenGL textures start with the bottom row
    Image saved;
    EXPECT_TRUE(saved.initWithImageFile(path));
    EXPECT_EQ(16, saved.getWidth());
    std::filesystem::remove(path);
}

TEST_F(RenderTextureTest, BeginsTransparent)
{
    const auto image = RenderTexture::create(20, 20)->newImage();
    EXPECT_EQ(20 * 20 * 4, std::ranges::count(image->getData(), 0));
}

TEST_F(RenderTextureTest, IsNotDrawnWithinItself)
{
    auto* sprite = Sprite::create();
    sprite->addChild(texture);
    texture->setSprite(sprite);
    stage.scene()->addChild(sprite);
    stage.step();   // must not recurse endlessly
}

TEST_F(RenderTextureTest, RejectsInvalidSizesAndFormats)
{
    stage.director()->setContentScaleFactor(2);
    auto* sharp = RenderTexture::create(100, 50);
    EXPECT_EQ(200, sharp->newImage()->getWidth());
    EXPECT_EQ(Size(100, 50), sharp->getSprite()->getContentSize());
    for (auto [width, height, format] :
        {std::tuple(0, 5, PixelFormat::RGBA8888), {5, -1, PixelFormat::RGBA8888}, {1 << 30, 1, PixelFormat::RGBA8888},
            {5, 5, PixelFormat::A8}, {5, 5, PixelFormat::AUTO}, {8, 8, PixelFormat::ETC}})
        EXPECT_FALSE(RenderTexture::create(width, height, format)) << width << " x " << height;

    RenderTexture empty;
    empty.begin();
    empty.end();
    EXPECT_FALSE(empty.newImage());
    EXPECT_FALSE(empty.saveToFile("nothing.png"));
}

}
