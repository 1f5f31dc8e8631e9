#include "engine/controls/ControlSaturationBrightnessPicker.h"

namespace cc::extension {

namespace {

/// The values are picked in a square in the middle of the disc. This is its distance from the left and lower edge.
constexpr float boxStart = 35;

}

ControlSaturationBrightnessPicker* ControlSaturationBrightnessPicker::create(Node* target, const Vec2& position)
{
    return cc::create<ControlSaturationBrightnessPicker>(
        [&](ControlSaturationBrightnessPicker& picker) { return picker.initWithTargetAndPos(target, position); });
}

bool ControlSaturationBrightnessPicker::initWithTargetAndPos(Node* target, const Vec2& position)
{
    if (!init(target, position, "colourPickerBackground.png")) return false;
    _overlay = addSprite(target, "colourPickerOverlay.png", position, Vec2::ZERO);
    _shadow = addSprite(target, "colourPickerShadow.png", position, Vec2::ZERO);
    _slider = addSprite(target, "colourPicker.png", position, Vec2::ANCHOR_MIDDLE);
    return _overlay && _shadow && _slider;
}

void ControlSaturationBrightnessPicker::updateWithHSV(const HSV& hsv)
{
    if (_background) _background->setColor(HSV{hsv.hue, 1, 1}.toColor());
}

void ControlSaturationBrightnessPicker::updateDraggerWithHSV(const HSV& hsv)
{
    moveMarker(Vec2(1 - hsv.saturation, hsv.brightness) * getBoxSize() + Vec2(boxStart, boxStart));
}

/// The position is relative to the lower left corner of the disc.
void ControlSaturationBrightnessPicker::moveMarker(Vec2 position)
{
    if (!_slider || getBoxSize() < 1) return;
    const float radius = getSize().width / 2, box = getBoxSize();
    const Vec2 centre(radius, getSize().height / 2);
    if (position.distance(centre) > radius) position = centre + (position - centre).getNormalized() * radius;
    _slider->setPosition(_startPos + position);
    _saturation = 1 - std::clamp(position.x - boxStart, 0.0f, box - 1) / box;
    _brightness = std::clamp(position.y - boxStart, 0.0f, box) / box;
}

bool ControlSaturationBrightnessPicker::isTouchInside(Touch* touch)
{
    return _background && _slider && locationFromCentre(touch).length() <= getSize().width / 2;
}

void ControlSaturationBrightnessPicker::movePress(Touch* touch)
{
    const Vec2 before = _slider->getPosition();
    moveMarker(locationFromCentre(touch) + Vec2(getSize().width / 2, getSize().height / 2));
    sendValueChanged(_slider->getPosition() != before);
}

}
