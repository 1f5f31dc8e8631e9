#include "engine/ui/text/TextAtlas.h"

namespace cc::ui {

TextAtlas* TextAtlas::create(const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight,
    const std::string& startCharMap)
{
    TextAtlas* widget = create();
    widget->setProperty(text, charMapFile, itemWidth, itemHeight, startCharMap);
    return widget;
}

void TextAtlas::setProperty(const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight,
    const std::string& startCharMap)
{
    setCharMap({charMapFile, itemWidth, itemHeight, startCharMap.empty() ? 0 : startCharMap[0]});
    setString(text);
}

void TextAtlas::setCharMap(const CharMap& charMap)
{
    _charMap = charMap;
    _label->setCharMap(charMap.file, charMap.itemWidth, charMap.itemHeight, charMap.firstCharacter);
}

void TextAtlas::copySpecialProperties(const Widget& model)
{
    const CharMap& charMap = static_cast<const TextAtlas&>(model)._charMap;
    if (!charMap.file.empty()) setCharMap(charMap);
    LabelWidget::copySpecialProperties(model);
}

}
