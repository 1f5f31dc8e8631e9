#include "engine/scene/sprite/SpriteBatchNode.h"

#include "engine/image/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class SpriteBatchNodeTest : public testing::Test {
protected:
    SpriteBatchNodeTest()
    {
        stage.director()->setProjection(Director::Projection::_2D);
        stage.scene()->addChild(batch);
    }

    Sprite* sprite(char name, int localZOrder = 0)
    {
        auto* sprite = Sprite::createWithTexture(white);
        sprite->setTag(name);
        sprite->_setLocalZOrder(localZOrder);
        return sprite;
    }

    /// Draws a frame, and returns the sprites' names in the order of their quads. Checks that each sprite knows its
    /// index.
    std::string order()
    {
        stage.step();
        std::string names;
        for (Sprite* sprite : batch->getDescendants()) {
            EXPECT_EQ(std::ptrdiff_t(names.size()), sprite->getAtlasIndex());
            names += char(sprite->getTag());
        }
        EXPECT_EQ(std::ptrdiff_t(names.size()), batch->getTextureAtlas()->getTotalQuads());
        return names;
    }

    test::Stage stage{64, 64};
    RefPtr<Texture2D> white = test::picture("w", 1);
    RefPtr<SpriteBatchNode> batch = SpriteBatchNode::createWithTexture(white);
};

TEST_F(SpriteBatchNodeTest, RemovesManySpritesAtOnce)
{
    for (const char name : std::string("abcdefgh")) batch->addChild(sprite(name));
    for (const char name : std::string("aceh")) batch->removeChildByTag(name);
    EXPECT_EQ(3, static_cast<Sprite*>(batch->getChildByTag('g'))->getAtlasIndex());
    batch->addChild(sprite('i'));
    batch->removeChildByTag('f');
    EXPECT_EQ("bdgi", order());
}

TEST_F(SpriteBatchNodeTest, KeepsItsQuadsInDrawingOrder)
{
    auto* p = sprite('p');
    for (auto [name, z] : {std::pair('3', 2), {'1', -1}, {'2', 0}}) p->addChild(sprite(name, z));
    batch->addChild(sprite('a', 1));
    batch->addChild(p);
    batch->addChild(sprite('b'));
    EXPECT_EQ("1p23ba", order());

    p->addChild(sprite('0', -1));
    EXPECT_EQ("10p23ba", order());
    p->getChildByTag('3')->setLocalZOrder(-5);
    EXPECT_EQ("310p2ba", order());
    batch->getChildByTag('b')->setLocalZOrder(-1);
    EXPECT_EQ("b310p2a", order());
    p->removeChildByTag('1');
    EXPECT_EQ("b30p2a", order());

    RefPtr keep = p;
    p->removeFromParent();
    EXPECT_EQ("ba", order());
    EXPECT_EQ(nullptr, p->getBatchNode());
    EXPECT_EQ(-1, static_cast<Sprite*>(p->getChildByTag('2'))->getAtlasIndex());
    batch->addChild(p);
    batch->removeAllChildren();
    EXPECT_EQ("", order());
}

TEST_F(SpriteBatchNodeTest, DrawsManySpritesInOneCall)
{
    const auto calls = [this] {
        stage.step();
        return stage.director()->getRenderer()->getDrawnBatches();
    };
    const auto before = calls();
    for (int i = 0; i < 100; ++i) {
        batch->addChild(sprite('s'));
        batch->getChildren().back()->setPosition(i % 8 * 8 + 4, i / 8 * 8 + 4);
    }
    EXPECT_EQ(before + 1, calls());
    EXPECT_EQ(Color4B::WHITE, stage.pixel(60, 60));
}

TEST_F(SpriteBatchNodeTest, MovesChildrenWithTheirParent)
{
    auto *parent = sprite('p'), *child = sprite('c');
    parent->addChild(child);
    batch->addChild(parent);
    child->setPosition(20, 4);
    const auto isAt = [&](int x, int y) {
        stage.step();
        return stage.pixel(x, y) == Color4B::WHITE;
    };
    EXPECT_TRUE(isAt(16, 0));
    parent->setPosition(30, 30);
    EXPECT_TRUE(isAt(46, 30));
    parent->setVisible(false);
    EXPECT_FALSE(isAt(46, 30));
    parent->setVisible(true);
    EXPECT_TRUE(isAt(46, 30));
}

TEST_F(SpriteBatchNodeTest, ShowsASpriteThatIsAddedAfterTheVisitInTheNextFrame)
{
    batch->addChild(sprite('a'));
    batch->getChildByTag('a')->setPosition(50, 50);
    auto* dispatcher = stage.director()->getEventDispatcher();
    dispatcher->addCustomEventListener(Director::EVENT_AFTER_VISIT, [&](EventCustom*) {
        if (batch->getChildrenCount() > 1) return;
        batch->addChild(sprite('b'));
        batch->getChildByTag('b')->setPosition(30, 30);
    });
    stage.step();
    EXPECT_EQ(Color4B::BLACK, stage.pixel(4, 4));
    stage.step();
    EXPECT_EQ(Color4B::WHITE, stage.pixel(30, 30));
}

TEST_F(SpriteBatchNodeTest, AcceptsOnlyItsOwnSprites)
{
    auto *stranger = sprite('x'), *parent = sprite('p');
    batch->addChild(Node::create());
    batch->addChild(nullptr);
    batch->addChild(parent);
    parent->addChild(Node::create());
    batch->appendChild(stranger);
    batch->appendChild(parent);
    batch->removeChild(stranger);
    batch->removeSpriteFromAtlas(stranger);
    batch->removeChildAtIndex(5, true);
    EXPECT_EQ("p", order());

    batch->addChild(sprite('a', -1));
    parent->setAtlasIndex(1000);
    EXPECT_EQ("ap", order());
    // Called directly, while the sprite stays a child of the first batch.
    parent->setBatchNode(SpriteBatchNode::createWithTexture(white));
    EXPECT_EQ("a", order());
}

TEST_F(SpriteBatchNodeTest, CanGetItsTextureLater)
{
    for (bool fromFile : {true, false}) {
        auto* empty = fromFile ? SpriteBatchNode::create("nothing.png") : SpriteBatchNode::createWithTexture(nullptr);
        ASSERT_TRUE(empty);
        auto* blank = Sprite::create();
        blank->setTextureRect({0, 0, 8, 8});
        blank->setPosition(32, 32);
        empty->addChild(blank);
        stage.scene()->addChild(empty);
        stage.step();
        EXPECT_EQ(Color4B::BLACK, stage.pixel(32, 32));
        empty->setTexture(white);
        stage.step();
        EXPECT_EQ(Color4B::WHITE, stage.pixel(32, 32));
        empty->removeFromParent();
    }
}

TEST_F(SpriteBatchNodeTest, BlendsABlankSpriteLikeItsTexture)
{
    auto premultiplied = makeRef<Texture2D>();
    Image red;
    red.initWithRawData(std::vector<std::uint8_t>{255, 0, 0, 255}, 1, 1, 8, true);
    premultiplied->initWithImage(&red);
    ASSERT_TRUE(premultiplied->hasPremultipliedAlpha());
    batch->setTexture(premultiplied);

    RefPtr blank = Sprite::create();
    batch->addChild(blank);
    blank->setSpriteFrame(SpriteFrame::createWithTexture(premultiplied, Rect(0, 0, 1, 1)));
    blank->setScale(8);
    blank->setPosition(32, 32);
    blank->setOpacity(64);
    for (int i = 0; i < 2; ++i) {   // first in the batch, then outside of it
        stage.step();
        EXPECT_NEAR(64, stage.pixel(32, 32).r, 1);
        EXPECT_EQ(0, stage.pixel(32, 32).g);
        blank->removeFromParentAndCleanup(false);
        stage.scene()->addChild(blank);
    }
}

TEST_F(SpriteBatchNodeTest, ItsSpritesCanBeUsedAfterItsDestruction)
{
    RefPtr survivor = sprite('s'), brush = sprite('b');
    batch->addChild(survivor);
    batch->insertQuadFromSprite(brush, 0);
    batch->removeFromParent();
    batch = nullptr;
    stage.step();
    survivor->setTexture(test::picture("r", 1));
    survivor->setPosition(32, 32);
    stage.scene()->addChild(survivor);
    EXPECT_EQ(nullptr, brush->getBatchNode());
    stage.step();
    EXPECT_EQ(Color4B::RED, stage.pixel(32, 32));
}

TEST_F(SpriteBatchNodeTest, AddsSpritesToExistingQuads)
{
    RefPtr brush = sprite('b');
    for (int i = 0; i < 3; ++i) {
        brush->setPosition(10 + 20 * i, 10);
        batch->insertQuadFromSprite(brush, i);
    }
    auto* middle = sprite('m');
    middle->setPosition(30, 50);
    batch->addSpriteWithoutQuad(middle, 1, 1);
    stage.step();
    EXPECT_EQ(3, batch->getTextureAtlas()->getTotalQuads());
    for (auto [x, y, color] : {std::tuple(10, 10, Color4B::WHITE), {30, 10, Color4B::BLACK}, {30, 50, Color4B::WHITE},
             {50, 10, Color4B::WHITE}})
        EXPECT_EQ(color, stage.pixel(x, y)) << x << ", " << y;
}

}
