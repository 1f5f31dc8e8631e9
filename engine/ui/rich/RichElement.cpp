#include "engine/ui/rich/RichElement.h"

#include "engine/scene/sprite/Sprite.h"

namespace cc::ui {

bool RichElement::init(int tag, const Color3B& color, std::uint8_t opacity)
{
    markChanged();
    _tag = tag;
    _color = color;
    _opacity = opacity;
    return true;
}

void RichElement::tint(Node* node) const
{
    node->setColor(_color);
    node->setOpacity(_opacity);
}

// ---- texts

RichElementText* RichElementText::create(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text,
    const std::string& fontName, float fontSize)
{
    return createWithInit<RichElementText>(tag, color, opacity, text, fontName, fontSize);
}

bool RichElementText::init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text,
    const std::string& fontName, float fontSize)
{
    _text = text;
    _font = {fontName, fontSize};
    return RichElement::init(tag, color, opacity);
}

void RichElementText::addTo(Flow& flow) const
{
    flow.addText({.text = _text, .font = _font, .color = _color, .opacity = _opacity});
}

// ---- pictures

RichElementImage* RichElementImage::create(int tag, const Color3B& color, std::uint8_t opacity, const std::string& name,
    Widget::TextureResType type, float scale)
{
    auto* element = createWithInit<RichElementImage>(tag, color, opacity, name);
    element->_type = type;
    element->_scale = scale;
    return element;
}

bool RichElementImage::init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& name)
{
    _name = name;
    return RichElement::init(tag, color, opacity);
}

void RichElementImage::addTo(Flow& flow) const
{
    Node* sprite = flow.makeOnce(_name, [this] {
        return _type == Widget::TextureResType::PLIST ? Sprite::createWithSpriteFrameName(_name)
                                                      : Sprite::create(_name);
    });
    if (!sprite) return;
    sprite->setScale(_scale);
    if (!flow.isWrapping()) tint(sprite);
    flow.add(sprite);
}

// ---- other nodes

RichElementCustomNode* RichElementCustomNode::create(int tag, const Color3B& color, std::uint8_t opacity, Node* node)
{
    return createWithInit<RichElementCustomNode>(tag, color, opacity, node);
}

bool RichElementCustomNode::init(int tag, const Color3B& color, std::uint8_t opacity, Node* node)
{
    _node = node;
    return RichElement::init(tag, color, opacity);
}

void RichElementCustomNode::addTo(Flow& flow) const
{
    if (_node && !flow.isWrapping()) tint(_node);
    flow.add(_node);
}

}
