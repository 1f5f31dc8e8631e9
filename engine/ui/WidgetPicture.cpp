#include "engine/ui/WidgetPicture.h"

#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Scale9Sprite.h"

namespace cc::ui {

using extension::Scale9Sprite;

namespace {

constexpr int zoomActionTag = 0x5A4F4F4D;   // scripts may run other actions on the same node

SpriteFrame* findFrame(const std::string& name, Widget::TextureResType type)
{
    if (name.empty()) return nullptr;
    if (type == Widget::TextureResType::LOCAL) {
        auto* texture = TextureCache::getInstance()->addImage(name);
        return texture ? SpriteFrame::createWithTexture(texture, {Vec2::ZERO, texture->getContentSize()}) : nullptr;
    }
    return type == Widget::TextureResType::PLIST ? SpriteFrameCache::getInstance()->requireSpriteFrame(name) : nullptr;
}

/// Returns the left part of a frame, at its old position. The fraction refers to the original width, including the
/// transparent border that was trimmed.
SpriteFrame* cropRight(const SpriteFrame& frame, float fraction)
{
    Rect rect = frame.getRect();
    const Vec2 offset = frame.getOffset();
    const float width = frame.getOriginalSize().width;
    const float emptyRim = (width - rect.size.width) / 2 + offset.x;
    const float visible = std::clamp(width * fraction - emptyRim, 0.0f, rect.size.width);
    auto* part = frame.clone();
    part->setOffset({offset.x - (rect.size.width - visible) / 2, offset.y});
    rect.size.width = visible;
    part->setRect(rect);
    return part;
}

}

void WidgetPicture::load(const std::string& name, Widget::TextureResType type)
{
    auto* frame = findFrame(name, type);
    if (!frame) return;
    _look.frame = frame;
    _look.size = frame->getOriginalSize();
    show();
}

void WidgetPicture::copy(const WidgetPicture& other)
{
    _look = other._look;
    show();
}

void WidgetPicture::remove()
{
    if (_node) _widget.removeProtectedChild(_node);
    _node = nullptr;
    _look.frame = nullptr;
    _look.size = Size::ZERO;
}

Node* WidgetPicture::getNode()
{
    if (_node) return _node;
    if (_look.scale9Enabled) _node = Scale9Sprite::create();
    else _node = Sprite::create();
    _node->setColor(_look.color);
    _node->setOpacity(_look.opacity);
    _widget.addPart(_node, _localZOrder);
    return _node;
}

void WidgetPicture::setTextureRect(const Rect& rect)
{
    if (_look.scale9Enabled || !_look.frame) return;
    _look.frame = SpriteFrame::createWithTexture(_look.frame->getTexture(), rect);
    show();
}

bool WidgetPicture::contains(const Vec2& worldPoint) const
{
    return _node && Rect(Vec2::ZERO, _node->getContentSize()).containsPoint(_node->convertToNodeSpace(worldPoint));
}

void WidgetPicture::setScale9Enabled(bool enabled)
{
    if (enabled == _look.scale9Enabled) return;
    _look.scale9Enabled = enabled;
    const RefPtr old = std::exchange(_node, nullptr);
    if (!old) return;
    getNode()->setVisible(old->isVisible());
    _widget.removeProtectedChild(old);
    show();
}

void WidgetPicture::setCapInsets(const Rect& capInsets)
{
    _look.capInsets = capInsets;
    if (_node && _look.scale9Enabled) static_cast<Scale9Sprite*>(_node.get())->setCapInsets(capInsets);
}

void WidgetPicture::show()
{
    if (!_look.frame) return;
    if (_look.scale9Enabled) static_cast<Scale9Sprite*>(getNode())->initWithSpriteFrame(_look.frame, _look.capInsets);
    else updateSpriteFrame();
    ProtectedNode::useProgramOfPlatform(_node);   // a new texture resets the shader
}

void WidgetPicture::updateSpriteFrame()
{
    static_cast<Sprite*>(getNode())->setSpriteFrame(
        _fraction < 1 ? cropRight(*_look.frame, _fraction) : _look.frame.get());
}

void WidgetPicture::setVisible(bool visible)
{
    if (_node) _node->setVisible(visible);
}

void WidgetPicture::setColor(const Color3B& color)
{
    if (color == _look.color) return;   // keeps a colour that a script has given to the node
    _look.color = color;
    if (_node) _node->setColor(color);
}

void WidgetPicture::setOpacity(std::uint8_t opacity)
{
    _look.opacity = opacity;
    if (_node) _node->setOpacity(opacity);
}

void WidgetPicture::fit()
{
    _flippedX = _widget.isFlippedX();
    _flippedY = _widget.isFlippedY();
    fit({Vec2::ZERO, _widget.getSize()}, !_widget.isIgnoreContentAdaptWithSize());
}

void WidgetPicture::fit(const Rect& box, bool isStretched)
{
    _box = box;
    _stretched = isStretched;
    updateNode();
}

void WidgetPicture::setZoom(float zoom, float seconds)
{
    if (zoom == _zoom) return;
    _zoom = zoom;
    updateNode(seconds);
}

void WidgetPicture::setFraction(float fraction, bool fromRight)
{
    const bool isCutElsewhere = fraction != _fraction;
    _fraction = fraction;
    _fromRight = fromRight;
    if (isCutElsewhere && _look.frame && !_look.scale9Enabled) updateSpriteFrame();
    updateNode();
}

void WidgetPicture::updateNode(float seconds)
{
    if (!_node) return;
    Vec2 scale(1, 1), center(_box.getMidX(), _box.getMidY());
    bool flippedX = _flippedX;
    if (_look.scale9Enabled) {
        const float width = _box.size.width * _fraction;
        static_cast<Scale9Sprite*>(_node.get())->setPreferredSize({width, _box.size.height});
        static_cast<Scale9Sprite*>(_node.get())->fitCorners(_box.size);
        center.x = _fromRight ? _box.getMaxX() - width / 2 : _box.getMinX() + width / 2;
    } else {
        const Size size = _look.frame ? _look.frame->getOriginalSize() : Size::ZERO;
        if (_stretched && size.width > 0 && size.height > 0)
            scale = {_box.size.width / size.width, _box.size.height / size.height};
        flippedX = flippedX != _fromRight;
    }
    scale += Vec2(_zoom, _zoom);
    if (flippedX) scale.x = -scale.x;
    if (_flippedY) scale.y = -scale.y;

    _node->setPosition(center);
    _node->stopActionByTag(zoomActionTag);
    if (seconds > 0) _node->runAction(ScaleTo::create(seconds, scale.x, scale.y))->setTag(zoomActionTag);
    else _node->setScale(scale.x, scale.y);
}

}
