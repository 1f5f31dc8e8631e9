#include "engine/ui/rich/RichTextBoxElement.h"

#include "engine/2d/node/LayerColor.h"
#include "engine/2d/sprite/Sprite.h"

namespace cc::ui {

// ---- texts

RichTextBoxElementText* RichTextBoxElementText::create(
    const std::string& text, const std::string& fontName, float fontSize)
{
    return createWithInit<RichTextBoxElementText>(text, fontName, fontSize);
}

bool RichTextBoxElementText::init(const std::string& newText, const std::string& fontName, float fontSize)
{
    text = newText;
    font = {fontName, fontSize};
    return true;
}

void RichTextBoxElementText::setTouchCallBack(
    const std::function<void(std::string)>& callback, const std::string& newTag)
{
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
    flow.addText(text, font, std::max(outLine, 0), [this](const std::string& part) { return show(part); });
}

Node* RichTextBoxElementText::show(const std::string& part) const
{
    Label* label = Label::create(part, font.name, font.size);
    if (!label) return nullptr;
    if (outLine > 0) label->enableOutline(outLineColor, outLine);
    if (shadow) label->enableShadow(Color4B::BLACK, Size(2, -2), 0);
    label->setColor(color);
    label->setOpacity(opacity);
    label->setTextColor(textColor);

    Node* shown = label;
    if (underLineSize > 0) {
        const Size size = label->getContentSize();
        auto* line =
            LayerColor::create(underLineColor.a ? underLineColor : textColor, size.width, float(underLineSize));
        line->setPosition(0, -1);
        label->setAnchorPoint(Vec2::ZERO);
        shown = Node::create();
        shown->setContentSize(size);
        shown->addChild(line);
        shown->addChild(label);
    }
    if (_touchCallback) shown->setUserObject(const_cast<RichTextBoxElementText*>(this));
    return shown;
}

// ---- pictures

RichTextBoxElementImage* RichTextBoxElementImage::create(const std::string& file)
{
    return createWithInit<RichTextBoxElementImage>(file);
}

bool RichTextBoxElementImage::init(const std::string& file)
{
    _file = file;
    return true;
}

void RichTextBoxElementImage::addTo(Flow& flow) const
{
    Sprite* sprite = Sprite::create(_file);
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
    _node = node;
    return true;
}

void RichTextBoxElementCustomNode::addTo(Flow& flow) const
{
    if (!_node) return;
    if (!flow.isWrapping()) {
        if (color != Color3B::BLACK) _node->setColor(color);
        if (opacity != 255) _node->setOpacity(opacity);
    }
    flow.add(_node);
}

}
