#include "engine/controls/ControlSlider.h"

#include "engine/base/Log.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace cc::extension {

// ---- making one

ControlSlider* ControlSlider::create(Sprite* background, Sprite* progress, Sprite* thumb)
{
    return cc::create<ControlSlider>(
        [&](ControlSlider& slider) { return slider.initWithSprites(background, progress, thumb); });
}

ControlSlider* ControlSlider::create(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb)
{
    return cc::create<ControlSlider>(
        [&](ControlSlider& slider) { return slider.initWithSprites(background, progress, thumb, selectedThumb); });
}

ControlSlider* ControlSlider::create(
    const std::string& backgroundFile, const std::string& progressFile, const std::string& thumbFile)
{
    return create(Sprite::create(backgroundFile), Sprite::create(progressFile), Sprite::create(thumbFile));
}

ControlSlider* ControlSlider::create(const std::string& backgroundFile, const std::string& progressFile,
    const std::string& thumbFile, const std::string& selectedThumbFile)
{
    return create(Sprite::create(backgroundFile), Sprite::create(progressFile), Sprite::create(thumbFile),
        Sprite::create(selectedThumbFile));
}

bool ControlSlider::initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb)
{
    Sprite* selectedThumb = thumb ? Sprite::createWithSpriteFrame(thumb->getSpriteFrame()) : nullptr;
    if (selectedThumb) selectedThumb->setColor(Color3B::GRAY);
    return initWithSprites(background, progress, thumb, selectedThumb);
}

bool ControlSlider::initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb)
{
    if (!background || !progress || !thumb || !selectedThumb) {
        log("ControlSlider: an image is missing");
        return false;
    }
    if (!Control::init()) return false;
    ignoreAnchorPointForPosition(false);
    const Size size = sizeOfBoth(*background, *thumb);
    setContentSize(size);

    background->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    background->setPosition(size.width / 2, size.height / 2);
    progress->setAnchorPoint({0, 0.5f});
    for (Sprite* sprite : {progress, thumb, selectedThumb}) sprite->setPosition(0, size.height / 2);
    for (Sprite* sprite : {background, progress, thumb, selectedThumb}) addChild(sprite);
    selectedThumb->setVisible(false);
    _background = background;
    _progress = progress;
    _thumb = thumb;
    _selectedThumb = selectedThumb;
    setValue(0);
    return true;
}

// ---- the value

void ControlSlider::setValue(float value)
{
    if (std::isnan(value)) return;
    const float before = std::exchange(_value, _range.clamp(value));
    needsLayout();
    sendValueChanged(_value != before);
}

void ControlSlider::setMinimumValue(float minimum)
{
    const float maximum = _range.max;
    if (!_range.setMin(minimum)) return;
    _allowed.min = minimum;
    if (_range.max != maximum) _allowed.max = _range.max;
    setValue(_value);
}

void ControlSlider::setMaximumValue(float maximum)
{
    const float minimum = _range.min;
    if (!_range.setMax(maximum)) return;
    _allowed.max = maximum;
    if (_range.min != minimum) _allowed.min = _range.min;
    setValue(_value);
}

// ---- what it shows

void ControlSlider::setEnabled(bool enabled)
{
    Control::setEnabled(enabled);
    if (_thumb) _thumb->setOpacity(enabled ? 255 : 128);
}

void ControlSlider::needsLayout()
{
    if (!_background || !_progress || !_thumb || !_selectedThumb) return;
    const float x = _range.part(_value) * getLength();
    _thumb->setPositionX(x);
    _selectedThumb->setPositionX(x);
    Rect rect = _progress->getTextureRect();
    rect.size.width = x;
    _progress->setTextureRect(rect, _progress->isTextureRectRotated(), rect.size);
}

// ---- touches

Vec2 ControlSlider::locationFromTouch(Touch* touch) const
{
    const Vec2 location = convertTouchToNodeSpace(touch);
    return {std::clamp(location.x, 0.0f, getLength()), location.y};
}

bool ControlSlider::isTouchInside(Touch* touch)
{
    if (!_thumb || !_parent) return false;
    const float margin = _thumb->getContentSize().width;   // half of the thumb juts out at each end
    Rect box = getBoundingBox();
    box.origin.x -= margin / 2;
    box.size.width += margin;
    return box.containsPoint(_parent->convertTouchToNodeSpace(touch));
}

/// Sets the value for a position on the track.
void ControlSlider::follow(float x)
{
    const float value = getLength() > 0 ? _range.at(x / getLength()) : _range.min;
    setValue(_allowed.clamp(value));
}

bool ControlSlider::beginPress(Touch* touch)
{
    if (!_selectedThumb) return false;
    setSelected(true);
    _thumb->setVisible(false);
    _selectedThumb->setVisible(true);
    movePress(touch);
    return true;
}

void ControlSlider::movePress(Touch* touch) { follow(locationFromTouch(touch).x); }

void ControlSlider::endPress(Touch*)
{
    follow(_thumb->getPositionX());
    cancelPress();
}

void ControlSlider::cancelPress()
{
    _thumb->setVisible(true);
    _selectedThumb->setVisible(false);
    setSelected(false);
}

}
