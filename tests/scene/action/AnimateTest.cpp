#include "engine/scene/action/Animate.h"

#include "engine/scene/action/Sequence.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

struct AnimateTest : testing::Test {
    test::Stage stage{8, 8};
    RefPtr<Texture2D> texture = test::picture("wrgb", 4);
    Sprite* sprite = Sprite::createWithTexture(texture, {0, 0, 8, 8});

    AnimateTest()
    {
        stage.director()->setProjection(Director::Projection::_2D);
        sprite->setAnchorPoint(Vec2::ZERO);
        stage.scene()->addChild(sprite);
    }
    AnimationFrame* frame(int column, float units, const ValueMap& info = {})
    {
        return AnimationFrame::create(SpriteFrame::createWithTexture(texture, Rect(8 * column, 0, 8, 8)), units, info);
    }
    /// The colour that is visible in each frame, with 4 frames per second.
    std::string play(Action* action, int frames)
    {
        std::string seen;
        sprite->runAction(action);
        for (int i = 0; i < frames; ++i) {
            stage.step(0.25f);
            seen += test::letterOf(stage.pixel(4, 4));
        }
        return seen;
    }
};

TEST_F(AnimateTest, ShowsEachFrameForItsTime)
{
    const RefPtr animation = Animation::create({frame(1, 1), frame(2, 2), frame(3, 1)}, 0.25f, 2);
    EXPECT_EQ(play(Animate::create(animation), 10), "rggbrggbbb");
    EXPECT_EQ(play(Animate::create(animation)->reverse(), 9), "bggrbggrr");
    animation->setRestoreOriginalFrame(true);
    EXPECT_EQ(play(Animate::create(animation)->clone(), 10), "rggbrggbrr");
    EXPECT_EQ(play(Animate::create(Animation::create()), 2), "rr");
    EXPECT_FALSE(Animate::create(nullptr));
}

TEST_F(AnimateTest, ShowsTheFirstFrameIfItsTimeIsNoNumber)
{
    const RefPtr animate = Animate::create(Animation::create({frame(1, 1), frame(2, 1), frame(3, 1)}, 1));
    animate->startWithTarget(sprite);
    for (auto [time, colour] : {std::pair(0.9f, 'b'), {NAN, 'r'}}) {   // a script may pass 0 / 0
        animate->update(time);
        stage.step();
        EXPECT_EQ(colour, test::letterOf(stage.pixel(4, 4)));
    }
}

TEST_F(AnimateTest, RestoresTheOriginalFrameUnlessItIsStopped)
{
    const RefPtr strike = Animation::create({frame(1, 1), frame(2, 2)}, 0.25f);
    strike->setRestoreOriginalFrame(true);
    const RefPtr original = sprite->getSpriteFrame();
    play(Animate::create(strike), 2);
    EXPECT_FALSE(sprite->isFrameDisplayed(original));
    play(Animate::create(strike), 6);
    EXPECT_TRUE(sprite->isFrameDisplayed(original));

    EXPECT_EQ("rg", play(RepeatForever::create(Animate::create(strike)), 2));
    sprite->stopAllActions();   // for example, a die keeps the number that it shows
    stage.step();
    EXPECT_EQ('g', test::letterOf(stage.pixel(4, 4)));
}

TEST_F(AnimateTest, SendsEventsForFramesWithUserInfo)
{
    std::string heard;
    stage.director()->getEventDispatcher()->addCustomEventListener(Animate::EVENT_FRAME_DISPLAYED, [&](Event* event) {
        auto* shown = static_cast<Animate::DisplayedFrame*>(static_cast<EventCustom*>(event)->getUserData());
        EXPECT_EQ(shown->target, sprite);
        heard += shown->userInfo->at("step").asString();
        if (heard.size() == 3) sprite->stopAllActions();
    });
    auto* animation = Animation::create(
        {frame(1, 1, {{"step", Value("a")}}), frame(2, 1), frame(3, 1, {{"step", Value("b")}})}, 1, 3);
    sprite->runAction(Animate::create(animation));
    stage.step(1);
    EXPECT_EQ(heard, "a");
    stage.step(3);
    EXPECT_EQ(heard, "aba");
    stage.step(6);
    EXPECT_EQ(heard, "aba") << "it was stopped";
}

}
