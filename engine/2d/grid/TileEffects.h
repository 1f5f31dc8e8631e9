#pragma once

#include "engine/2d/grid/GridEffect.h"

#include <span>
#include <vector>

namespace cc {

// Effects on a grid of separate tiles.

class ShakyTiles3D : public GridEffect<ShakyTiles3D, Shaking<TiledGrid3DAction>> {
public:
    using GridEffect::GridEffect;

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
};

/// Breaks the window into displaced tiles, which then stay as they are.
class ShatteredTiles3D : public GridEffect<ShatteredTiles3D, Shaking<TiledGrid3DAction>> {
public:
    using GridEffect::GridEffect;
    void startWithTarget(Node* target) override;

protected:
    void bend(float time) override;
    Tile place(int x, int y, const Tile& tile, float time) override;

private:
    bool _isBroken = false;
};

/// Moves the tiles in waves, towards the viewer and back.
class WavesTiles3D : public GridEffect<WavesTiles3D, Swinging<TiledGrid3DAction>> {
public:
    using GridEffect::GridEffect;

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
};

/// Each tile moves towards the viewer while its neighbours move away.
class JumpTiles3D : public GridEffect<JumpTiles3D, Swinging<TiledGrid3DAction>> {
public:
    using GridEffect::GridEffect;

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
};

/// Every other row leaves the window to the left, the rest to the right.
class SplitRows : public GridEffect<SplitRows, TiledGrid3DAction> {
public:
    SplitRows(float duration, unsigned rows) : GridEffect(duration, Size(1, rows)) {}

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
};

/// Every other column leaves the window downwards, the rest upwards.
class SplitCols : public GridEffect<SplitCols, TiledGrid3DAction> {
public:
    SplitCols(float duration, unsigned columns) : GridEffect(duration, Size(columns, 1)) {}

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
};

/// Base class of effects that hide tiles.
class TileSwitch : public TiledGrid3DAction {
public:
    using TiledGrid3DAction::TiledGrid3DAction;
    void turnOnTile(const Vec2& position) { set(position, 1); }
    void turnOffTile(const Vec2& position) { set(position, 0); }

protected:
    /// Scales a tile around its centre: 1 is the full size, 0 hides the tile.
    void set(const Vec2& position, float size);
    virtual Tile shrunk(const Tile& tile, float size) const;
};

/// Base class of effects with a random order of the tiles. The same seed gives the same order.
class TileShuffle : public TileSwitch {
public:
    TileShuffle(float duration, const Size& gridSize, unsigned seed) : TileSwitch(duration, gridSize), _seed(seed) {}
    void startWithTarget(Node* target) override;
    void shuffle(std::span<unsigned> array) const;

protected:
    unsigned orderOf(int x, int y) const;

private:
    unsigned _seed;
    std::vector<unsigned> _order;
};

/// Hides the tiles one by one, in random order.
class TurnOffTiles : public GridEffect<TurnOffTiles, TileShuffle> {
public:
    TurnOffTiles(float duration, const Size& gridSize);   // each effect gets a different order
    using GridEffect::GridEffect;

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
};

/// The tiles change places at random.
class ShuffleTiles : public GridEffect<ShuffleTiles, TileShuffle> {
public:
    using GridEffect::GridEffect;
    Size getDelta(const Size& position) const;                  // how far the tile moves in total, in tiles
    void placeTile(const Vec2& position, const Vec2& offset);   // moves the tile by this offset, in points

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
};

/// Tiles shrink to nothing: first in the lower left corner, last in the upper right one.
class FadeOutTRTiles : public GridEffect<FadeOutTRTiles, TileSwitch> {
public:
    using GridEffect::GridEffect;
    float testFunc(const Size& position, float time) const;   // the remaining size of a tile: 1 is the full size
    void transformTile(const Vec2& position, float size) { set(position, size); }

protected:
    Tile place(int x, int y, const Tile& tile, float time) override;
    /// When a tile starts to shrink: 0 for the first tile, 1 for the last.
    virtual float turnOf(float x, float y) const { return (x + y) / 2; }
};

/// Tiles shrink to nothing: first in the upper right corner, last in the lower left one.
class FadeOutBLTiles : public GridEffect<FadeOutBLTiles, FadeOutTRTiles> {
public:
    using GridEffect::GridEffect;

protected:
    float turnOf(float x, float y) const override { return 1 - (x + y) / 2; }
};

/// Rows close like blinds, from the bottom up.
class FadeOutUpTiles : public GridEffect<FadeOutUpTiles, FadeOutTRTiles> {
public:
    using GridEffect::GridEffect;

protected:
    float turnOf(float, float y) const override { return y; }
    Tile shrunk(const Tile& tile, float size) const override;
};

/// Rows close like blinds, from the top down.
class FadeOutDownTiles : public GridEffect<FadeOutDownTiles, FadeOutUpTiles> {
public:
    using GridEffect::GridEffect;

protected:
    float turnOf(float, float y) const override { return 1 - y; }
};

}
