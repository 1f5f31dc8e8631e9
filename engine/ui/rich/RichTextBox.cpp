#include "engine/ui/rich/RichTextBox.h"

#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/event/Touch.h"
#include "engine/ui/rich/Markup.h"

namespace cc::ui {

namespace {

RichTextBoxElementText* makeText(const std::string& text, const MarkupStyle& style)
{
    constexpr int underlineSize = 2;
    auto* element = RichTextBoxElementText::create(text, style.font, style.fontSize);
    element->color = Color3B(style.color);
    element->shadow = style.shadow;
    if (style.outline > 0) {
        element->outLine = style.outline;
        element->outLineColor = style.outlineColor;
    }
    if (!style.link.empty()) element->setLinkUrl(style.link);
    if (style.underline) {
        element->underLineSize = underlineSize;
        element->underLineColor = style.underlineColor.a ? style.underlineColor : style.color;
    }
    return element;
}

/// An empty row, one point high.
class Gap : public RichTextBoxElement {
public:
    explicit Gap(float width) : _width(width) {}
    void addTo(Flow& flow) const override
    {
        flow.add(flow.makeOnce({}, [this] {
            Node* gap = Node::create();
            gap->setContentSize({_width, 1});
            return gap;
        }));
    }

private:
    const float _width;
};

RichTextBoxElement* makeElement(const MarkupPiece& piece, float rowWidth)
{
    switch (piece.kind) {
    case MarkupPiece::text: return makeText(piece.content, piece.style);
    case MarkupPiece::image:
        // A missing image gives no element. Scripts rely on this, because they address elements by index.
        if (!TextureCache::getInstance()->addImage(piece.content)) return nullptr;
        return RichTextBoxElementImage::create(piece.content);
    case MarkupPiece::lineBreak: return RichTextBoxElementBR::create();
    case MarkupPiece::lineFeed: return autoreleased<Gap>(rowWidth);
    }
    return nullptr;
}

}

RichTextBox* RichTextBox::create(
    const std::string& markup, const std::string& fontFile, float fontSize, const Size& size)
{
    RichTextBox* box = create();
    box->initWithStr(markup, fontFile, fontSize, size);
    return box;
}

bool RichTextBox::initWithStr(const std::string& markup, const std::string& fontFile, float fontSize, const Size& size)
{
    ignoreContentAdaptWithSize(false);
    setSize(size);
    for (const auto& piece : parseMarkup(markup, {.font = fontFile, .fontSize = fontSize}))
        pushBackElement(makeElement(piece, size.width));
    return true;
}

// ---- links

const RichTextBoxElementText* RichTextBox::findLink(const Vec2& worldPoint) const
{
    const Vec2 point = _container->convertToNodeSpace(worldPoint);
    for (const Node* child : _container->getChildren()) {
        auto* element = dynamic_cast<const RichTextBoxElementText*>(child->getUserObject());
        if (element && child->getBoundingBox().containsPoint(point)) return element;
    }
    return nullptr;
}

void RichTextBox::onTouchEnded(Touch* touch, Event* event)
{
    const RefPtr link = isHighlighted() ? findLink(touch->getLocation()) : nullptr;
    RichWidget::onTouchEnded(touch, event);
    if (link && link->getTouchCallBack()) link->getTouchCallBack()(link->tag);
}

}
