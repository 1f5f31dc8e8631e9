#include "engine/2d/tilemap/TMXLayer.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Sight.h"
#include "engine/renderer/shader/GLProgram.h"
#include "engine/renderer/texture/Texture2D.h"

#include <algorithm>
#include <limits>

namespace cc {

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
    TileImages images;   // most tiles occur many times; this saves computing the same image again
    // Draw the tiles row by row, and each sprite in place of its tile.
    std::ptrdiff_t next = 0;
    const auto visitSpritesBefore = [&](std::ptrdiff_t cell) {
        for (; next < _children.size() && _children[next]->getLocalZOrder() < cell; ++next) {
            drawQuads(renderer, transform);
            visitSprite(_children[next], renderer, transform, transformUpdated);
        }
    };
    for (const std::size_t cell : _visibleCells) {
        visitSpritesBefore(cell);
        if (!_sprites.contains(cell)) appendQuad(grid, cell, color, images);
    }
    drawQuads(renderer, transform);
    visitSpritesBefore(std::numeric_limits<std::ptrdiff_t>::max());
}

/// Sets the threshold right before drawing, because layers with other thresholds share the shader program.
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

/// Divides the area into halves until a part is small or invisible. Rows are divided first, which keeps the cells in
/// drawing order.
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

/// Tests the box around the tiles, which may be larger than their cells.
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

/// The colour of tiles without a sprite.
Color4B TMXLayer::getTileColor() const
{
    const Color4B color(_displayedColor, _tileOpacity * _displayedOpacity / 255);
    return getTexture() && getTexture()->hasPremultipliedAlpha() ? premultiplied(color) : color;
}

void TMXLayer::appendQuad(const Grid& grid, std::size_t cell, const Color4B& color, TileImages& images)
{
    const std::uint32_t tile = _tiles[cell], gid = tile & kTMXFlippedMask;
    auto& image = images[gid % images.size()];
    if (!image || image->gid != gid) image.emplace(gid, *getTexture(), getTextureRect(gid));
    TextureCorners corners = image->corners;
    Size size = image->size;
    if (size == Size::ZERO) return;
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

    const std::size_t columns = getColumns();
    const int x = int(cell % columns), y = int(cell / columns);
    const Vec2 position = grid.at(x, y);
    const float z = getVertexZ(x, y);
    const auto corner = [&](float right, float up, const Tex2F& texture) {
        return V3F_C4B_T2F{{position.x + right, position.y + up, z}, color, texture};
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

/// Draws the sprite of a tile with the shader, the blend function and the global Z order of the layer.
void TMXLayer::visitSprite(Node* child, Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    auto* sprite = static_cast<Sprite*>(child);
    sprite->setGlobalZOrder(_globalZOrder);
    sprite->setGLProgramState(_glProgramState);
    sprite->setBlendFunc(_blendFunc);
    sprite->visit(renderer, transform, transformUpdated);
}

}
