#include "engine/ui/text/Text.h"

namespace cc::ui {

Text* Text::create(const std::string& text, const std::string& fontName, int fontSize)
{
    Text* widget = create();
    widget->setFont({fontName, float(fontSize)});
    widget->setString(text);
    return widget;
}

void Text::copySpecialProperties(const Widget& model)
{
    Paragraph::copySpecialProperties(model);
    _settings = static_cast<const Text&>(model)._settings;
}

void Text::enableOutline(const Color4B& color, int size)
{
    _label->enableOutline(color, size);
    updateSize();
}

Vec2 Text::getLabelScale() const
{
    const float growth = _settings.growsWhilePressed && getState() == State::PRESSED ? 0.5f : 0;
    return Paragraph::getLabelScale() + Vec2(growth, growth);
}

}
