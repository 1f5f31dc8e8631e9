#include "engine/controls/ControlPotentiometer.h"

#include "engine/base/Log.h"

namespace cc::extension {

ControlPotentiometer* ControlPotentiometer::create(
    const std::string& trackFile, const std::string& progressFile, const std::string& thumbFile)
{
    return cc::create<ControlPotentiometer>([&](ControlPotentiometer& knob) {
        return knob.initWithTrackSprite_ProgressTimer_ThumbSprite(
            Sprite::create(trackFile), ProgressTimer::create(Sprite::create(progressFile)), Sprite::create(thumbFile));
    });
}

bool ControlPotentiometer::initWithTrackSprite_ProgressTimer_ThumbSprite(
    Sprite* track, ProgressTimer* progressTimer, Sprite* thumb)
{
    if (!track || !progressTimer || !thumb) {
        log("ControlPotentiometer: an image is missing");
        return false;
    }
    if (!Control::init()) return false;
    _progressTimer = progressTimer;
    _thumb = thumb;
    thumb->setPosition(progressTimer->getPosition());
    addChild(track, 0);
    addChild(progressTimer, 1);
    addChild(thumb, 2);
    setContentSize(track->getContentSize());
    setValue(0);
    return true;
}

// ---- the value

void ControlPotentiometer::setValue(float value)
{
    if (std::isnan(value)) return;
    const float before = std::exchange(_value, _range.clamp(value));
    const float part = _range.part(_value);
    if (_progressTimer) _progressTimer->setPercentage(part * 100);
    if (_thumb) _thumb->setRotation(part * 360);
    sendValueChanged(_value != before);
}

void ControlPotentiometer::setMinimumValue(float minimum)
{
    if (_range.setMin(minimum)) setValue(_range.max);
}

void ControlPotentiometer::setMaximumValue(float maximum)
{
    if (_range.setMax(maximum)) setValue(_range.min);
}

void ControlPotentiometer::setEnabled(bool enabled)
{
    Control::setEnabled(enabled);
    if (_thumb) _thumb->setOpacity(enabled ? 255 : 128);
}

// ---- touches

bool ControlPotentiometer::isTouchInside(Touch* touch)
{
    const float radius = std::min(_contentSize.width, _contentSize.height) / 2;
    return _progressTimer && getTouchLocation(touch).distance(_progressTimer->getPosition()) < radius;
}

bool ControlPotentiometer::beginPress(Touch* touch)
{
    potentiometerBegan(getTouchLocation(touch));
    return true;
}

void ControlPotentiometer::movePress(Touch* touch)
{
    _previousLocation = convertToNodeSpace(touch->getPreviousLocation());   // another touch may have changed it
    potentiometerMoved(getTouchLocation(touch));
}

void ControlPotentiometer::endPress(Touch* touch) { potentiometerEnded(getTouchLocation(touch)); }

void ControlPotentiometer::cancelPress() { potentiometerEnded(_previousLocation); }

void ControlPotentiometer::potentiometerBegan(const Vec2& location)
{
    _previousLocation = location;
    setSelected(true);
    if (_thumb) _thumb->setColor(Color3B::GRAY);
}

void ControlPotentiometer::potentiometerMoved(const Vec2& location)
{
    if (!_progressTimer) return;
    const Vec2 centre = _progressTimer->getPosition();
    float angle =
        angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(centre, location, centre, _previousLocation);
    if (angle > 180) angle -= 360;   // in the shorter direction
    else if (angle < -180) angle += 360;
    _previousLocation = location;
    setValue(_value + angle / 360 * (_range.max - _range.min));
}

void ControlPotentiometer::potentiometerEnded(const Vec2&)
{
    if (_thumb) _thumb->setColor(Color3B::WHITE);
    setSelected(false);
}

float ControlPotentiometer::angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(
    const Vec2& beginA, const Vec2& endA, const Vec2& beginB, const Vec2& endB)
{
    const auto fromTop = [](const Vec2& line) { return std::atan2(line.x, line.y); };
    return (fromTop(endA - beginA) - fromTop(endB - beginB)) / degreesToRadians;
}

}
