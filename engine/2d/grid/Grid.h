#pragma once

#include "engine/2d/drawing/RenderTexture.h"
#include "engine/renderer/Vertex.h"

#include <vector>

namespace cc {

/// The corners of a grid cell.
struct Tile {
    Vec3 bl, br, tl, tr;
};

/// Shows an image of the window on a grid of cells. A NodeGrid draws its children into this image, and a GridAction
/// distorts the grid.
class GridBase : public Ref {
public:
    /// With a texture, the image is copied into this texture and shown from there. Null if the grid has no cells, or
    /// more than 65,536.
    static GridBase* create(const Size& gridSize, Texture2D* texture = nullptr, bool flipped = false)
    {
        return make<GridBase>(gridSize, texture, flipped);
    }
    bool initWithSize(const Size& gridSize, Texture2D* texture = nullptr, bool flipped = false);

    void beforeDraw();
    void afterDraw(Node* target);   // shows the grid at the global Z order of the target
    void blit();
    void set2DProjection();   // later drawing has no perspective

    bool isActive() const { return _active; }
    void setActive(bool active);
    /// Number of further actions that start with the current shape of the grid.
    int getReuseGrid() const { return _reuseGrid; }
    void setReuseGrid(int times) { _reuseGrid = times; }
    virtual void reuse() {}
    virtual void calculateVertexPoints() {}   // makes the grid flat again

    const Size& getGridSize() const { return _gridSize; }   // in cells
    void setGridSize(const Size& gridSize);
    const Vec2& getStep() const { return _step; }   // the size of a cell, in points
    void setStep(const Vec2& step);
    bool isTextureFlipped() const { return _textureFlipped; }   // whether the texture's first row is the top row
    void setTextureFlipped(bool flipped) { _textureFlipped = flipped; }

protected:
    template<class T> static T* make(const Size& gridSize, Texture2D* texture, bool flipped)
    {
        return cc::create<T>([&](T& grid) { return grid.initWithSize(gridSize, texture, flipped); });
    }
    int columns() const { return int(_gridSize.width); }
    int rows() const { return int(_gridSize.height); }
    void getFlat(int x, int y, Vec3& corner) const;
    void getFlat(int x, int y, Tile& tile) const;
    virtual Tile tileAt(int x, int y) const;   // the corners of a cell as they are drawn

private:
    V3F_C4B_T2F_Quad quadAt(int x, int y) const;

    Size _gridSize;
    Vec2 _step;
    bool _active = false;
    bool _textureFlipped = false;
    int _reuseGrid = 0;
    float _globalZOrder = 0;
    RefPtr<RenderTexture> _picture;   // null while the grid isn't active
    RefPtr<Texture2D> _texture;       // the texture that was passed to create, or null

    // Computed in each frame. They are members only to keep their memory.
    std::vector<std::pair<float, int>> _drawingOrder;   // depth and index of each cell, the most distant first
    std::vector<V3F_C4B_T2F_Quad> _quads;
};

/// A grid whose parts can be moved: either the corners that neighbouring cells share, or separate tiles.
template<class Part> class BentGrid : public GridBase {
public:
    /// Moves each part to the result of `place`, which gets the part's column, row and original position.
    template<class Place> void bend(const Place& place)
    {
        for (int y = 0, i = 0; y < partRows(); ++y)
            for (int x = 0; x < partColumns(); ++x, ++i) _parts[i] = place(x, y, _originals[i]);
    }
    /// Null outside of the grid.
    Part* find(const Vec2& position)
    {
        const auto [x, y] = position;
        const bool exists = x >= 0 && x < partColumns() && y >= 0 && y < partRows();
        return exists ? &_parts[indexOf(x, y)] : nullptr;
    }
    const Part& getOriginal(int x, int y) const { return _originals[indexOf(x, y)]; }

    void reuse() override
    {
        if (getReuseGrid() <= 0) return;
        setReuseGrid(getReuseGrid() - 1);
        _originals = _parts;
    }
    void calculateVertexPoints() override
    {
        _parts.resize(partColumns() * partRows());
        for (int y = 0; y < partRows(); ++y)
            for (int x = 0; x < partColumns(); ++x) getFlat(x, y, _parts[indexOf(x, y)]);
        _originals = _parts;
    }

protected:
    const Part& getPart(int x, int y) const { return _parts[indexOf(x, y)]; }

private:
    static constexpr int border = std::is_same_v<Part, Vec3>;   // rows and columns have one more corner than cells
    int partColumns() const { return columns() + border; }
    int partRows() const { return rows() + border; }
    int indexOf(int x, int y) const { return y * partColumns() + x; }

    std::vector<Part> _parts, _originals;
};

class Grid3D : public BentGrid<Vec3> {
public:
    static Grid3D* create(const Size& gridSize, Texture2D* texture = nullptr, bool flipped = false)
    {
        return make<Grid3D>(gridSize, texture, flipped);
    }

protected:
    Tile tileAt(int x, int y) const override
    {
        return {getPart(x, y), getPart(x + 1, y), getPart(x, y + 1), getPart(x + 1, y + 1)};
    }
};

class TiledGrid3D : public BentGrid<Tile> {
public:
    static TiledGrid3D* create(const Size& gridSize, Texture2D* texture = nullptr, bool flipped = false)
    {
        return make<TiledGrid3D>(gridSize, texture, flipped);
    }

protected:
    Tile tileAt(int x, int y) const override { return getPart(x, y); }
};

}
