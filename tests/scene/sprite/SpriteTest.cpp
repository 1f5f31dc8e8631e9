#include "engine/scene/sprite/Sprite.h"

#include "engine/image/Image.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class SpriteTest : public testing::Test {
protected:
    SpriteTest() { stage.director()->setProjection(Director::Projection::_2D); }

    /// The colours of 4 x 4 fields of 8 x 8 pixels around the centre of the stage, row by row from the top.
    std::string look()
    {
        stage.step();
        std::string letters;
        for (int y = 44; y >= 20; y -= 8) {
            for (int x = 20; x <= 44; x += 8) letters += test::letterOf(stage.pixel(x, y));
            letters += '/';
        }
        return letters;
    }

    test::Stage stage{64, 64};
    RefPtr<Texture2D> fourColors = test::picture("rg"
                                                 "bw",
        2);
};

TEST_F(SpriteTest, LooksTheSameAloneAndInABatch)
{
    const auto frame = [this](const Rect& rect, bool rotated, const Vec2& offset, const Size& original) {
        return SpriteFrame::createWithTexture(fourColors, rect, rotated, offset, original);
    };
    struct {
        const char* what;
        std::function<void(Sprite&)> change;
        std::string look;
    } const cases[]{
        {"as it is", [](Sprite&) {}, "..../.rg./.bw./..../"},
        {"moved", [](Sprite& s) { s.setPosition(40, 24); }, "..../..../..rg/..bw/"},
        {"turned", [](Sprite& s) { s.setRotation(90); }, "..../.br./.wg./..../"},
        {"scaled", [](Sprite& s) { s.setScale(2, 1); }, "..../rrgg/bbww/..../"},
        {"flipped", [](Sprite& s) { s.setFlippedX(true); }, "..../.gr./.wb./..../"},
        {"flipped in both", [](Sprite& s) { s.setFlippedX(true), s.setFlippedY(true); }, "..../.wb./.gr./..../"},
        {"a part",
            [](Sprite& s) {
                s.setTextureRect({8, 0, 8, 16}), s.setPosition(28, 32);
            },
            "..../.g../.w../..../"},
        {"trimmed",
            [&](Sprite& s) {
                s.setSpriteFrame(frame({0, 0, 16, 8}, false, {8, -4}, {32, 16}));
            },
            "..../..../..rg/..../"},
        {"trimmed and flipped",
            [&](Sprite& s) {
                s.setSpriteFrame(frame({0, 0, 16, 8}, false, {8, -4}, {32, 16})), s.setFlippedX(true);
            },
            "..../..../gr../..../"},
        {"stored turned",
            [&](Sprite& s) {
                s.setSpriteFrame(frame({0, 0, 16, 16}, true, {}, {16, 16}));
            },
            "..../.gw./.rb./..../"},
        {"stored turned and flipped",
            [&](Sprite& s) {
                s.setSpriteFrame(frame({0, 0, 16, 16}, true, {}, {16, 16})), s.setFlippedX(true);
            },
            "..../.wg./.br./..../"},
        {"tinted", [](Sprite& s) { s.setColor(Color3B::RED); }, "..../.r../..r./..../"},
        {"transparent", [](Sprite& s) { s.setOpacity(0); }, "..../..../..../..../"},
        {"hidden", [](Sprite& s) { s.setVisible(false); }, "..../..../..../..../"},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.what);
        for (bool batched : {false, true}) {
            SCOPED_TRACE(batched ? "in a batch" : "alone");
            RefPtr sprite = Sprite::createWithTexture(fourColors);
            sprite->setPosition(32, 32);
            Node* parent = batched ? SpriteBatchNode::createWithTexture(fourColors) : Node::create();
            parent->addChild(sprite);
            stage.scene()->addChild(parent);
            stage.step();
            test.change(*sprite);
            EXPECT_EQ(test.look, look());

            // Outside of the batch, the sprite has the same position as in it.
            sprite->removeFromParentAndCleanup(false);
            EXPECT_EQ("..../..../..../..../", look());
            stage.scene()->addChild(sprite);
            EXPECT_EQ(test.look, look());
            stage.scene()->removeAllChildren();
        }
    }
}

/// A texture in which each pixel has another colour.
RefPtr<Texture2D> manyColors(int side)
{
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) pixels.insert(pixels.end(), {std::uint8_t(x * 9), std::uint8_t(y * 9), 99, 255});
    auto texture = makeRef<Texture2D>();
    texture->initWithData(pixels, PixelFormat::RGBA8888, side, side);
    return texture;
}

TEST_F(SpriteTest, DrawsAWholeTexturePixelByPixel)
{
    const RefPtr texture = manyColors(16);
    auto* sprite = Sprite::createWithTexture(texture);
    sprite->setPosition(32, 32);
    stage.scene()->addChild(sprite);
    stage.step();
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x)
            ASSERT_EQ(Color4B(x * 9, y * 9, 99, 255), stage.pixel(24 + x, 39 - y)) << x << " " << y;
}

TEST_F(SpriteTest, DoesNotTrembleWhileEqualFramesAlternate)
{
    std::vector<std::uint8_t> row;   // the same frame of 8 x 8 pixels three times
    for (int x = 0; x < 24; ++x) row.insert(row.end(), {std::uint8_t(x % 8 * 30), std::uint8_t(x % 2 * 255), 99, 255});
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < 8; ++y) pixels.insert(pixels.end(), row.begin(), row.end());
    auto texture = makeRef<Texture2D>();
    texture->initWithData(pixels, PixelFormat::RGBA8888, 24, 8);
    auto* sprite = Sprite::createWithTexture(texture, {8, 0, 8, 8});
    sprite->setPosition(32, 32);
    sprite->setScale(3);
    stage.scene()->addChild(sprite);
    const auto look = [&](int frame) {
        sprite->setTextureRect({8.0f * frame, 0, 8, 8});
        stage.step();
        std::vector<Color4B> seen;
        for (int x = 20; x < 44; ++x) seen.push_back(stage.pixel(x, 32));
        return seen;
    };
    const auto middle = look(1);
    EXPECT_TRUE(middle == look(0));
    EXPECT_TRUE(middle == look(2));
}

TEST_F(SpriteTest, DoesNotMixTheEdgesOfARepeatingTexture)
{
    const auto add = [this](const Rect& rect, float scale) {
        auto* sprite = Sprite::createWithTexture(manyColors(16), rect);
        sprite->getTexture()->setTexParameters({GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT});
        sprite->setAnchorPoint({0, 0});
        sprite->setScale(scale);
        stage.scene()->removeAllChildren();
        stage.scene()->addChild(sprite);
        stage.step();
    };
    for (const float scale : {1.0f, 1.5f, 2.0f, 4.0f})
        for (const float scrolled : {0.0f, 0.5f, 7.0f, 16.0f})
            for (const float width : {8, 16, 40}) {
                SCOPED_TRACE(testing::Message() << scale << " " << scrolled << " " << width);
                add({scrolled, 0, width, 16}, scale);
                EXPECT_GT(10, stage.pixel(4, int(16 * scale) - 1).g);
                EXPECT_LT(125, stage.pixel(4, 0).g);
            }

    add({0, 0, 48, 48}, 1);   // a texture that repeats several times, such as grass
    for (int y = 0; y < 48; ++y)
        for (int x = 0; x < 48; ++x)
            ASSERT_EQ(Color4B(x % 16 * 9, y % 16 * 9, 99, 255), stage.pixel(x, 47 - y)) << x << " " << y;
}

TEST_F(SpriteTest, ScalesAliasedPixelsEvenly)
{
    struct {
        const char* what;
        Rect rect;
        bool rotated, flipped;
    } const cases[]{
        {"the whole picture", {0, 0, 12, 12}, false, false},
        {"a frame", {3, 2, 8, 6}, false, false},
        {"a frame, flipped", {3, 2, 8, 6}, false, true},
        {"a frame between the window's pixels", {3, 2, 5, 7}, false, false},
        {"a frame that is stored turned", {3, 2, 8, 6}, true, false},
        {"a frame at the edge", {0, 6, 6, 6}, false, false},
    };
    for (const auto& test : cases)
        for (const bool batched : {false, true})
            for (const bool early : {false, true}) {
                SCOPED_TRACE(std::string(test.what) + (batched ? ", in a batch" : "") + (early ? ", early" : ""));
                const RefPtr texture = manyColors(12);
                if (early) texture->setAliasTexParameters();
                const auto [width, height] = test.rect.size;
                auto* sprite = Sprite::createWithSpriteFrame(SpriteFrame::createWithTexture(
                    // The left margin was trimmed.
                    texture, test.rect, test.rotated, {2, 0}, Size(width + 4, height)));
                sprite->setFlippedX(test.flipped);
                sprite->setPosition(32, 32);
                sprite->setScale(3);
                Node* parent = batched ? SpriteBatchNode::createWithTexture(texture) : Node::create();
                parent->addChild(sprite);
                stage.scene()->addChild(parent);
                stage.step();
                texture->setAliasTexParameters();
                stage.step();
                const int left = int(std::ceil(31.5f - width * 1.5f)) + (test.flipped ? -6 : 6);
                const int top = int(std::ceil(31.5f + height * 1.5f)) - 1;
                for (int y = 0; y < int(height) * 3; ++y)
                    for (int x = 0; x < int(width) * 3; ++x) {
                        int column = x / 3, row = y / 3;
                        if (test.flipped) column = int(width) - 1 - column;
                        if (test.rotated) column = std::exchange(row, column), column = int(height) - 1 - column;
                        const Color4B color(
                            (int(test.rect.origin.x) + column) * 9, (int(test.rect.origin.y) + row) * 9, 99, 255);
                        ASSERT_EQ(color, stage.pixel(left + x, top - y)) << x << " " << y;
                    }
                stage.scene()->removeAllChildren();
            }
}

TEST_F(SpriteTest, FillsTheWindowWithLargeAliasedPixels)
{
    stage.director()->getOpenGLView()->setDesignResolutionSize(4, 4, ResolutionPolicy::EXACT_FIT);
    const RefPtr texture = manyColors(4);
    texture->setAliasTexParameters();
    auto* sprite = Sprite::createWithTexture(texture);
    sprite->setPosition(2, 2);
    stage.scene()->addChild(sprite);
    stage.step();
    for (int i = 0; i < 64; ++i) ASSERT_EQ(Color4B(i / 16 * 9, i / 16 * 9, 99, 255), stage.pixel(i, 63 - i)) << i;
}

TEST_F(SpriteTest, KeepsItsTextureIfTheNewOneIsMissing)
{
    EXPECT_FALSE(Sprite::create("nothing.png"));
    EXPECT_FALSE(Sprite::create("nothing.png", Rect(0, 0, 1, 1)));
    EXPECT_FALSE(Sprite::createWithTexture(nullptr));
    EXPECT_FALSE(Sprite::createWithSpriteFrame(nullptr));
    EXPECT_FALSE(Sprite::createWithSpriteFrameName("nothing"));

    auto* sprite = Sprite::createWithTexture(fourColors);
    sprite->setTexture("nothing.png");
    sprite->setSpriteFrame("nothing");
    sprite->setDisplayFrameWithAnimationName("nothing", 0);
    AnimationCache::getInstance()->addAnimation(Animation::create(), "empty");
    sprite->setDisplayFrameWithAnimationName("empty", 0);
    EXPECT_EQ(fourColors, sprite->getTexture());
    EXPECT_EQ(Size(16, 16), sprite->getContentSize());
}

TEST_F(SpriteTest, ATextureDoesNotInheritTheMarginsOfAFrame)
{
    Image white;
    white.initWithRawData(std::vector<std::uint8_t>(16 * 16 * 4, 255), 16, 16, 8);
    TextureCache::getInstance()->addImage(&white, "/white");
    auto* sprite = Sprite::createWithSpriteFrame(
        SpriteFrame::createWithTexture(fourColors, {0, 0, 8, 8}, false, {8, 0}, {32, 16}));
    sprite->setPosition(32, 32);
    stage.scene()->addChild(sprite);
    EXPECT_NE("..../.ww./.ww./..../", look());
    sprite->setTexture("/white");
    EXPECT_EQ("..../.ww./.ww./..../", look());
}

TEST_F(SpriteTest, IsWhiteWithoutATexture)
{
    auto* sprite = Sprite::create();
    EXPECT_EQ(Size::ZERO, sprite->getContentSize());
    EXPECT_EQ(sprite->getTexture(), Sprite::create()->getTexture());
    sprite->setTextureRect({0, 0, 16, 16});
    sprite->setColor(Color3B::BLUE);
    sprite->setPosition(32, 32);
    stage.scene()->addChild(sprite);
    EXPECT_EQ("..../.bb./.bb./..../", look());
}

TEST_F(SpriteTest, UsesTheBlendFunctionOfItsTexture)
{
    auto* sprite = Sprite::createWithTexture(fourColors);   // a texture without premultiplied alpha
    EXPECT_EQ(BlendFunc::ALPHA_NON_PREMULTIPLIED, sprite->getBlendFunc());
    EXPECT_FALSE(sprite->isOpacityModifyRGB());

    sprite->setBlendFunc(BlendFunc::ADDITIVE);
    RefPtr other = test::picture("r", 1);
    sprite->setTexture(other);
    EXPECT_EQ(BlendFunc::ADDITIVE, sprite->getBlendFunc());

    sprite->setOpacityModifyRGB(true);
    sprite->setColor({255, 128, 1});
    sprite->setOpacity(128);
    EXPECT_EQ(Color4B(128, 64, 0, 128), sprite->getQuad().tl.colors);
}

TEST_F(SpriteTest, ReturnsItsSpriteFrame)
{
    stage.director()->setContentScaleFactor(2);
    auto* frame = SpriteFrame::createWithTexture(fourColors, {2, 4, 6, 8}, false, {1, 2}, {10, 12});
    auto* sprite = Sprite::createWithSpriteFrame(frame);
    EXPECT_EQ(Rect(1, 2, 3, 4), sprite->getTextureRect());
    EXPECT_EQ(Size(5, 6), sprite->getContentSize());
    EXPECT_TRUE(sprite->isFrameDisplayed(frame));
    EXPECT_TRUE(sprite->isFrameDisplayed(sprite->getSpriteFrame()));
    EXPECT_FALSE(sprite->isFrameDisplayed(SpriteFrame::createWithTexture(fourColors, Rect(1, 2, 3, 4))));
    stage.director()->setContentScaleFactor(1);
}

TEST_F(SpriteTest, DrawsItsChildrenWhenItIsDisabledOrOutsideTheWindow)
{
    auto *sprite = Sprite::createWithTexture(fourColors), *child = Sprite::createWithTexture(fourColors);
    sprite->setPosition(32, 32);
    child->setPosition(16, 8);   // covers only the right half of its parent
    sprite->addChild(child);
    stage.scene()->addChild(sprite);
    sprite->setDisableDraw(true);
    EXPECT_EQ("..../..rg/..bw/..../", look());
    sprite->setDisableDraw(false);
    sprite->setPosition(-100, 32);
    child->setPosition(140, 8);
    EXPECT_EQ("..../.rg./.bw./..../", look());
}

}
