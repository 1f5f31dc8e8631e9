#include "engine/controls/ControlHuePicker.h"

namespace cc::extension {

namespace {

constexpr float innerRadius = 59, outerRadius = 80;   // of the part that takes touches, in points
constexpr float markerMargin = 15;

}

ControlHuePicker* ControlHuePicker::create(Node* target, const Vec2& position)
{
    return cc::create<ControlHuePicker>(
        [&](ControlHuePicker& picker) { return picker.initWithTargetAndPos(target, position); });
}

bool ControlHuePicker::initWithTargetAndPos(Node* target, const Vec2& position)
{
    if (!init(target, position, "huePickerBackground.png")) return false;
    _slider = addSprite(target, "colourPicker.png", position + Vec2(0, getSize().height / 2), Vec2::ANCHOR_MIDDLE);
    return _slider;
}

void ControlHuePicker::setHuePercentage(float percentage)
{
    if (!std::isfinite(percentage)) return;
    _percentage = percentage;
    if (!_slider) return;
    const Size size = getSize();
    const float angle = (getHue() - 180) * degreesToRadians;
    const Vec2 direction(std::cos(angle), std::sin(angle));
    _slider->setPosition(
        _startPos + Vec2(size.width / 2, size.height / 2) + direction * (size.width / 2 - markerMargin));
}

bool ControlHuePicker::isTouchInside(Touch* touch)
{
    if (!_background) return false;
    const float distance = locationFromCentre(touch).length();
    return distance > innerRadius && distance < outerRadius;
}

void ControlHuePicker::movePress(Touch* touch)
{
    if (!isTouchInside(touch)) return;
    const float before = _percentage;
    setHue(locationFromCentre(touch).angle() / degreesToRadians + 180);
    sendValueChanged(_percentage != before);
}

}
