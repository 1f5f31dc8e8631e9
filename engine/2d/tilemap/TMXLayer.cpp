#include "engine/2d/tilemap/TMXLayer.h"

#include "engine/2d/sprite/TextureCorners.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Sight.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"

#include <algorithm>
#include <limits>

namespace cc {

TMXLayer* TMXLayer::create(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo)
{
    return cc::create<TMXLayer>(
        [&](TMXLayer& layer) { return layer.initWithTilesetInfo(tilesetInfo, layerInfo, mapInfo); });
}

bool TMXLayer::initWithTilesetInfo(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo)
{
    if (!layerInfo || !mapInfo) return false;
    removeAllChildren();   // of another map
    const bool hasPicture = tilesetInfo && !tilesetInfo->sourceImage.empty();
    auto* texture = hasPicture ? TextureCache::getInstance()->addImage(tilesetInfo->sourceImage) : nullptr;
    const int noQuads = 1;   // it keeps none in the atlas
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
    setCascadeOpacityEnabled(true);   // sprites look like the tiles around them
    setCascadeColorEnabled(true);
    return true;
}

void TMXLayer::setupTiles()
{
    if (auto* texture = getTexture()) {
        if (_tileSet) _tileSet->imageSize = texture->getContentSizeInPixels();
        texture->setAliasTexParameters();   // or the edges of tiles would show when the map is scaled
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

// As many as there are tiles for: a script may have set another size.
int TMXLayer::getColumns() const { return int(std::fmax(0.0f, std::fmin(_layerSize.width, float(_tiles.size())))); }
int TMXLayer::getRows() const { return getColumns() ? int(_tiles.size() / getColumns()) : 0; }

/// None outside of the layer.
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
    if (!_tiles[*cell] && isOfLowerTileset) return;   // it couldn't be shown
    const std::uint32_t turned = (tile ^ std::exchange(_tiles[*cell], tile)) & ~kTMXFlippedMask;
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

/// Puts the sprite where its tile was drawn.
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

// ---- places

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
    Vec2 place = origin + right * x + down * y;
    if (oddColumnsLower != 0 && std::fmod(std::trunc(x), 2.0f) == 1) place.y -= oddColumnsLower;
    return place;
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

// ---- drawing

void TMXLayer::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    sortAllChildren();
    if (_useAutomaticVertexZ) useAlphaThreshold(renderer);
    const Grid grid = getGrid();
    _visibleCells.clear();
    if (getTexture() && _mapTileSize.width > 0 && _mapTileSize.height > 0) {
        const Sight sight(View::matrices.top(MATRIX_STACK_PROJECTION) * transform);
        collectVisible(sight, grid, {0, 0, getColumns(), getRows()});
    }

    const Color4B color = getTileColor();
    // Row by row, and a sprite when the turn of its tile comes.
    std::ptrdiff_t next = 0;
    const auto visitSpritesBefore = [&](std::ptrdiff_t cell) {
        for (; next < _children.size() && _children[next]->getLocalZOrder() < cell; ++next) {
            drawQuads(renderer, transform);
            visitSprite(_children[next], renderer, transform, transformUpdated);
        }
    };
    for (const std::size_t cell : _visibleCells) {
        visitSpritesBefore(cell);
        if (!_sprites.contains(cell)) appendQuad(grid, cell, color);
    }
    drawQuads(renderer, transform);
    visitSpritesBefore(std::numeric_limits<std::ptrdiff_t>::max());
}

/// The program is shared with other layers, which may have other thresholds.
void TMXLayer::useAlphaThreshold(Renderer* renderer) const
{
    renderer->addCommand(CustomCommand{
        .globalOrder = _globalZOrder,
        .owner = getGLProgram(),
        .func =
            [program = getGLProgram(), threshold = _alphaThreshold] {
                program->use();
                program->setUniformLocationWith1f(
                    program->getUniformLocation(GLProgram::UNIFORM_NAME_ALPHA_TEST_VALUE), threshold);
            },
    });
}

/// Halves the cells until what is left is small or out of sight: by rows first, which keeps them in order.
void TMXLayer::collectVisible(const Sight& sight, const Grid& grid, const Cells& cells)
{
    const int columns = cells.right - cells.left, rows = cells.bottom - cells.top;
    if (columns < 1 || rows < 1 || !isInSight(sight, grid, cells)) return;
    constexpr int fewColumns = 16;
    const auto collect = [&](const Cells& part) { collectVisible(sight, grid, part); };
    if (rows > 1) {
        const int middle = cells.top + rows / 2;
        collect({cells.left, cells.top, cells.right, middle});
        collect({cells.left, middle, cells.right, cells.bottom});
    } else if (columns > fewColumns) {
        const int middle = cells.left + columns / 2;
        collect({cells.left, cells.top, middle, cells.bottom});
        collect({middle, cells.top, cells.right, cells.bottom});
    } else {
        const std::size_t row = std::size_t(cells.top) * getColumns();
        for (std::size_t cell = row + cells.left; cell < row + cells.right; ++cell)
            if (_tiles[cell]) _visibleCells.push_back(cell);
    }
}

/// Goes by the box around all their tiles, which may be larger than the cells.
bool TMXLayer::isInSight(const Sight& sight, const Grid& grid, const Cells& cells) const
{
    const Vec2 corner = grid.origin + grid.right * cells.left + grid.down * cells.top;
    const Vec2 right = grid.right * (cells.right - cells.left - 1), down = grid.down * (cells.bottom - cells.top - 1);
    const float left = corner.x + std::min(right.x, 0.0f) + std::min(down.x, 0.0f);
    const float bottom = corner.y + std::min(right.y, 0.0f) + std::min(down.y, 0.0f) - grid.oddColumnsLower;
    const Size size(std::fabs(right.x) + std::fabs(down.x) + grid.largestTile,
        std::fabs(right.y) + std::fabs(down.y) + grid.largestTile + grid.oddColumnsLower);
    const float back = getVertexZ(cells.left, cells.top), front = getVertexZ(cells.right - 1, cells.bottom - 1);
    return sight.reaches({left, bottom, back}, {left + size.width, bottom + size.height, front});
}

/// Of a tile that has no sprite.
Color4B TMXLayer::getTileColor() const
{
    Color4B color(_displayedColor);
    color.a = _tileOpacity * _displayedOpacity / 255;
    if (getTexture() && getTexture()->hasPremultipliedAlpha())
        for (std::uint8_t* part : {&color.r, &color.g, &color.b}) *part = *part * color.a / 255;
    return color;
}

void TMXLayer::appendQuad(const Grid& grid, std::size_t cell, const Color4B& color)
{
    const std::uint32_t tile = _tiles[cell];
    const Rect rect = getTextureRect(tile);
    if (rect == Rect::ZERO) return;
    TextureCorners corners(*getTexture(), rect);
    Size size = rect.size;
    if (tile & kTMXTileDiagonalFlag) {
        std::swap(corners.tr, corners.bl);
        std::swap(size.width, size.height);
    }
    if (tile & kTMXTileHorizontalFlag) {
        std::swap(corners.tl, corners.tr);
        std::swap(corners.bl, corners.br);
    }
    if (tile & kTMXTileVerticalFlag) {
        std::swap(corners.tl, corners.bl);
        std::swap(corners.tr, corners.br);
    }

    const int x = int(cell % getColumns()), y = int(cell / getColumns());
    const Vec2 place = grid.at(x, y);
    const float z = getVertexZ(x, y);
    const auto corner = [&](float right, float up, const Tex2F& texture) {
        return V3F_C4B_T2F{{place.x + right, place.y + up, z}, color, texture};
    };
    _quads.push_back({
        corner(0, size.height, corners.tl),
        corner(0, 0, corners.bl),
        corner(size.width, size.height, corners.tr),
        corner(size.width, 0, corners.br),
    });
}

void TMXLayer::drawQuads(Renderer* renderer, const Mat4& transform)
{
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = getTexture(),
        .glProgramState = _glProgramState,
        .blendFunc = _blendFunc,
        .quads = _quads,
        .modelView = transform,
    });
    _quads.clear();
}

/// It looks as if it were still a part of the layer.
void TMXLayer::visitSprite(Node* child, Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    auto* sprite = static_cast<Sprite*>(child);
    sprite->setGlobalZOrder(_globalZOrder);
    sprite->setGLProgramState(_glProgramState);
    sprite->setBlendFunc(_blendFunc);
    sprite->visit(renderer, transform, transformUpdated);
}

}
