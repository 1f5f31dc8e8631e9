#pragma once

#include "engine/2d/grid/Grid.h"

namespace cc {

/// Draws its children through a grid that a GridAction bends. Without an active one they are drawn as ever.
class NodeGrid : public Node {
public:
    static NodeGrid* create() { return createWithInit<NodeGrid>(); }

    /// Draws that node too, which is none of its children.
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
