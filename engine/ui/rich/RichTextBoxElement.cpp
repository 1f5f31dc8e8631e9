#include "engine/ui/rich/RichTextBoxElement.h"

#include "engine/scene/sprite/Sprite.h"

namespace cc::ui {

// ---- texts

RichTextBoxElementText* RichTextBoxElementText::create(
    const std::string& text, const std::string& fontName, float fontSize)
{
    return createWithInit<RichTextBoxElementText>(text, fontName, fontSize);
}

bool RichTextBoxElementText::init(const std::string& newText, const std::string& fontName, float fontSize)
{
    markChanged();
    text = newText;
    font = {fontName, fontSize};
    return true;
}

void RichTextBoxElementText::setTouchCallBack(
    const std::function<void(std::string)>& callback, const std::string& newTag)
{
    markChanged();
    _touchCallback = callback;
    tag = newTag;
}

void RichTextBoxElementText::setLinkUrl(const std::string& url)
{
    _linkUrl = url;
    setTouchCallBack([](const std::string&) {}, url);
}

void RichTextBoxElementText::addTo(Flow& flow) const
{
    flow.addText({
        .text = text,
        .font = font,
        .color = color,
        .opacity = opacity,
        .textColor = textColor,
        .outlineSize = outLine,
        .outlineColor = outLineColor,
        .shadow = shadow,
        .underlineSize = underLineSize,
        .underlineColor = underLineColor.a ? underLineColor : textColor,
        .link = _touchCallback ? this : nullptr,
    });
}

// ---- pictures

RichTextBoxElementImage* RichTextBoxElementImage::create(const std::string& file)
{
    return createWithInit<RichTextBoxElementImage>(file);
}

bool RichTextBoxElementImage::init(const std::string& file)
{
    markChanged();
    _file = file;
    return true;
}

void RichTextBoxElementImage::addTo(Flow& flow) const
{
    Node* sprite = flow.makeOnce(_file, [this] { return Sprite::create(_file); });
    if (!sprite) return;
    sprite->setColor(color);
    sprite->setOpacity(opacity);
    flow.add(sprite);
}

// ---- other nodes

RichTextBoxElementCustomNode* RichTextBoxElementCustomNode::create(Node* node)
{
    return createWithInit<RichTextBoxElementCustomNode>(node);
}

bool RichTextBoxElementCustomNode::init(Node* node)
{
    markChanged();
    _node = node;
    return true;
}

void RichTextBoxElementCustomNode::addTo(Flow& flow) const
{
    if (_node && !flow.isWrapping()) {
        if (color != Color3B::BLACK) _node->setColor(color);
        if (opacity != 255) _node->setOpacity(opacity);
    }
    flow.add(_node);
}

}
