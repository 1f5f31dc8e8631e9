#pragma once

#include "engine/base/WeakPtr.h"
#include "engine/scene/node/Node.h"

namespace ccs {

/// Draws consecutive armatures among its children as one group, at the global Z order of this node.
class BatchNode : public cc::Node {
public:
    static BatchNode* create();
    bool init() override;
    using Node::draw;
    void draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;

protected:
    void visitContent(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;
};

}
