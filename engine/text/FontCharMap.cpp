#include "engine/text/FontCharMap.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

std::optional<FontCharMap::Description> FontCharMap::read(const std::string& plistFile)
{
    auto* files = FileUtils::getInstance();
    ValueMap list = files->getValueMapFromFile(plistFile);
    const std::string texture = list["textureFilename"].asString();
    if (texture.empty()) {
        log("%s is no character map: textureFilename is missing", plistFile.c_str());
        return {};
    }
    const float scale = View::scale;
    return Description{
        .textureFilename = files->fullPathFromRelativeFile(texture, plistFile),
        .itemWidth = int(list["itemWidth"].asInt() / scale),
        .itemHeight = int(list["itemHeight"].asInt() / scale),
        .firstChar = list["firstChar"].asInt(),
    };
}

std::unique_ptr<FontCharMap> FontCharMap::create(const std::string& plistFile)
{
    const auto map = read(plistFile);
    return map ? create(map->textureFilename, map->itemWidth, map->itemHeight, map->firstChar) : nullptr;
}

std::unique_ptr<FontCharMap> FontCharMap::create(
    const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap)
{
    return create(TextureCache::getInstance()->addImage(charMapFile), itemWidth, itemHeight, startCharMap);
}

std::unique_ptr<FontCharMap> FontCharMap::create(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap)
{
    if (!texture) return nullptr;
    const float scale = View::scale;
    const Size size = texture->getContentSizeInPixels(), cell = Size(itemWidth, itemHeight) * scale;
    if (itemWidth < 1 || itemHeight < 1 || cell.width > size.width || cell.height > size.height) {
        log("%s is smaller than a letter of %d x %d", texture->getDescription().c_str(), itemWidth, itemHeight);
        return nullptr;
    }
    std::unique_ptr<FontCharMap> font(new FontCharMap(texture->getDescription(), Ink::PICTURE));
    font->_pages = {texture};
    font->_lineHeight = cell.height;
    font->_cellSize = cell;
    font->_columns = size.width / cell.width;
    font->_rows = size.height / cell.height;
    font->_startCharMap = startCharMap;
    return font;
}

bool FontCharMap::getGlyph(char32_t character, Glyph& glyph, GlyphPicture&)
{
    const int number = char16_t(character - _startCharMap);
    if (character > 0xFFFF || number >= _columns * _rows) return false;
    glyph.advance = _cellSize.width;
    glyph.cell = Rect(Vec2(number % _columns * _cellSize.width, number / _columns * _cellSize.height), _cellSize);
    return true;
}

}
