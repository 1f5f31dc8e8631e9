#pragma once

#include "engine/2d/grid/Grid.h"
#include "engine/action/ActionInstant.h"

namespace cc {

/// Bends the grid of a NodeGrid. On other nodes it does nothing. What it shows last stays until a StopGrid.
class GridAction : public ActionInterval {
public:
    GridAction(float duration, const Size& gridSize) : _gridSize(gridSize) { initWithDuration(duration); }
    GridAction(const GridAction& other) : GridAction(other._duration, other._gridSize)
    {
        _isReversed = other._isReversed;
    }
    GridAction* clone() const override = 0;
    GridAction* reverse() const override;   // the same, back in time
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override
    {
        if (_grid) bend(_isReversed ? 1 - time : time);
    }

    virtual GridBase* getGrid() const { return _grid; }   // null while it doesn't run

protected:
    virtual GridBase* makeGrid() const = 0;
    virtual bool fits(GridBase* grid) const = 0;   // it is of the right kind
    virtual void bend(float time) = 0;

    Size _gridSize;
    RefPtr<GridBase> _grid;

private:
    bool _isReversed = false;
};

/// Base of the effects. Each says where a corner, or a tile, is at a time.
template<class Grid, class Part> class BendAction : public GridAction {
public:
    using GridAction::GridAction;
    Grid* getGrid() const override { return static_cast<Grid*>(_grid.get()); }

protected:
    GridBase* makeGrid() const override { return Grid::create(_gridSize); }
    bool fits(GridBase* grid) const override { return dynamic_cast<Grid*>(grid); }
    void bend(float time) override
    {
        getGrid()->bend([&](int x, int y, const Part& original) { return place(x, y, original, time); });
    }
    /// Given its column, its row and where it was at first.
    virtual Part place(int x, int y, const Part& original, float time) = 0;
};
using Grid3DAction = BendAction<Grid3D, Vec3>;
using TiledGrid3DAction = BendAction<TiledGrid3D, Tile>;

/// Shows the children of a NodeGrid as they are.
class StopGrid : public ActionInstant {
public:
    static StopGrid* create() { return autoreleased<StopGrid>(); }
    StopGrid* clone() const override { return create(); }

protected:
    void act() override;
};

/// Lets so many actions more begin with the grid as the last one has left it.
class ReuseGrid : public ActionInstant {
public:
    static ReuseGrid* create(int times) { return autoreleased<ReuseGrid>(times); }
    explicit ReuseGrid(int times) : _times(times) {}
    ReuseGrid* clone() const override { return create(_times); }

protected:
    void act() override;

private:
    int _times;
};

}
