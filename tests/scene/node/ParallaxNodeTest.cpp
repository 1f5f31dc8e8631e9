#include "engine/scene/node/ParallaxNode.h"

#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

TEST(ParallaxNodeTest, MovesEachChildAtItsRatio)
{
    test::Stage stage;
    auto *world = Node::create(), *half = Node::create(), *fixed = Node::create(), *with = Node::create();
    auto* parallax = ParallaxNode::create();
    world->addChild(parallax);
    stage.scene()->addChild(world);
    parallax->addChild(half, 0, {0.5f, 0.5f}, {0, 0});
    parallax->addChild(fixed, 0, {0, 0}, {10, 10});
    parallax->addChild(with, 0, {1, 1}, {20, 20});
    parallax->addChild(Node::create());
    EXPECT_EQ(3, parallax->getChildrenCount());

    world->setPosition(60, 0);
    parallax->setPosition(40, 20);
    stage.step();
    EXPECT_EQ(Vec2(50, 10), half->convertToWorldSpace({0, 0}));
    EXPECT_EQ(Vec2(10, 10), fixed->convertToWorldSpace({0, 0}));
    EXPECT_EQ(Vec2(120, 40), with->convertToWorldSpace({0, 0}));
    fixed->setPosition(7, 8);   // children may move while the parallax node rests
    stage.step();
    EXPECT_EQ(Vec2(7, 8), fixed->getPosition());

    auto* late = Node::create();   // added while the parent has another position
    parallax->setPosition(500, 20);
    parallax->addChild(late, 0, {0, 0}, {10, 10});
    parallax->setPosition(40, 20);
    stage.step();
    EXPECT_EQ(Vec2(10, 10), late->convertToWorldSpace({0, 0}));
    auto* bird = Node::create();   // added while the parent rests, and then moved
    parallax->addChild(bird, 0, {1, 1}, {0, 0});
    bird->setPosition(7, 8);
    stage.step();
    EXPECT_EQ(Vec2(7, 8), bird->getPosition());

    RefPtr keep = half;
    parallax->removeChild(half);
    parallax->setPosition(0, 0);
    stage.step();
    EXPECT_EQ(Vec2(-50, -10), half->getPosition());
    EXPECT_EQ(Vec2(10, 10), fixed->convertToWorldSpace({0, 0}));
}

}
