#include "engine/2d/tilemap/TMXLayer.h"

#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"

#include <algorithm>

namespace cc {

TMXLayer* TMXLayer::create(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo)
{
    return cc::create<TMXLayer>(
        [&](TMXLayer& layer) { return layer.initWithTilesetInfo(tilesetInfo, layerInfo, mapInfo); });
}

bool TMXLayer::initWithTilesetInfo(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo)
{
    if (!layerInfo || !mapInfo) return false;
    removeAllChildren();   // the sprites of a former map
    const bool hasPicture = tilesetInfo && !tilesetInfo->sourceImage.empty();
    auto* texture = hasPicture ? TextureCache::getInstance()->addImage(tilesetInfo->sourceImage) : nullptr;
    const int noQuads = 1;   // this class doesn't use the atlas
    if (!initWithTexture(texture, noQuads)) return false;
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, true)));

    _tileSet = tilesetInfo;
    _layerName = layerInfo->name;
    _layerSize = layerInfo->layerSize;
    _tiles = layerInfo->tiles;
    _released = false;
    _tileOpacity = layerInfo->opacity;
    _properties = layerInfo->getProperties();
    _mapTileSize = mapInfo->getTileSize();
    _layerOrientation = mapInfo->getOrientation();

    const float scale = View::scale;
    setContentSize(Size(_layerSize.width * _mapTileSize.width, _layerSize.height * _mapTileSize.height) * (1 / scale));
    const Grid grid = getGrid();
    const Vec2 offset = _layerOrientation == TMXOrientationHex ? Vec2::ZERO : layerInfo->offset;
    const Vec2 pixels(layerInfo->pixelOffset.x, -layerInfo->pixelOffset.y);
    setPosition(grid.right * offset.x + grid.down * offset.y + pixels * (1 / scale));
    setCascadeOpacityEnabled(true);   // so that sprites look like the tiles around them
    setCascadeColorEnabled(true);
    return true;
}

void TMXLayer::setupTiles()
{
    if (auto* texture = getTexture()) {
        if (_tileSet) _tileSet->imageSize = texture->getContentSizeInPixels();
        texture->setAliasTexParameters();   // or the edges of tiles would show when the map is scaled
        if (_layerOrientation != TMXOrientationOrtho) texture->coverGaps();
    }

    const Value vertexZ = getProperty("cc_vertexz");
    _useAutomaticVertexZ = vertexZ.asString() == "automatic";
    _vertexZ = vertexZ.asInt();
    if (!_useAutomaticVertexZ) return;
    _alphaThreshold = getProperty("cc_alpha_func").asFloat();
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST));
}

std::string TMXLayer::getDescription() const
{
    return StringUtils::format(
        "<TMXLayer | tag = %d, size = %d,%d>", _tag, int(_layerSize.width), int(_layerSize.height));
}

// ---- tiles

// Limited by the number of tiles, because a script may have set a larger size.
int TMXLayer::getColumns() const { return int(std::fmax(0.0f, std::fmin(_layerSize.width, float(_tiles.size())))); }
int TMXLayer::getRows() const { return getColumns() ? int(_tiles.size() / getColumns()) : 0; }

/// Empty outside of the layer.
std::optional<std::size_t> TMXLayer::findCell(const Vec2& tileCoordinate) const
{
    const float x = std::floor(tileCoordinate.x), y = std::floor(tileCoordinate.y);
    const bool isInside = x >= 0 && y >= 0 && x < getColumns() && y < getRows();
    if (!isInside || _released) return {};
    return std::size_t(x) + std::size_t(y) * getColumns();
}

std::uint32_t TMXLayer::getTileGIDAt(const Vec2& tileCoordinate, TMXTileFlags* flags) const
{
    const auto cell = findCell(tileCoordinate);
    const std::uint32_t tile = cell ? _tiles[*cell] : 0;
    if (flags) *flags = tile & ~kTMXFlippedMask;
    return tile & kTMXFlippedMask;
}

void TMXLayer::setTileGID(std::uint32_t gid, const Vec2& tileCoordinate, TMXTileFlags flags)
{
    const auto cell = findCell(tileCoordinate);
    if (!cell) return;
    const std::uint32_t tile = gid & kTMXFlippedMask ? gid | flags : 0;
    const bool isOfLowerTileset = _tileSet && (gid & kTMXFlippedMask) < _tileSet->firstGid;
    if (!_tiles[*cell] && isOfLowerTileset) return;   // the layer can't show tiles of an earlier tileset
    const std::uint32_t turned = (tile ^ _tiles[*cell]) & ~kTMXFlippedMask;
    _tiles[*cell] = tile;
    const auto found = _sprites.empty() ? _sprites.end() : _sprites.find(*cell);
    if (found == _sprites.end()) return;
    Sprite& sprite = *found->second;
    if (!tile) return removeChild(&sprite);
    sprite.setTextureRect(getTextureRect(tile));
    if (turned) place(sprite, *cell);   // otherwise it stays where a script has moved it
}

Sprite* TMXLayer::getTileAt(const Vec2& tileCoordinate)
{
    const auto cell = findCell(tileCoordinate);
    if (!cell || !(_tiles[*cell] & kTMXFlippedMask)) return nullptr;
    Sprite*& sprite = _sprites[*cell];
    if (sprite) return sprite;
    sprite = Sprite::createWithTexture(getTexture(), getTextureRect(_tiles[*cell]));
    sprite->setOpacity(_tileOpacity);
    place(*sprite, *cell);
    attachChild(_children, sprite, int(*cell), int(*cell));
    return sprite;
}

/// Places the sprite exactly where its tile was drawn.
void TMXLayer::place(Sprite& sprite, std::size_t cell) const
{
    const int x = int(cell % getColumns()), y = int(cell / getColumns());
    const std::uint32_t tile = _tiles[cell];
    const bool horizontal = tile & kTMXTileHorizontalFlag, vertical = tile & kTMXTileVerticalFlag;
    const bool diagonal = tile & kTMXTileDiagonalFlag;
    const Size& size = sprite.getContentSize();
    const Vec2 position = getGrid().at(x, y);
    sprite.setAnchorPoint(diagonal ? Vec2::ANCHOR_MIDDLE : Vec2::ANCHOR_BOTTOM_LEFT);
    sprite.setPosition(diagonal ? position + Vec2(size.height / 2, size.width / 2) : position);
    sprite.setPositionZ(getVertexZ(x, y));
    sprite.setRotation(!diagonal ? 0 : horizontal ? 90 : 270);
    sprite.setFlippedX(diagonal ? horizontal == vertical : horizontal);
    sprite.setFlippedY(!diagonal && vertical);
}

void TMXLayer::addChild(Node* child, int, int)
{
    complain("The map layer " + _layerName + " accepts no " + (child ? child->getDescription() : "node") +
             ": add it to the map instead");
}

void TMXLayer::removeChild(Node* child, bool cleanup)
{
    auto found = child ? _sprites.find(child->getTag()) : _sprites.end();
    if (found == _sprites.end() || found->second != child)   // a script has given it another tag
        found = std::ranges::find_if(_sprites, [&](const auto& entry) { return entry.second == child; });
    if (found != _sprites.end()) {
        _tiles[found->first] = 0;
        _sprites.erase(found);
    }
    SpriteBatchNode::removeChild(child, cleanup);
}

void TMXLayer::removeAllChildrenWithCleanup(bool cleanup)
{
    for (Node* child : Vector<Node*>(_children)) removeChild(child, cleanup);
}

Value TMXLayer::getProperty(const std::string& propertyName) const { return valueAt(_properties, propertyName); }

// ---- positions

TMXLayer::Grid TMXLayer::getGrid() const
{
    const float scale = View::scale;
    const float width = _mapTileSize.width / scale, height = _mapTileSize.height / scale;
    Grid grid{{0, (_layerSize.height - 1) * height}, {width, 0}, {0, -height}};
    if (_layerOrientation == TMXOrientationIso) {
        grid.origin.x = (_layerSize.width - 1) * width / 2;
        grid.right = {width / 2, -height / 2};
        grid.down = {-width / 2, -height / 2};
    } else if (_layerOrientation == TMXOrientationHex) {
        grid.right.x = width * 3 / 4;
        grid.oddColumnsLower = height / 2;
    }
    if (_tileSet) grid.largestTile = std::max(_tileSet->tileSize.width, _tileSet->tileSize.height) / scale;
    return grid;
}

Vec2 TMXLayer::Grid::at(float x, float y) const
{
    Vec2 position = origin + right * x + down * y;
    if (oddColumnsLower != 0 && std::fmod(std::trunc(x), 2.0f) == 1) position.y -= oddColumnsLower;
    return position;
}

Vec2 TMXLayer::getPositionAt(const Vec2& tileCoordinate) const
{
    return getGrid().at(tileCoordinate.x, tileCoordinate.y);
}

int TMXLayer::getVertexZ(int x, int y) const
{
    if (!_useAutomaticVertexZ) return _vertexZ;
    if (_layerOrientation == TMXOrientationIso) return x + y - int(_layerSize.width + _layerSize.height);
    return _layerOrientation == TMXOrientationOrtho ? y - int(_layerSize.height) : 0;
}

Rect TMXLayer::getTextureRect(std::uint32_t tile) const
{
    const Rect pixels = _tileSet ? _tileSet->getRectForGID(tile) : Rect::ZERO;
    const float scale = View::scale;
    return {pixels.origin * (1 / scale), pixels.size * (1 / scale)};
}

}
