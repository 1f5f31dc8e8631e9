#include "engine/2d/grid/NodeGrid.h"

#include "engine/scene/node/keepUntilFrameEnds.h"

namespace cc {

void NodeGrid::cleanup()
{
    Node::cleanup();
    if (!_target || !isWithin(_target)) return;
    keepUntilFrameEnds(this);   // also keeps the target alive, whose cleanup is still running
    _target = nullptr;          // otherwise, the two nodes would keep each other alive
}

void NodeGrid::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (_isDrawing) return;   // this node is a part of its own target
    _isDrawing = true;
    const RefPtr grid(_grid && _grid->isActive() ? _grid : nullptr);
    if (grid) grid->beforeDraw();
    if (_target) _target->visit(renderer, transform, transformUpdated);
    Node::visitContent(renderer, transform, transformUpdated);
    if (grid) grid->afterDraw(this);
    _isDrawing = false;
}

}
