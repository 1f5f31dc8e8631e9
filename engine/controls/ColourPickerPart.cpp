#include "engine/controls/ColourPickerPart.h"

#include "engine/base/Log.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace cc::extension {

Sprite* ColourPickerPart::addSprite(
    Node* target, const std::string& frameName, const Vec2& position, const Vec2& anchorPoint)
{
    Sprite* sprite = target ? Sprite::createWithSpriteFrameName(frameName) : nullptr;
    if (!sprite) {
        log("Colour picker: there is no sprite frame %s, or nothing to add it to", frameName.c_str());
        return nullptr;
    }
    sprite->setAnchorPoint(anchorPoint);
    sprite->setPosition(position);
    target->addChild(sprite);
    return sprite;
}

bool ColourPickerPart::init(Node* target, const Vec2& position, const std::string& backgroundFrame)
{
    _startPos = position;
    _background = addSprite(target, backgroundFrame, position, Vec2::ZERO);
    return _background && Control::init();
}

void ColourPickerPart::setEnabled(bool enabled)
{
    Control::setEnabled(enabled);
    if (_slider) _slider->setOpacity(enabled ? 255 : 128);
}

Vec2 ColourPickerPart::locationFromCentre(Touch* touch) const
{
    const Size size = _background->getContentSize();
    return _background->convertTouchToNodeSpace(touch) - Vec2(size.width / 2, size.height / 2);
}

bool ColourPickerPart::beginPress(Touch* touch)
{
    movePress(touch);
    return true;
}

}
