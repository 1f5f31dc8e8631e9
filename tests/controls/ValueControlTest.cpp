#include "engine/controls/ControlPotentiometer.h"
#include "engine/controls/ControlSlider.h"
#include "engine/controls/ControlStepper.h"
#include "engine/controls/ControlSwitch.h"
#include "tests/controls/ControlStage.h"

using namespace cc;
using namespace cc::extension;

namespace {

/// Controls in the middle of the window. Their images have 40 by 20 points.
class ValueControlTest : public ControlStage {
protected:
    template<class T> T* follow(T* control)
    {
        control->addTargetWithActionForControlEvents(
            nullptr, [this](Ref*, int) { ++changes; }, Control::VALUE_CHANGED);
        return put(control);
    }
    int takeChanges() { return std::exchange(changes, 0); }

    int changes = 0;
};

}

TEST_F(ValueControlTest, ASliderFollowsTheTouch)
{
    addFrame("track", "rrrr", 4, 20);
    auto* slider = follow(ControlSlider::create(sprite("track"), sprite("w"), sprite("b")));
    drag({60, 100}, {80, 100}, 1);
    EXPECT_FLOAT_EQ(0.25f, slider->getValue());
    slider->setMaximumValue(200);
    slider->setMinimumValue(100);
    EXPECT_EQ(100, slider->getValue());
    stage.tap(100, 100);
    EXPECT_EQ(150, slider->getValue());
    stage.tap(155, 100);   // half of the thumb juts out there
    EXPECT_EQ(200, slider->getValue());

    slider->setMaximumAllowedValue(120);
    stage.tap(100, 100);
    EXPECT_EQ(120, slider->getValue());
    slider->setMinimumValue(300);   // raises the maximum
    EXPECT_EQ(301, slider->getMaximumValue());
    stage.tap(140, 100);
    EXPECT_EQ(301, slider->getValue());

    slider->setMinimumAllowedValue(199.5f);
    slider->setMaximumValue(200);   // lowers the minimum
    EXPECT_EQ(199, slider->getMinimumAllowedValue());
    slider->setMaximumValue(301);

    takeChanges();
    slider->setValue(1000);
    EXPECT_EQ(301, slider->getValue());
    EXPECT_EQ(1, takeChanges());
}

TEST_F(ValueControlTest, ASwitchChangesWithATapOrADrag)
{
    addFrame("thumb", "b", 1, 20);
    auto* control = follow(ControlSwitch::create(sprite("w"), sprite("r"), sprite("g"), sprite("thumb")));
    const auto shown = [&] {
        stage.steps(20);
        return look({{85, 100}, {115, 100}});
    };
    EXPECT_EQ("rb", shown());
    stage.tap(100, 100);
    EXPECT_FALSE(control->isOn());
    EXPECT_EQ("bg", shown());
    drag({85, 100}, {110, 100});
    EXPECT_TRUE(control->isOn());
    drag({110, 100}, {101, 100});
    EXPECT_TRUE(control->isOn());
    drag({110, 100}, {113, 104});
    EXPECT_FALSE(control->isOn()) << "a finger that trembles taps";
    stage.tap(100, 100);
    EXPECT_EQ(5, takeChanges());

    // The handler switches it on again.
    control->addTargetWithActionForControlEvents(
        nullptr, [&](Ref*, int) { control->setOn(true); }, Control::VALUE_CHANGED);
    stage.tap(100, 100);
    EXPECT_TRUE(control->isOn());
    EXPECT_EQ("rb", shown());
}

TEST_F(ValueControlTest, AStepperRepeatsWhileItIsHeldDown)
{
    auto* stepper = follow(ControlStepper::create(sprite("r"), sprite("g")));
    const Vec2 minus(80, 100), plus(120, 100), beside(180, 100);
    stage.tap(plus.x, plus.y);
    EXPECT_EQ(1, stepper->getValue());
    stage.touchBegan(plus.x, plus.y);
    stage.steps(51, 0.05f);   // repeats at 0.45, 0.9, 1.35, 1.8, 2.25 and 2.4 seconds
    EXPECT_EQ(7, stepper->getValue());
    stage.touchMoved(beside.x, beside.y);
    stage.steps(20, 0.05f);
    EXPECT_EQ(7, stepper->getValue());
    stage.touchMoved(minus.x, minus.y);
    stage.steps(10, 0.05f);
    EXPECT_EQ(6, stepper->getValue());
    stage.touchEnded(minus.x, minus.y);
    EXPECT_EQ(5, stepper->getValue());

    stepper->setStepValue(0.1);
    stepper->setMaximumValue(5.05);
    stage.tap(plus.x, plus.y);
    EXPECT_EQ(5.05, stepper->getValue());
    stepper->setWraps(true);
    takeChanges();
    stage.tap(plus.x, plus.y);
    EXPECT_EQ(0, stepper->getValue());
    stage.tap(minus.x, minus.y);
    EXPECT_EQ(5.05, stepper->getValue());
    EXPECT_EQ(2, takeChanges());
}

TEST_F(ValueControlTest, AStepperMayHaveOnlyOneValueOrNoLimit)
{
    auto* stepper = follow(ControlStepper::create(sprite("r"), sprite("g")));
    stepper->setMinimumValue(1);
    stepper->setMaximumValue(1);   // a shop that has only one left
    for (float x : {80, 120}) {
        stage.tap(x, 100);
        EXPECT_EQ(1, stepper->getValue());
    }
    stepper->setMaximumValue(INFINITY);
    stepper->setValue(1e9);
    EXPECT_EQ(1e9, stepper->getValue());
}

TEST_F(ValueControlTest, AKnobTurnsWithTheTouch)
{
    addFrame("track", "wwwwwwwwwwwwwwww", 4, 20);
    auto* knob = cc::create<ControlPotentiometer>([](ControlPotentiometer& knob) {
        return knob.initWithTrackSprite_ProgressTimer_ThumbSprite(
            sprite("track"), ProgressTimer::create(sprite("g")), sprite("b"));
    });
    follow(knob);
    drag({100, 120}, {120, 100}, 1);
    EXPECT_FLOAT_EQ(0.25f, knob->getValue());
    drag({110, 80}, {90, 80}, 1);   // past the direction in which angles jump by 360 degrees
    EXPECT_NEAR(0.25f + 53.13f / 360, knob->getValue(), 0.001f);
    EXPECT_NEAR(knob->getValue() * 360, knob->getThumbSprite()->getRotation(), 0.001f);
    stage.tap(135, 135);   // in a corner, outside of the round knob
    EXPECT_EQ(2, takeChanges());
    const float before = knob->getValue();
    stage.touchBegan(100, 120, 0);
    stage.touchBegan(80, 100, 1);   // a second touch that rests
    stage.touchMoved(101, 120, 0);
    EXPECT_NEAR(before, knob->getValue(), 0.01f);
    stage.touchEnded(101, 120, 0);
    stage.touchEnded(80, 100, 1);
    takeChanges();
    knob->setMinimumValue(0.5f);
    EXPECT_EQ(1, knob->getValue());
    EXPECT_EQ(1, takeChanges());
}

TEST_F(ValueControlTest, InfinityAndNaNChangeNothing)
{
    const float strange[]{std::nanf(""), INFINITY, -INFINITY};
    auto* slider = follow(ControlSlider::create(sprite("r"), sprite("w"), sprite("b")));
    auto* stepper = follow(ControlStepper::create(sprite("r"), sprite("g")));
    for (float value : strange) {
        slider->setMaximumValue(value);
        slider->setValue(value);
        stepper->setMinimumValue(value);
        stepper->setValue(value);
        EXPECT_TRUE(slider->getValue() >= 0 && slider->getValue() <= 1);
        EXPECT_TRUE(stepper->getValue() >= 0 && stepper->getValue() <= 100);
    }
}
