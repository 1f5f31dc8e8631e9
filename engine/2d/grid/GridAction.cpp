#include "engine/2d/grid/GridAction.h"

#include "engine/2d/grid/NodeGrid.h"
#include "engine/base/Complaint.h"

namespace cc {

GridAction* GridAction::reverse() const
{
    auto* back = clone();
    back->_isReversed = !_isReversed;
    return back;
}

void GridAction::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    _grid = nullptr;
    auto* node = dynamic_cast<NodeGrid*>(target);
    if (!node) return complain("Only a cc.NodeGrid can run a grid effect, which distorts the children of that node");
    GridBase* current = node->getGrid();
    const bool isUsable = current && current->getGridSize() == _gridSize && fits(current);
    _grid = isUsable ? current : makeGrid();
    node->setGrid(_grid);
    if (!_grid) return;
    if (_grid->isActive() && _grid->getReuseGrid() > 0) _grid->reuse();
    else _grid->calculateVertexPoints();
    _grid->setActive(true);
}

void GridAction::stop()
{
    _grid = nullptr;
    ActionInterval::stop();
}

namespace {

GridBase* gridOf(Node* node)
{
    auto* grid = dynamic_cast<NodeGrid*>(node);
    return grid ? grid->getGrid() : nullptr;
}

}

void StopGrid::act()
{
    if (GridBase* grid = gridOf(_target)) grid->setActive(false);
}

void ReuseGrid::act()
{
    if (GridBase* grid = gridOf(_target)) grid->setReuseGrid(_times);
}

}
