#pragma once

#include "engine/2d/grid/Grid.h"

namespace cc {

/// Lets grid effects distort its children. Without an active effect, they are drawn as usual.
class NodeGrid : public Node {
public:
    static NodeGrid* create() { return createWithInit<NodeGrid>(); }

    /// Also draws this node, which isn't a child.
    void setTarget(Node* target) { _target = target; }
    GridBase* getGrid() const { return _grid; }
    void setGrid(GridBase* grid) { _grid = grid; }
    void cleanup() override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    RefPtr<Node> _target;
    RefPtr<GridBase> _grid;
    bool _isDrawing = false;
};

}
