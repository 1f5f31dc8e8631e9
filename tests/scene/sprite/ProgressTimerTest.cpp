#include "engine/scene/sprite/ProgressTimer.h"

#include "tests/scene/Pictures.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class ProgressTimerTest : public testing::Test {
protected:
    ProgressTimerTest() { stage.director()->setProjection(Director::Projection::_2D); }

    std::string look()
    {
        stage.step();
        return test::fieldsOf(stage);
    }

    test::Stage stage{32, 32};
    RefPtr<Texture2D> texture = test::picture("wwww"
                                              "wwww"
                                              "wwww"
                                              "rrrr",
        4);
};

TEST_F(ProgressTimerTest, ShowsAPercentageOfItsSprite)
{
    using Timer = ProgressTimer;
    const auto bar = [](Vec2 midpoint, Vec2 rate) {
        return [=](Timer& timer) {
            timer.setType(Timer::Type::BAR);
            timer.setMidpoint(midpoint);
            timer.setBarChangeRate(rate);
        };
    };
    const auto reversed = [](auto prepare) {
        return [=](Timer& timer) {
            prepare(timer);
            timer.setReverseDirection(true);
        };
    };
    const auto radial = [](Timer&) {};
    const auto corner = [](Timer& timer) { timer.setMidpoint({-1, 0}); };
    const auto rotated = [](Timer& timer) { timer.getSprite()->setTextureRect({0, 0, 32, 32}, true, {32, 32}); };
    struct {
        const char* what;
        std::function<void(Timer&)> prepare;
        float percentage;
        std::string look;
    } const cases[]{
        {"a quarter", radial, 25, "..ww/..ww/..../..../"},
        {"three quarters", radial, 75, "..ww/..ww/wwww/rrrr/"},
        {"all", radial, 120, "wwww/wwww/wwww/rrrr/"},
        {"nothing", radial, -5, "..../..../..../..../"},
        {"a quarter, reversed", reversed(radial), 25, "ww../ww../..../..../"},
        {"three quarters, reversed", reversed(radial), 75, "ww../ww../wwww/rrrr/"},
        {"around a corner", corner, 25, "wwww/wwww/wwww/rrrr/"},
        {"rotated within the texture", rotated, 75, "..wr/..wr/wwwr/wwwr/"},
        {"from the left", bar({0, 0}, {1, 0}), 50, "ww../ww../ww../rr../"},
        {"from the bottom", bar({0, 0}, {0, 1}), 75, "..../wwww/wwww/rrrr/"},
        {"from the middle", bar({0.5f, 0.5f}, {1, 1}), 50, "..../.ww./.ww./..../"},
        {"from the left, the rest", reversed(bar({0, 0}, {1, 0})), 50, "..ww/..ww/..ww/..rr/"},
        {"from the bottom, the rest", reversed(bar({0, 0}, {0, 1})), 75, "wwww/..../..../..../"},
        {"from the middle, the rest", reversed(bar({0.5f, 0.5f}, {1, 1})), 50, "wwww/w..w/w..w/rrrr/"},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.what);
        auto* timer = Timer::create(Sprite::createWithTexture(texture));
        timer->setPosition(16, 16);
        stage.scene()->addChild(timer);
        test.prepare(*timer);
        timer->setPercentage(test.percentage);
        EXPECT_EQ(test.look, look());
        timer->removeFromParent();
    }
    EXPECT_FALSE(Timer::create(nullptr));
}

TEST_F(ProgressTimerTest, ShowsEachChangeAtOnce)
{
    auto* timer = ProgressTimer::create(Sprite::createWithTexture(texture));
    timer->setPosition(16, 16);
    stage.scene()->addChild(timer);
    timer->setPercentage(25);
    timer->setReverseDirection(true);
    EXPECT_EQ("ww../ww../..../..../", look());
    timer->setMidpoint({1, 0});
    EXPECT_EQ("wwww/wwww/wwww/rrrr/", look());
    timer->setType(ProgressTimer::Type::BAR);
    timer->setBarChangeRate({1, 0});
    EXPECT_EQ("www./www./www./rrr./", look());

    timer->setReverseDirection(false);
    timer->setBarChangeRate({0, 0});
    timer->setColor(Color3B::RED);
    EXPECT_EQ("rrrr/rrrr/rrrr/rrrr/", look());
    timer->setSprite(Sprite::createWithTexture(texture, {0, 0, 16, 16}));
    EXPECT_EQ(Size(16, 16), timer->getContentSize());
    EXPECT_EQ("..../.ww./.ww./..../", look());
    timer->getSprite()->setTextureRect({0, 24, 16, 8});   // as by an animation
    EXPECT_EQ("..../..../.rr./..../", look());
}

TEST_F(ProgressTimerTest, FadesWithItsParent)
{
    auto* parent = Node::create();
    parent->setCascadeOpacityEnabled(true);
    parent->setOpacity(0);
    stage.scene()->addChild(parent);
    auto* timer = ProgressTimer::create(Sprite::createWithTexture(texture));
    timer->setPosition(16, 16);
    timer->setPercentage(100);
    parent->addChild(timer);
    timer->setOpacity(255);
    EXPECT_EQ("..../..../..../..../", look());
    parent->setOpacity(255);
    EXPECT_EQ("wwww/wwww/wwww/rrrr/", look());
    EXPECT_EQ(255, timer->getOpacity());

    RefPtr sprite = timer->getSprite();   // the timer may be a child of its own sprite
    sprite->setCascadeOpacityEnabled(true);
    sprite->addChild(timer);
    sprite->setOpacity(0);
    sprite->setPosition(16, 16);
    stage.scene()->addChild(sprite);
    EXPECT_EQ("..../..../..../..../", look());
}

}
