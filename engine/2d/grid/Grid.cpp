#include "engine/2d/grid/Grid.h"

#include "engine/2d/grid/WindowPicture.h"
#include "engine/base/Log.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/director/Director.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace cc {

namespace {

constexpr float maxCells = 1 << 16;

bool isGridSize(const Size& size)
{
    const bool isUsable = size.width >= 1 && size.height >= 1 && size.width * size.height <= maxCells;
    if (!isUsable) log("A grid of %g x %g cells can't be made", size.width, size.height);
    return isUsable;
}

float depthOf(const Tile& tile)
{
    const float sum = tile.bl.z + tile.br.z + tile.tl.z + tile.tr.z;
    return std::isnan(sum) ? 0 : sum;   // NaN can't be sorted
}

}

bool GridBase::initWithSize(const Size& gridSize, Texture2D* texture, bool flipped)
{
    if (!isGridSize(gridSize)) return false;
    _texture = texture;
    _textureFlipped = flipped;
    setGridSize(gridSize);
    return true;
}

void GridBase::beforeDraw()
{
    if (!_picture) _picture = createWindowPicture();
    if (!_picture) return;
    // Use the projection of the window, even while the window is drawn into another texture.
    auto* director = Director::getInstance();
    View::matrices.push(MATRIX_STACK_PROJECTION);
    director->setProjection(director->getProjection());
    _picture->beginWithClear(0, 0, 0, 0, 1, 0);
}

void GridBase::afterDraw(Node* target)
{
    if (!_picture) return;
    auto* renderer = Renderer::getInstance();
    if (_texture) {
        const auto copy = [texture = _texture] {
            GL::bindTexture2D(texture->getName());
            glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, texture->getPixelsWide(), texture->getPixelsHigh());
        };
        renderer->addCommand({.globalOrder = std::numeric_limits<float>::max(), .func = copy});
    }
    _picture->end();
    View::matrices.pop(MATRIX_STACK_PROJECTION);
    _globalZOrder = target ? target->getGlobalZOrder() : 0;
    blit();
}

void GridBase::setActive(bool active)
{
    _active = active;
    if (!active) _picture = nullptr;   // frees the texture, which is as large as the window
}

void GridBase::blit()
{
    if (!_picture) return;
    _drawingOrder.clear();
    for (int y = 0; y < rows(); ++y)
        for (int x = 0; x < columns(); ++x) _drawingOrder.emplace_back(depthOf(tileAt(x, y)), y * columns() + x);
    std::ranges::sort(_drawingOrder);   // from back to front, so that nearer cells cover the others
    _quads.clear();
    for (const auto& [depth, cell] : _drawingOrder) _quads.push_back(quadAt(cell % columns(), cell / columns()));
    Renderer::getInstance()->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = _texture ? _texture.get() : _picture->getSprite()->getTexture(),
        .glProgramState = _picture->getSprite()->getGLProgramState(),
        .blendFunc = BlendFunc::ALPHA_PREMULTIPLIED,
        .quads = _quads,
        .modelView = Mat4::IDENTITY,
    });
}

void GridBase::set2DProjection()
{
    const Size& window = View::size;
    Mat4 flat;
    Mat4::createOrthographicOffCenter(0, window.width, 0, window.height, -1024, 1024, &flat);
    View::matrices.load(MATRIX_STACK_PROJECTION, flat);
}

void GridBase::setGridSize(const Size& gridSize)
{
    if (!isGridSize(gridSize)) return;
    const Size& window = View::size;
    _gridSize = {std::floor(gridSize.width), std::floor(gridSize.height)};
    setStep({window.width / _gridSize.width, window.height / _gridSize.height});
}

void GridBase::setStep(const Vec2& step)
{
    _step = step;
    calculateVertexPoints();
}

void GridBase::getFlat(int x, int y, Vec3& corner) const { corner = {x * _step.x, y * _step.y, 0}; }

void GridBase::getFlat(int x, int y, Tile& tile) const
{
    getFlat(x, y, tile.bl);
    getFlat(x + 1, y, tile.br);
    getFlat(x, y + 1, tile.tl);
    getFlat(x + 1, y + 1, tile.tr);
}

Tile GridBase::tileAt(int x, int y) const
{
    Tile tile;
    getFlat(x, y, tile);
    return tile;
}

V3F_C4B_T2F_Quad GridBase::quadAt(int x, int y) const
{
    const Tile tile = tileAt(x, y);
    const float left = x / _gridSize.width, right = (x + 1) / _gridSize.width;
    float bottom = y / _gridSize.height, top = (y + 1) / _gridSize.height;
    if (_textureFlipped) {
        bottom = 1 - bottom;
        top = 1 - top;
    }
    return {
        .tl = {tile.tl, Color4B::WHITE, {left, top}},
        .bl = {tile.bl, Color4B::WHITE, {left, bottom}},
        .tr = {tile.tr, Color4B::WHITE, {right, top}},
        .br = {tile.br, Color4B::WHITE, {right, bottom}},
    };
}

}
