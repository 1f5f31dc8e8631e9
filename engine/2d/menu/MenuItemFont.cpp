#include "engine/2d/menu/MenuItemFont.h"

#include "engine/text/Label.h"

namespace cc {

namespace {

int defaultFontSize = 32;
std::string defaultFontName = "Marker Felt";

}

MenuItemFont* MenuItemFont::create(const std::string& text, const Callback& callback)
{
    return cc::create<MenuItemFont>([&](MenuItemFont& item) { return item.initWithString(text, callback); });
}

bool MenuItemFont::initWithString(const std::string& text, const Callback& callback)
{
    _fontSize = defaultFontSize;
    _fontName = defaultFontName;
    return initWithLabel(Label::createWithSystemFont(text, _fontName, _fontSize), callback);
}

void MenuItemFont::setFontSize(int size) { defaultFontSize = size; }

int MenuItemFont::getFontSize() { return defaultFontSize; }

void MenuItemFont::setFontName(const std::string& name) { defaultFontName = name; }

const std::string& MenuItemFont::getFontName() { return defaultFontName; }

void MenuItemFont::setFontSizeObj(int size)
{
    _fontSize = size;
    updateFont();
}

void MenuItemFont::setFontNameObj(const std::string& name)
{
    _fontName = name;
    updateFont();
}

void MenuItemFont::updateFont()
{
    auto* label = dynamic_cast<Label*>(getLabel());
    if (!label) return;   // a script has set another node
    label->setSystemFontSize(_fontSize);
    label->setSystemFontName(_fontName);
    setContentSize(label->getContentSize());
}

}
