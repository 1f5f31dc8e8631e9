#include "engine/scene/action/ActionEase.h"

#include "engine/scene/action/MotionAction.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;
using namespace cc::tweenfunc;

namespace {

/// The values of each curve, in the order of their numbers, at 25, 50 and 75 % of the time.
TEST(TweenTest, FollowsAllEasingCurves)
{
    const struct {
        const char* name;
        float in[3];
    } curves[] = {
        {"sine", {0.0761f, 0.2929f, 0.6173f}},
        {"quadratic", {0.0625f, 0.25f, 0.5625f}},
        {"cubic", {0.0156f, 0.125f, 0.4219f}},
        {"quartic", {0.0039f, 0.0625f, 0.3164f}},
        {"quintic", {0.001f, 0.0313f, 0.2373f}},
        {"exponential", {0.0055f, 0.0313f, 0.1768f}},
        {"circle", {0.0318f, 0.134f, 0.3386f}},
        {"elastic", {-0.0055f, -0.0156f, 0.0884f}},
        {"back", {-0.0641f, -0.0877f, 0.1826f}},
        {"bounce", {0.0273f, 0.2344f, 0.5273f}},
    };
    int type = 0;
    for (auto& [name, in] : curves) {
        SCOPED_TRACE(name);
        for (int i = 0; i < 3; ++i) {
            const float time = 0.25f * (i + 1);
            EXPECT_NEAR(tweenTo(time, TweenType(type + 1)), in[i], 1e-4f);
            EXPECT_NEAR(tweenTo(1 - time, TweenType(type + 2)), 1 - in[i], 1e-4f);
            EXPECT_NEAR(tweenTo(time / 2, TweenType(type + 3)), in[i] / 2, 1e-4f);
            EXPECT_NEAR(tweenTo(1 - time / 2, TweenType(type + 3)), 1 - in[i] / 2, 1e-4f);
        }
        for (int mode = 0; mode < 3; ++mode) {
            ++type;
            EXPECT_EQ(tweenTo(0, TweenType(type)), 0);
            EXPECT_EQ(tweenTo(1, TweenType(type)), 1);
        }
    }
    for (int linear : {0, 31, 10000, -2, -1}) EXPECT_EQ(tweenTo(0.3f, TweenType(linear)), 0.3f);
    EXPECT_EQ(tweenTo(0.5f, CUSTOM_EASING, std::array{0.0f, 1.0f, 1.0f, 1.0f}), 0.875f);
}

struct ActionEaseTest : testing::Test {
    test::Stage stage{100, 100};
    RefPtr<Node> node = Node::create();

    /// The eased progress at this time.
    float at(ActionInterval* ease, float time)
    {
        node->setPosition(0, 0);
        ease->startWithTarget(node);
        ease->update(time);
        return node->getPositionX();
    }
};

TEST_F(ActionEaseTest, EasesTheProgress)
{
    auto move = [] { return MoveBy::create(1, {1, 0}); };
    auto* curve = EaseBezierAction::create(move());
    auto* style = EaseUnitBezierAction::create(move());
    auto* keys = EaseSuperUnitBezierAction::create(move());
    const std::tuple<const char*, ActionEase*, float, float> untouched[] = {
        {"a Bezier curve", curve, 0.3f, 0.3f}, {"a unit curve", style, 0.3f, 0.3f}, {"keys", keys, 0.3f, 0.3f}};
    for (auto& [what, ease, time, expected] : untouched) EXPECT_NEAR(at(ease, time), expected, 1e-5f) << what;
    curve->setBezierParamer(0, 1, 1, 1);
    style->setBezierParamer(0.25f, 0.1f, 0.25f, 1);
    keys->addKey(0.8f, 1, 0.5f, 0);
    keys->addKey(0.4f, 0.5f, 0, 0.5f);

    const struct {
        const char* what;
        ActionInterval* ease;
        float time, expected;
    } cases[] = {
        {"EaseIn", EaseIn::create(move(), 2), 0.5f, 0.25f},
        {"EaseOut", EaseOut::create(move(), 2), 0.25f, 0.5f},
        {"EaseInOut", EaseInOut::create(move(), 2), 0.25f, 0.125f},
        {"EaseCircleActionIn", EaseCircleActionIn::create(move()), 0.6f, 0.2f},
        {"EaseElasticOut", EaseElasticOut::create(move(), 0.6f), 0.3f, 1.125f},
        {"a Bezier curve", curve, 0.5f, 0.875f},
        {"a unit curve", style, 0.5f, 0.8024f},
        {"before the first key", keys, 0.2f, 0.5f},
        {"between the keys", keys, 0.6f, 0.5625f},
        {"after the last key", keys, 0.9f, 1},
    };
    for (auto& [what, ease, time, expected] : cases) {
        SCOPED_TRACE(what);
        EXPECT_NEAR(at(ease, time), expected, 1e-4f);
        EXPECT_NEAR(at(ease->clone(), time), expected, 1e-4f);
    }
    for (ActionEase* ease : {static_cast<ActionEase*>(curve), static_cast<ActionEase*>(style),
             static_cast<ActionEase*>(keys), static_cast<ActionEase*>(EaseBackIn::create(move()))})
        for (float time : {0.1f, 0.5f, 0.7f}) EXPECT_NEAR(at(ease->reverse(), time), at(ease, 1 - time) - 1, 1e-4f);
}

TEST_F(ActionEaseTest, TheReverseKeepsTheParameter)
{
    auto* elastic = EaseElasticIn::create(MoveBy::create(1, {1, 0}), 0.6f);
    auto* back = dynamic_cast<EaseElasticOut*>(elastic->reverse());
    ASSERT_TRUE(back);
    EXPECT_EQ(back->getPeriod(), 0.6f);
    EXPECT_EQ(EaseElasticIn::create(MoveBy::create(1, {}))->getPeriod(), 0.3f);
}

}
