#include "engine/2d/drawing/ClippingNode.h"

#include "engine/2d/drawing/DrawNode.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Target.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "tests/scene/Pictures.h"

#include <gtest/gtest.h>

using namespace cc;
using test::rectangle;

namespace {

class ClippingNodeTest : public testing::Test {
protected:
    ClippingNodeTest() { stage.director()->setProjection(Director::Projection::_2D); }

    /// Adds a clipping node that is red where it shows its children.
    ClippingNode* addClip(Node* stencil, Node* parent = nullptr)
    {
        auto* clip = ClippingNode::create(stencil);
        clip->addChild(rectangle(0, 0, 32, 32));
        (parent ? parent : stage.scene())->addChild(clip);
        return clip;
    }

    std::string look()
    {
        stage.step();
        return test::fieldsOf(stage);
    }

    test::Stage stage{32, 32};
};

TEST_F(ClippingNodeTest, ShowsItsChildrenInsideOrOutsideTheStencil)
{
    auto* stencil = rectangle(8, 8, 16, 16);
    auto* clip = addClip(stencil);
    EXPECT_EQ("..../.rr./.rr./..../", look());
    clip->setInverted(true);
    EXPECT_EQ("rrrr/r..r/r..r/rrrr/", look());
    stencil->setVisible(false);
    EXPECT_EQ("rrrr/rrrr/rrrr/rrrr/", look());
    clip->setInverted(false);
    EXPECT_EQ("..../..../..../..../", look());
    clip->setStencil(nullptr);
    EXPECT_EQ("..../..../..../..../", look());
    clip->setStencil(rectangle(0, 0, 32, 8));
    clip->setPosition(8, 8);   // the stencil moves with the node
    EXPECT_EQ("..../..../.rrr/..../", look());
    clip->setPosition(0, 0);
    auto* circle = DrawNode::create();
    circle->drawDot({16, 16}, 16, Color4F::WHITE);
    clip->setStencil(circle);
    EXPECT_EQ(".rr./rrrr/rrrr/.rr./", look());
    clip->setVisible(false);
    EXPECT_EQ("..../..../..../..../", look());
}

TEST_F(ClippingNodeTest, ClipsWithinItsParents)
{
    auto* outer = addClip(rectangle(0, 0, 16, 32));
    auto* inner = addClip(rectangle(8, 0, 16, 16), outer);
    inner->addChild(rectangle(0, 0, 32, 32, {0, 255, 0, 255}));
    EXPECT_EQ("rr../rr../rg../rg../", look());
    inner->setInverted(true);
    EXPECT_EQ("gg../gg../gr../gr../", look());
}

TEST_F(ClippingNodeTest, AppliesTheClippingOfItsStencil)
{
    auto* stencil = ClippingNode::create(rectangle(8, 0, 16, 32));
    stencil->addChild(rectangle(0, 0, 32, 16));
    auto* clip = addClip(stencil, addClip(rectangle(0, 0, 16, 32)));
    clip->addChild(rectangle(0, 0, 32, 32, {0, 255, 0, 255}));
    EXPECT_EQ("rr../rr../rg../rg../", look());
    clip->setInverted(true);
    EXPECT_EQ("gg../gg../gr../gr../", look());
}

TEST_F(ClippingNodeTest, SharesItsStencilWithOthersAndTheScene)
{
    auto* stencil = rectangle(0, 0, 8, 8, {0, 255, 0, 255});
    stage.scene()->addChild(stencil, 1);
    for (float offset : {8, 16}) addClip(stencil)->setPosition(offset, offset);
    for (int frame = 0; frame < 3; ++frame) EXPECT_EQ("..../..r./.r../g.../", look()) << frame;

    auto* inverted = addClip(rectangle(24, 24, 8, 8));   // has no holes where the others were clipped
    inverted->setInverted(true);
    inverted->addChild(rectangle(0, 0, 32, 32, {0, 255, 0, 255}));
    EXPECT_EQ("ggg./gggg/gggg/gggg/", look());
}

TEST_F(ClippingNodeTest, ClipsToPixelsAboveTheAlphaThreshold)
{
    // One pixel with a low alpha, and an opaque one.
    const std::vector<std::uint8_t> pixels{255, 255, 255, 51, 255, 255, 255, 255};
    auto texture = makeRef<Texture2D>();
    texture->initWithData(pixels, PixelFormat::RGBA8888, 2, 1);
    texture->setAliasTexParameters();
    const auto stencil = [&] {
        auto* group = Node::create();
        auto* sprite = Sprite::createWithTexture(texture);
        sprite->setAnchorPoint(Vec2::ZERO);
        sprite->setScale(16, 16);
        group->addChild(sprite);
        return group;
    };
    auto *any = addClip(stencil()), *full = addClip(stencil());
    full->setPosition(0, 16);
    any->setAlphaThreshold(0.1f);   // each node has a threshold of its own, although they share a shader program
    full->setAlphaThreshold(0.5f);
    EXPECT_EQ("..rr/..rr/rrrr/rrrr/", look());
    full->setAlphaThreshold(0.1f);
    EXPECT_EQ("rrrr/rrrr/rrrr/rrrr/", look());
    full->setAlphaThreshold(0.5f);
    any->setAlphaThreshold(1);
    EXPECT_EQ("..rr/..rr/rrrr/rrrr/", look());

    any->removeFromParent();
    auto* within = addClip(stencil(), full->getStencil());
    within->setLocalZOrder(-1);   // so that the inner stencil is drawn first
    within->setAlphaThreshold(0.1f);
    within->removeAllChildren();
    EXPECT_EQ("..rr/..rr/..../..../", look());
}

TEST_F(ClippingNodeTest, FindsAlphaInASecondTexture)
{
    std::vector<std::uint8_t> file{'t', 'e', 'x', 0, 8, 0, 4, 0, 8, 0, 4, 0, 1, 0, 0, 0};
    // Compressed blocks of 4 x 4 pixels.
    const std::uint8_t full[]{0xF8, 0, 0, 2, 0, 0, 0, 0}, faint[]{0x60, 0, 0, 2, 0, 0, 0, 0};
    for (const auto* block : {full, full, faint, full}) file.insert(file.end(), block, block + 8);
    auto texture = makeRef<Texture2D>();
    ASSERT_TRUE(texture->initWithTex0Data(file));
    auto* sprite = Sprite::createWithTexture(texture);
    sprite->setAnchorPoint(Vec2::ZERO);
    sprite->setScale(4, 8);
    addClip(sprite)->setAlphaThreshold(0.5f);
    EXPECT_EQ("..rr/..rr/..rr/..rr/", look());
}

TEST_F(ClippingNodeTest, DrawsMoreClipsThanTheStencilBufferDistinguishes)
{
    constexpr int many = 300;   // more than the stencil buffer can distinguish
    for (int i = 0; i < many; ++i) {
        auto* clip = ClippingNode::create(rectangle(0, 0, 8, 8));
        clip->setPosition(i % 4 * 8, i / 4 % 4 * 8);
        clip->setInverted(i == many / 2);
        clip->addChild(rectangle(-32, -32, 64, 64, i < many - 16 ? Color4B::RED : Color4B::GREEN));
        if (i == many - 1) addClip(rectangle(0, 0, 8, 8), clip);
        stage.scene()->addChild(clip);
    }
    EXPECT_EQ("gggg/gggr/gggg/gggg/", look());
}

TEST_F(ClippingNodeTest, IgnoresOlderMarksInTheStencilBuffer)
{
    struct Marks : Node {
        void draw(Renderer* renderer, const Mat4&, bool) override
        {
            renderer->addCommand(CustomCommand{.func = [] {
                GL::Target target = GL::getTarget();
                target.scissorTest = true;
                target.scissor = {0, 0, 16, 32};
                const GL::Target outer = GL::set(target);
                GL::clear({.flags = GL_STENCIL_BUFFER_BIT, .stencil = 0xFF});
                GL::set(outer);
            }});
        }
    };
    stage.scene()->addChild(autoreleased<Marks>());
    addClip(rectangle(8, 8, 16, 16))->setInverted(true);
    EXPECT_EQ("rrrr/r..r/r..r/rrrr/", look());
}

TEST_F(ClippingNodeTest, AcceptsAnyStencilWithAThreshold)
{
    auto* circle = DrawNode::create();
    circle->drawDot({16, 16}, 16, Color4F::WHITE);
    auto* clip = addClip(circle);
    clip->setAlphaThreshold(0.5f);
    EXPECT_EQ(".rr./rrrr/rrrr/.rr./", look());   // the threshold doesn't apply to shapes without a texture

    const std::vector<std::uint8_t> pixels{255, 255, 255, 51, 255, 255, 255, 255};
    auto texture = makeRef<Texture2D>();
    texture->initWithData(pixels, PixelFormat::RGBA8888, 2, 1);
    texture->setAliasTexParameters();
    auto* batch = SpriteBatchNode::createWithTexture(texture);
    batch->addChild(Sprite::createWithTexture(texture));
    batch->setScale(8, 16);
    batch->setPosition(16, 16);
    clip->setStencil(batch);
    EXPECT_EQ("..../..r./..r./..../", look());
}

TEST_F(ClippingNodeTest, SendsItsLifeCycleEventsToTheStencil)
{
    struct Probe : Node {
        std::string& heard;
        explicit Probe(std::string& heard) : heard(heard) {}
        void onEnter() override { Node::onEnter(), heard += "enter "; }
        void onEnterTransitionDidFinish() override { Node::onEnterTransitionDidFinish(), heard += "shown "; }
        void onExitTransitionDidStart() override { Node::onExitTransitionDidStart(), heard += "leaving "; }
        void onExit() override { Node::onExit(), heard += "exit "; }
        void cleanup() override { Node::cleanup(), heard += "cleanup "; }
    };
    std::string heard;
    const auto whatWasHeard = [&] { return std::exchange(heard, ""); };
    const RefPtr clip = addClip(autoreleased<Probe>(heard));
    EXPECT_EQ("enter shown ", whatWasHeard());
    clip->removeFromParentAndCleanup(false);
    EXPECT_EQ("leaving exit ", whatWasHeard());
    clip->setStencil(autoreleased<Probe>(heard));
    EXPECT_EQ("", whatWasHeard());
    stage.scene()->addChild(clip);
    clip->setStencil(autoreleased<Probe>(heard));
    EXPECT_EQ("enter shown leaving exit enter shown ", whatWasHeard());
    clip->onExitTransitionDidStart();   // as if a scene was fading out
    clip->setStencil(autoreleased<Probe>(heard));
    EXPECT_EQ("leaving exit enter shown ", whatWasHeard());
    clip->removeFromParent();
    stage.step();   // destroys the stencils in the pool, which refer to `heard`
}

// A stencil is part of the scene, although it has no parent: it may be the hole in a dark screen.
TEST_F(ClippingNodeTest, ItsStencilGetsTouches)
{
    int touches = 0;
    auto* hole = Node::create();
    auto* listener = EventListenerTouchOneByOne::create();
    listener->onTouchBegan = [&](auto...) { return ++touches, false; };
    stage.director()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, hole);
    addClip(hole);
    stage.tap(5, 5);
    EXPECT_EQ(1, touches);
}

TEST_F(ClippingNodeTest, IgnoresAStencilThatContainsIt)
{
    auto* clip = addClip(nullptr);
    clip->setInverted(true);
    clip->setStencil(clip);
    clip->setStencil(stage.scene());
    EXPECT_FALSE(clip->getStencil());
    auto* stencil = rectangle(0, 0, 16, 16);
    clip->setStencil(stencil);
    stencil->addChild(clip);   // setStencil refuses a parent of the clipping node, so add the node afterwards
    stage.scene()->addChild(stencil);
    EXPECT_EQ("rrrr/rrrr/rrrr/rrrr/", look());
    clip->setStencil(nullptr);
}

TEST_F(ClippingNodeTest, ExitsWhenTwoClipsContainEachOther)
{
    auto *one = ClippingNode::create(Node::create()), *other = ClippingNode::create(Node::create());
    one->getStencil()->addChild(other);
    other->getStencil()->addChild(one);
    auto* clip = addClip(one->getStencil());
    EXPECT_TRUE(one->isRunning() && other->isRunning());
    clip->removeFromParent();
    EXPECT_FALSE(one->isRunning() || other->isRunning());
    one->setStencil(nullptr);
}

}
