#include "engine/2d/drawing/MotionStreak.h"

#include "engine/scene/node/Component.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace cc;

namespace {

TEST(MotionStreakTest, FollowsAndFades)
{
    test::Stage stage(64, 64);
    stage.director()->setProjection(Director::Projection::_2D);
    for (bool fastMode : {true, false}) {
        SCOPED_TRACE(fastMode);
        auto* streak = MotionStreak::create(1, -1, 10, Color3B::WHITE, test::picture("w", 1));
        streak->setFastMode(fastMode);
        stage.scene()->addChild(streak);
        stage.step();
        for (int x = 10; x <= 50; x += 10) {
            streak->setPosition(x, 32);
            stage.step(0.1f);
        }
        EXPECT_EQ(Vec2(50, 32), streak->getPosition());
        EXPECT_EQ(Vec2(0, 0), streak->convertToWorldSpace({0, 0}));
        EXPECT_EQ(0, stage.pixel(30, 40).r);
        EXPECT_NEAR(255 * 0.6f, stage.pixel(11, 29).r, 9);
        EXPECT_NEAR(255, stage.pixel(49, 35).r, 9);

        streak->tintWithColor(Color3B::RED);
        stage.step(0.3f);
        EXPECT_NEAR(255 * 0.7f, stage.pixel(49, 32).r, 9);
        EXPECT_EQ(0, stage.pixel(49, 32).g);
        stage.step(0.8f);
        EXPECT_EQ(0, stage.pixel(49, 32).r);
        streak->removeFromParent();
    }
}

TEST(MotionStreakTest, BlendsAndFadesAsSpritesDo)
{
    test::Stage stage(64, 64);
    stage.director()->setProjection(Director::Projection::_2D);
    const auto soft = makeRef<Texture2D>();
    soft->initWithPremultipliedData(std::array<std::uint8_t, 4>{100, 100, 100, 100}, 1, 1);
    auto* panel = Node::create();
    panel->setCascadeOpacityEnabled(true);
    auto* streak = MotionStreak::create(100, -1, 10, Color3B::WHITE, soft);
    panel->addChild(streak);
    stage.scene()->addChild(panel);
    const auto look = [&] {
        streak->reset();
        for (int x = 10; x <= 50; x += 10) {
            streak->setPosition(x, 32);
            stage.step();
        }
        return int(stage.pixel(30, 32).r);
    };
    EXPECT_NEAR(100, look(), 2);
    panel->setOpacity(128);
    EXPECT_NEAR(50, look(), 2);
    panel->setOpacity(255);
    streak->setBlendFunc(BlendFunc::ADDITIVE);   // with a blend function of the game, colours aren't premultiplied
    EXPECT_NEAR(100 * 100 / 255, look(), 2);
}

TEST(MotionStreakTest, AcceptsAnyFadeTime)
{
    test::Stage stage(64, 64);
    for (float fade : {0.0f, -1.0f, 1e30f, NAN, INFINITY}) {
        auto* streak = MotionStreak::create(fade, -1, 10, Color3B::WHITE, test::picture("w", 1));
        stage.scene()->addChild(streak);
        for (int x = 0; x < 50; x += 10) {
            streak->setPosition(x, 32);
            stage.step();
        }
    }
}

TEST(MotionStreakTest, StartsANewRibbonWhenItIsAddedAgain)
{
    test::Stage stage(64, 64);
    stage.director()->setProjection(Director::Projection::_2D);
    struct Clock : Component {
        void update(float) override { ++ticks; }
        int ticks = 0;
    };
    const RefPtr streak = MotionStreak::create(1, -1, 10, Color3B::WHITE, "nothing.png");
    auto* clock = autoreleased<Clock>();
    streak->addComponent(clock);
    for (const auto& texture : {RefPtr<Texture2D>(), test::picture("w", 1)}) {
        stage.scene()->addChild(streak);
        streak->setTexture(texture);
        for (int x = 10; x <= 50; x += 10) {
            streak->setPosition(x, 32);
            stage.step();
            EXPECT_EQ(0, stage.pixel(x + 9, 32).r);   // no ribbon leads here from the former position
        }
        EXPECT_EQ(texture ? Color3B::WHITE.r : 0, stage.pixel(49, 32).r);
        EXPECT_EQ(5, std::exchange(clock->ticks, 0));
        streak->removeFromParent();
    }
}

}
