#include "engine/ui/text/Paragraph.h"

namespace cc::ui {

void Paragraph::copySpecialProperties(const Widget& model)
{
    LabelWidget::copySpecialProperties(model);
    auto& text = static_cast<const Paragraph&>(model);
    _font = text._font;
    _textArea = text._textArea;
}

void Paragraph::setFont(const TextFont& font)
{
    _font = font;
    showFont(font);
    updateSize();
}

void Paragraph::setTextAreaSize(const Size& size)
{
    _textArea = size;
    wrapIn(size);
    updateSize();
}

void Paragraph::ignoreContentAdaptWithSize(bool ignore)
{
    if (ignore) wrapIn(_textArea);   // the widget will be as large as the text in its text area
    LabelWidget::ignoreContentAdaptWithSize(ignore);
}

void Paragraph::fitRenderers()
{
    wrapIn(isIgnoreContentAdaptWithSize() ? _textArea : getSize());
    LabelWidget::fitRenderers();
}

}
