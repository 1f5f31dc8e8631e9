#include "engine/2d/tilemap/TileMapAtlas.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/scene/sprite/TextureCorners.h"

namespace cc {

TileMapAtlas* TileMapAtlas::create(const std::string& tile, const std::string& mapFile, int tileWidth, int tileHeight)
{
    return cc::create<TileMapAtlas>(
        [&](TileMapAtlas& map) { return map.initWithTileFile(tile, mapFile, tileWidth, tileHeight); });
}

bool TileMapAtlas::initWithTileFile(const std::string& tile, const std::string& mapFile, int tileWidth, int tileHeight)
{
    auto map = tgaLoad(FileUtils::getInstance()->fullPathForFilename(mapFile));
    if (!map) return false;
    if (map->format != PixelFormat::RGB888 && map->format != PixelFormat::RGBA8888) {
        log("%s: a tile map needs 24 or 32 bits per pixel", mapFile.c_str());
        return false;
    }
    if (!AtlasNode::initWithTileFile(tile, tileWidth, tileHeight, 0)) return false;
    _map = std::move(*map);
    _released = false;
    if (!makeRoomForTiles()) return false;
    setContentSize(Size(_map.width * tileWidth, _map.height * tileHeight));
    updateAtlasValues();
    return true;
}

/// The red, green and blue values at a position. Null outside of the map.
std::uint8_t* TileMapAtlas::findCell(const Vec2& position) const
{
    const float x = std::floor(position.x), y = std::floor(position.y);
    const bool isInside = x >= 0 && y >= 0 && x < _map.width && y < _map.height;
    return isInside && !_released ? getCell(int(x), int(y)) : nullptr;
}

std::uint8_t* TileMapAtlas::getCell(int x, int y) const
{
    const int size = _map.format == PixelFormat::RGB888 ? 3 : 4;
    return _map.pixels.getBytes() + (std::ptrdiff_t(y) * _map.width + x) * size;
}

Color3B TileMapAtlas::getTileAt(const Vec2& position) const
{
    const auto* cell = findCell(position);
    return cell ? Color3B(cell[0], cell[1], cell[2]) : Color3B::BLACK;
}

void TileMapAtlas::setTile(const Color3B& tile, const Vec2& position)
{
    auto* cell = findCell(position);
    if (!cell || cell[0] == 0) return;
    cell[0] = tile.r;
    cell[1] = tile.g;
    cell[2] = tile.b;
    _quadsDirty = true;
}

void TileMapAtlas::updateAtlasValues()
{
    if (!getTexture()) return;
    _quadsDirty = false;
    _quadsToDraw = 0;
    if (!makeRoomForTiles()) return;   // a script may have set another atlas
    const Color4B color(_displayedColor, _displayedOpacity);
    const float width = _itemWidth, height = _itemHeight;
    auto* quads = _textureAtlas->getQuads();
    forEachTile([&](int x, int y, int tile) {
        if (tile >= _itemsPerRow * _itemsPerColumn) return;   // the texture has no such tile
        const float column = tile % _itemsPerRow, row = tile / _itemsPerRow;
        const TextureCorners corners(*getTexture(), Rect(column * width, row * height, width, height));
        const float left = x * width, right = left + width, bottom = y * height, top = bottom + height;
        quads[_quadsToDraw++] = {
            {{left, top, 0}, color, corners.tl},
            {{left, bottom, 0}, color, corners.bl},
            {{right, top, 0}, color, corners.tr},
            {{right, bottom, 0}, color, corners.br},
        };
    });
}

bool TileMapAtlas::makeRoomForTiles()
{
    int tiles = 0;
    forEachTile([&](int, int, int) { ++tiles; });
    return tiles <= _textureAtlas->getCapacity() || _textureAtlas->resizeCapacity(tiles);
}

/// Calls the function with the position and the number of each tile, column by column.
template<class Function> void TileMapAtlas::forEachTile(Function&& function)
{
    for (int x = 0; x < _map.width; ++x)
        for (int y = 0; y < _map.height; ++y)
            if (const int tile = *getCell(x, y)) function(x, y, tile);
}

void TileMapAtlas::draw(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (_quadsDirty) updateAtlasValues();
    AtlasNode::draw(renderer, transform, transformUpdated);
}

}
