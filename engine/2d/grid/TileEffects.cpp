#include "engine/2d/grid/TileEffects.h"

#include "engine/math/View.h"

#include <algorithm>
#include <numeric>
#include <random>

namespace cc {

namespace {

Tile moved(const Tile& tile, const Vec3& offset)
{
    return {tile.bl + offset, tile.br + offset, tile.tl + offset, tile.tr + offset};
}
Tile moved(const Tile& tile, const Vec2& offset) { return moved(tile, Vec3(offset.x, offset.y, 0)); }

Vec3 between(const Vec3& a, const Vec3& b, float t) { return a + (b - a) * t; }

/// Moves two points towards each other: their new distance is `size` times the old one.
void pinch(Vec3& a, Vec3& b, float size)
{
    const Vec3 middle = between(a, b, 0.5f);
    a = between(middle, a, size);
    b = between(middle, b, size);
}

}

Tile ShakyTiles3D::place(int, int, const Tile& tile, float)
{
    return {shaken(tile.bl), shaken(tile.br), shaken(tile.tl), shaken(tile.tr)};
}

void ShatteredTiles3D::startWithTarget(Node* target)
{
    GridEffect::startWithTarget(target);
    _isBroken = false;
}

void ShatteredTiles3D::bend(float time)
{
    if (_isBroken) return;
    _isBroken = true;
    GridEffect::bend(time);
}

Tile ShatteredTiles3D::place(int, int, const Tile& tile, float)
{
    return {shaken(tile.bl), shaken(tile.br), shaken(tile.tl), shaken(tile.tr)};
}

Tile WavesTiles3D::place(int, int, const Tile& tile, float time)
{
    return moved(tile, Vec3(0, 0, swing(time, 0.01f * (tile.bl.x + tile.bl.y))));
}

Tile JumpTiles3D::place(int x, int y, const Tile& tile, float time)
{
    return moved(tile, Vec3(0, 0, swing(time, (x + y) % 2 ? std::numbers::pi_v<float> : 0)));
}

Tile SplitRows::place(int, int y, const Tile& tile, float time)
{
    const float distance = View::size.width * time;
    return moved(tile, Vec2(y % 2 ? distance : -distance, 0));
}

Tile SplitCols::place(int x, int, const Tile& tile, float time)
{
    const float distance = View::size.height * time;
    return moved(tile, Vec2(0, x % 2 ? distance : -distance));
}

void TileSwitch::set(const Vec2& position, float size)
{
    auto* grid = getGrid();
    if (Tile* tile = grid ? grid->find(position) : nullptr)
        *tile = shrunk(grid->getOriginal(position.x, position.y), size);
}

Tile TileSwitch::shrunk(const Tile& tile, float size) const
{
    Tile result = tile;
    pinch(result.bl, result.tr, size);
    pinch(result.br, result.tl, size);
    return result;
}

void TileShuffle::startWithTarget(Node* target)
{
    TileSwitch::startWithTarget(target);
    if (!getGrid()) return;
    const Size& size = getGrid()->getGridSize();
    _order.resize(size.width * size.height);
    std::iota(_order.begin(), _order.end(), 0);
    shuffle(_order);
}

void TileShuffle::shuffle(std::span<unsigned> array) const { std::ranges::shuffle(array, std::mt19937(_seed)); }

unsigned TileShuffle::orderOf(int x, int y) const
{
    const std::size_t index = y * int(getGrid()->getGridSize().width) + x;
    return index < _order.size() ? _order[index] : index;   // a script may have changed the grid
}

/// A new seed for each effect. The sequence is the same in each run of a game.
static unsigned nextSeed()
{
    static std::minstd_rand random;
    return random();
}

TurnOffTiles::TurnOffTiles(float duration, const Size& gridSize) : GridEffect(duration, gridSize, nextSeed()) {}

Tile TurnOffTiles::place(int x, int y, const Tile& tile, float time)
{
    const Size& size = getGrid()->getGridSize();
    return shrunk(tile, orderOf(x, y) < time * size.width * size.height ? 0 : 1);
}

Size ShuffleTiles::getDelta(const Size& position) const
{
    auto* grid = getGrid();
    if (!grid || !grid->find({position.width, position.height})) return {};
    const int columns = grid->getGridSize().width, index = orderOf(position.width, position.height);
    return {index % columns - position.width, index / columns - position.height};
}

void ShuffleTiles::placeTile(const Vec2& position, const Vec2& offset)
{
    auto* grid = getGrid();
    if (Tile* tile = grid ? grid->find(position) : nullptr)
        *tile = moved(grid->getOriginal(position.x, position.y), offset);
}

Tile ShuffleTiles::place(int x, int y, const Tile& tile, float time)
{
    const Vec2& step = getGrid()->getStep();
    const Size delta = getDelta(Size(x, y)) * time;
    return moved(tile, Vec2(delta.width * step.x, delta.height * step.y));
}

float FadeOutTRTiles::testFunc(const Size& position, float time) const
{
    constexpr float front = 0.3f;   // fraction of the grid that is shrinking at the same time
    const Size& size = _gridSize;
    const float turn =
        turnOf(position.width / std::max(1.0f, size.width - 1), position.height / std::max(1.0f, size.height - 1));
    return std::clamp((turn + front - (1 + front) * time) / front, 0.0f, 1.0f);
}

Tile FadeOutTRTiles::place(int x, int y, const Tile& tile, float time)
{
    return shrunk(tile, testFunc(Size(x, y), time));
}

Tile FadeOutUpTiles::shrunk(const Tile& tile, float size) const
{
    Tile result = tile;
    pinch(result.bl, result.tl, size);
    pinch(result.br, result.tr, size);
    return result;
}

}
