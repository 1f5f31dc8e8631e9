#include "engine/text/LabelAtlas.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/TextureCorners.h"
#include "engine/text/FontCharMap.h"

namespace cc {

LabelAtlas* LabelAtlas::create() { return createWithInit<LabelAtlas>(); }

LabelAtlas* LabelAtlas::create(const std::string& text, const std::string& plistFile)
{
    return cc::create<LabelAtlas>([&](LabelAtlas& label) { return label.initWithString(text, plistFile); });
}

LabelAtlas* LabelAtlas::create(
    const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap)
{
    return cc::create<LabelAtlas>([&](LabelAtlas& label) {
        return label.initWithString(text, charMapFile, itemWidth, itemHeight, startCharMap);
    });
}

bool LabelAtlas::initWithString(const std::string& text, const std::string& plistFile)
{
    const auto map = FontCharMap::read(plistFile);
    return map && initWithString(text, map->textureFilename, map->itemWidth, map->itemHeight, map->firstChar);
}

bool LabelAtlas::initWithString(
    const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap)
{
    return initWithString(
        text, TextureCache::getInstance()->addImage(charMapFile), itemWidth, itemHeight, startCharMap);
}

bool LabelAtlas::initWithString(
    const std::string& text, Texture2D* texture, int itemWidth, int itemHeight, int startCharMap)
{
    if (!texture) return false;
    if (!initWithTexture(texture, itemWidth, itemHeight, int(text.size())) || _itemsPerRow < 1 || _itemsPerColumn < 1) {
        _textureAtlas = nullptr;
        log("%s is smaller than a letter of %d x %d", texture->getDescription().c_str(), itemWidth, itemHeight);
        return false;
    }
    _mapStartChar = startCharMap;
    setString(text);
    return true;
}

std::string LabelAtlas::getDescription() const
{
    return StringUtils::format("<LabelAtlas | Tag = %d, Label = '%s'>", _tag, _string.c_str());
}

void LabelAtlas::setString(const std::string& text)
{
    _string = text;
    if (!_textureAtlas) return;
    updateAtlasValues();
    _quadsToDraw = _string.size();
    setContentSize(Size(_string.size() * _itemWidth, _itemHeight));
}

void LabelAtlas::updateAtlasValues()
{
    if (!getTexture()) return;
    const std::ptrdiff_t length = _string.size();   // a script may have set another atlas since the last time
    if (length > _textureAtlas->getCapacity() && !_textureAtlas->resizeCapacity(length)) _string.clear();

    const Size size = Size(_itemWidth, _itemHeight), cell = size * (_ignoreContentScaleFactor ? 1 / View::scale : 1);
    const Color4B color(_displayedColor, _displayedOpacity);

    auto* quad = _textureAtlas->getQuads();
    float x = 0;
    for (const char character : _string) {
        const int number = std::uint8_t(character - _mapStartChar);
        const Vec2 corner(number % _itemsPerRow * cell.width, number / _itemsPerRow * cell.height);
        const TextureCorners corners(*getTexture(), {corner, cell});
        const float nextX = x + size.width, y = size.height;
        *quad++ = {
            {{x, y, 0}, color, corners.tl},
            {{x, 0, 0}, color, corners.bl},
            {{nextX, y, 0}, color, corners.tr},
            {{nextX, 0, 0}, color, corners.br},
        };
        x = nextX;
    }
}

}
