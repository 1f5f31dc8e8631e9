#pragma once

#include "engine/2d/grid/Grid.h"
#include "engine/scene/action/ActionInstant.h"

namespace cc {

/// Base class of grid effects, which distort the children of a NodeGrid. On other nodes they do nothing. The result
/// stays until a StopGrid action runs.
class GridAction : public ActionInterval {
public:
    GridAction(float duration, const Size& gridSize) : _gridSize(gridSize) { initWithDuration(duration); }
    GridAction(const GridAction& other) : GridAction(other._duration, other._gridSize)
    {
        _isReversed = other._isReversed;
    }
    GridAction* clone() const override = 0;
    GridAction* reverse() const override;   // the same effect backwards
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override
    {
        if (_grid) bend(_isReversed ? 1 - time : time);
    }

    virtual GridBase* getGrid() const { return _grid; }   // null while the action isn't running

protected:
    virtual GridBase* makeGrid() const = 0;
    virtual bool fits(GridBase* grid) const = 0;   // whether the effect can use this grid
    virtual void bend(float time) = 0;

    Size _gridSize;
    RefPtr<GridBase> _grid;

private:
    bool _isReversed = false;
};

/// Base class of effects that compute the position of each corner, or of each tile.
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
    /// Returns the position of the part in column `x` and row `y`. The time is from 0 to 1.
    virtual Part place(int x, int y, const Part& original, float time) = 0;
};
using Grid3DAction = BendAction<Grid3D, Vec3>;
using TiledGrid3DAction = BendAction<TiledGrid3D, Tile>;

/// Ends the effects on a NodeGrid, so that its children are no longer distorted.
class StopGrid : public ActionInstant {
public:
    static StopGrid* create() { return autoreleased<StopGrid>(); }
    StopGrid* clone() const override { return create(); }

protected:
    void act() override;
};

/// Lets the next effects start with the current shape of the grid, instead of a flat grid. `times` is the number of
/// these effects.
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
