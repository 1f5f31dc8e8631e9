#include "engine/controls/ControlStepper.h"

#include "engine/base/Log.h"

#include <cmath>

namespace cc::extension {

namespace {

constexpr Color3B enabledColor(55, 55, 55), disabledColor(147, 147, 147);
constexpr float interval = 0.15f;
constexpr int slowTicks = 12, ticksToSlowStep = 3;

}

ControlStepper* ControlStepper::create(Sprite* minusSprite, Sprite* plusSprite)
{
    return cc::create<ControlStepper>(
        [&](ControlStepper& stepper) { return stepper.initWithMinusSpriteAndPlusSprite(minusSprite, plusSprite); });
}

bool ControlStepper::initWithMinusSpriteAndPlusSprite(Sprite* minusSprite, Sprite* plusSprite)
{
    if (!minusSprite || !plusSprite) {
        log("ControlStepper: an image is missing");
        return false;
    }
    if (!Control::init()) return false;
    ignoreAnchorPointForPosition(false);
    const Size minus = minusSprite->getContentSize(), plus = plusSprite->getContentSize();
    addHalf(_minus, minusSprite, "-", {minus.width / 2, minus.height / 2});
    addHalf(_plus, plusSprite, "+", {minus.width + plus.width / 2, minus.height / 2});
    setContentSize({minus.width + plus.width, std::max(minus.height, plus.height)});
    setValueWithSendingEvent(0, false);
    return true;
}

void ControlStepper::addHalf(Half& half, Sprite* sprite, const char* sign, const Vec2& centre)
{
    half.sprite = sprite;
    half.label = Label::createWithSystemFont(sign, "CourierNewPSMT", 40);
    half.label->setPosition(sprite->getContentSize().width / 2, sprite->getContentSize().height / 2);
    sprite->addChild(half.label);
    sprite->setCascadeOpacityEnabled(true);   // the label with the sign fades with it
    sprite->setPosition(centre);
    addChild(sprite);
}

// ---- the value

void ControlStepper::setValueWithSendingEvent(double value, bool send)
{
    if (value < _minimum) value = _wraps ? _maximum : _minimum;
    else if (value > _maximum) value = _wraps ? _minimum : _maximum;
    if (!std::isfinite(value)) return;
    const double before = std::exchange(_value, value);
    const auto colorSign = [](Label* label, bool canStep) {
        if (label) label->setColor(canStep ? enabledColor : disabledColor);
    };
    colorSign(_minus.label, _wraps || _value > _minimum);
    colorSign(_plus.label, _wraps || _value < _maximum);
    if (send) sendValueChanged(_value != before);
}

void ControlStepper::setMinimumValue(double minimum)
{
    if (std::isnan(minimum)) return;
    _minimum = minimum;
    setValue(_value);
}

void ControlStepper::setMaximumValue(double maximum)
{
    if (std::isnan(maximum)) return;
    _maximum = maximum;
    setValue(_value);
}

void ControlStepper::setWraps(bool wraps)
{
    _wraps = wraps;
    setValue(_value);
}

// ---- touches

bool ControlStepper::beginPress(Touch* touch)
{
    cancelPress();   // ends the press of another touch
    movePress(touch);
    return true;
}

void ControlStepper::movePress(Touch* touch)
{
    if (!isTouchInside(touch)) return cancelPress();
    updateLayoutUsingTouchLocation(getTouchLocation(touch));
    if (!_repeating) startAutorepeat();
}

void ControlStepper::endPress(Touch* touch)
{
    cancelPress();
    if (isTouchInside(touch)) setValue(getTouchLocation(touch).x < getMiddle() ? _value - _step : _value + _step);
}

void ControlStepper::cancelPress()
{
    hold(nullptr);
    stopAutorepeat();
}

void ControlStepper::updateLayoutUsingTouchLocation(const Vec2& location)
{
    const bool isMinus = location.x < getMiddle();
    if (isMinus) hold(_value > _minimum ? &_minus : nullptr);
    else hold(_value < _maximum ? &_plus : nullptr);
}

void ControlStepper::hold(const Half* held)
{
    _held = held;
    for (const Half* half : {&_minus, &_plus})
        if (half->sprite) half->sprite->setColor(half == held ? Color3B::GRAY : Color3B::WHITE);
}

void ControlStepper::startAutorepeat()
{
    _repeating = true;
    _ticks = 0;
    schedule(selector(&ControlStepper::repeat), interval, REPEAT_FOREVER, interval * ticksToSlowStep);
}

void ControlStepper::stopAutorepeat()
{
    _repeating = false;
    unschedule(selector(&ControlStepper::repeat));
}

void ControlStepper::repeat(float)
{
    const int tick = _ticks++;
    if (!_held || !_enabled || !hasVisibleParents() || (tick < slowTicks && tick % ticksToSlowStep != 0)) return;
    setValue(_held == &_plus ? _value + _step : _value - _step);
}

}
