#include "engine/controls/ControlSwitch.h"

#include "engine/2d/drawing/ClippingNode.h"
#include "engine/base/Log.h"
#include "engine/scene/director/Device.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace cc::extension {

namespace {

constexpr int switchTag = 0x57A7;
constexpr float slideSeconds = 0.2f;

}

ControlSwitch* ControlSwitch::create(
    Sprite* maskSprite, Sprite* onSprite, Sprite* offSprite, Sprite* thumbSprite, Label* onLabel, Label* offLabel)
{
    return cc::create<ControlSwitch>([&](ControlSwitch& control) {
        return control.initWithMaskSprite(maskSprite, onSprite, offSprite, thumbSprite, onLabel, offLabel);
    });
}

bool ControlSwitch::initWithMaskSprite(
    Sprite* maskSprite, Sprite* onSprite, Sprite* offSprite, Sprite* thumbSprite, Label* onLabel, Label* offLabel)
{
    if (!maskSprite || !onSprite || !offSprite || !thumbSprite) {
        log("ControlSwitch: an image is missing");
        return false;
    }
    if (!Control::init()) return false;
    _onSprite = onSprite;
    _offSprite = offSprite;
    _thumb = thumbSprite;
    _onLabel = onLabel;
    _offLabel = offLabel;
    _offX = thumbSprite->getContentSize().width / 2 - onSprite->getContentSize().width;

    // The mask is also shown as a frame behind the strip, upside down.
    _frame = Sprite::createWithSpriteFrame(maskSprite->getSpriteFrame());
    auto* mask = Sprite::createWithSpriteFrame(maskSprite->getSpriteFrame());
    if (!_frame || !mask) return false;
    _frame->setFlippedY(true);
    const Size size = _frame->getContentSize();
    auto* window = ClippingNode::create(mask);
    window->setAlphaThreshold(0.1f);
    for (Node* part : std::initializer_list<Node*>{onSprite, offSprite, onLabel, offLabel, thumbSprite})
        if (part) window->addChild(part);
    for (Label* label : {onLabel, offLabel})
        if (label) label->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _frame->addChild(window);
    for (Node* node : std::initializer_list<Node*>{_frame, window}) node->setCascadeOpacityEnabled(true);
    for (Sprite* sprite : {_frame.get(), mask}) sprite->setPosition(size.width / 2, size.height / 2);
    addChild(_frame);

    ignoreAnchorPointForPosition(false);
    setContentSize(size);
    moveStrip(0);
    return true;
}

// ---- its state

void ControlSwitch::setOn(bool on, bool animated)
{
    const bool changed = on != _on;
    _on = on;
    stopActionByTag(switchTag);
    if (animated) slide(getRestX());
    else moveStrip(getRestX());
    sendValueChanged(changed);
}

void ControlSwitch::setEnabled(bool enabled)
{
    _enabled = enabled;
    if (_frame) _frame->setOpacity(enabled ? 255 : 128);
}

void ControlSwitch::onExit()
{
    Control::onExit();
    stopActionByTag(switchTag);
    moveStrip(getRestX());
}

// ---- the strip

void ControlSwitch::slide(float x)
{
    auto* action = ActionTween::create(slideSeconds, "sliderXPosition", _stripX, x);
    action->setTag(switchTag);
    runAction(action);
}

void ControlSwitch::updateTweenAction(float value, const std::string&) { moveStrip(value); }

void ControlSwitch::moveStrip(float x)
{
    if (!_frame) return;
    _stripX = std::max(_offX, std::min(x, 0.0f));
    const Size on = _onSprite->getContentSize(), off = _offSprite->getContentSize();
    const float margin = _thumb->getContentSize().width / 6;
    _onSprite->setPosition(_stripX + on.width / 2, on.height / 2);
    _offSprite->setPosition(_stripX + on.width + off.width / 2, off.height / 2);
    _thumb->setPosition(_stripX + on.width, _frame->getContentSize().height / 2);
    if (_onLabel) _onLabel->setPosition(_onSprite->getPositionX() - margin, on.height / 2);
    if (_offLabel) _offLabel->setPosition(_offSprite->getPositionX() + margin, off.height / 2);
}

// ---- touches

bool ControlSwitch::beginPress(Touch* touch)
{
    if (!_frame) return false;
    stopActionByTag(switchTag);
    _moved = false;
    _grabX = locationFromTouch(touch).x - _stripX;
    _thumb->setColor(Color3B::GRAY);
    return true;
}

void ControlSwitch::movePress(Touch* touch)
{
    _moved |= touch->getLocation().distance(touch->getStartLocation()) > Device::getTapDistance();
    moveStrip(locationFromTouch(touch).x - _grabX);
}

void ControlSwitch::endPress(Touch* touch)
{
    _thumb->setColor(Color3B::WHITE);
    setOn(_moved ? locationFromTouch(touch).x >= _contentSize.width / 2 : !_on, true);
}

void ControlSwitch::cancelPress()
{
    _thumb->setColor(Color3B::WHITE);
    slide(getRestX());
}

}
