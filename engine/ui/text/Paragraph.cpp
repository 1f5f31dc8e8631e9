#include "engine/ui/text/Paragraph.h"

namespace cc::ui {

void Paragraph::copySpecialProperties(const Widget& model)
{
    LabelWidget::copySpecialProperties(model);
    _settings = static_cast<const Paragraph&>(model)._settings;
}

void Paragraph::setFont(const TextFont& font)
{
    _settings.font = font;
    showFont(font);
    updateSize();
}

void Paragraph::setTextAreaSize(const Size& size)
{
    _settings.textArea = size;
    wrapIn(size);
    updateSize();
}

void Paragraph::ignoreContentAdaptWithSize(bool ignore)
{
    if (ignore) wrapIn(_settings.textArea);   // the widget will be as large as the text in its text area
    LabelWidget::ignoreContentAdaptWithSize(ignore);
}

void Paragraph::fitRenderers()
{
    wrapIn(isIgnoreContentAdaptWithSize() ? _settings.textArea : getSize());
    LabelWidget::fitRenderers();
}

}
