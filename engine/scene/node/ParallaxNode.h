#pragma once

#include "engine/scene/node/Node.h"

#include <optional>

namespace cc {

/// Gives a background depth. Each child follows the movement of this node at a ratio of its own.
class ParallaxNode : public Node {
public:
    static ParallaxNode* create() { return createWithInit<ParallaxNode>(); }

    using Node::addChild;
    void addChild(Node* child, int localZOrder, const Vec2& parallaxRatio, const Vec2& positionOffset);
    /// Only logs an error, because a child needs a ratio.
    void addChild(Node* child, int localZOrder, int tag) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;   // `cleanup` as in removeFromParent

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    struct PointObject {
        Node* child;
        Vec2 ratio, offset;

        void place(const Vec2& parallaxPosition) const;
    };
    Vec2 absolutePosition() const;

    std::vector<PointObject> _parallaxArray;
    std::optional<Vec2> _lastPosition;   // absolute, at the last visit; null if a child was added at another one since
};

}
