#include "engine/ui/text/Paragraph.h"

namespace cc::ui {

void Paragraph::copySpecialProperties(const Widget& model)
{
    auto& text = static_cast<const Paragraph&>(model);
    _textArea = text._textArea;
    _label->setAlignment(text.getTextHorizontalAlignment(), text.getTextVerticalAlignment());
    setFont(text._font);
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
    _label->setDimensions(size.width, size.height);
    updateSize();
}

void Paragraph::fitRenderers()
{
    const Size& area = isIgnoreContentAdaptWithSize() ? _textArea : getSize();
    _label->setDimensions(area.width, area.height);
    LabelWidget::fitRenderers();
}

}
