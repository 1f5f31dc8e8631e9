#include "engine/ui/text/TextBMFont.h"

namespace cc::ui {

TextBMFont* TextBMFont::create(const std::string& text, const std::string& fntFile)
{
    TextBMFont* widget = create();
    widget->setFntFile(fntFile);
    widget->setString(text);
    return widget;
}

void TextBMFont::setFntFile(const std::string& file)
{
    if (file.empty()) return;
    _settings.fntFile = file;
    _label->setBMFontFilePath(file);
    setString(_settings.text);
}

void TextBMFont::setString(const std::string& text)
{
    _settings.text = text;
    if (!_settings.fntFile.empty()) LabelWidget::setString(text);
}

void TextBMFont::copySpecialProperties(const Widget& model)
{
    LabelWidget::copySpecialProperties(model);
    _settings = static_cast<const TextBMFont&>(model)._settings;
}

}
