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
    const int firstCharacter = startCharMap.empty() ? 0 : startCharMap[0];
    _label->setCharMap(charMapFile, itemWidth, itemHeight, firstCharacter);
    setString(text);
}

}
