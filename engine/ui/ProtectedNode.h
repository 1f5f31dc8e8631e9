#pragma once

#include "engine/scene/node/Node.h"

namespace cc {

/// A node with a second list of children, for its internal parts. `removeAllChildren` doesn't remove these. The drawing
/// order is: children with a negative Z order, parts with a negative Z order, the node itself, the other parts, the
/// other children.
class ProtectedNode : public Node {
public:
    static ProtectedNode* create() { return createWithInit<ProtectedNode>(); }
    ~ProtectedNode() override;

    void addProtectedChild(Node* child);
    void addProtectedChild(Node* child, int localZOrder);
    virtual void addProtectedChild(Node* child, int localZOrder, int tag);
    Node* getProtectedChildByTag(int tag) const;
    void removeProtectedChild(Node* child, bool cleanup = true);    // `cleanup` as in removeFromParent
    void removeProtectedChildByTag(int tag, bool cleanup = true);   // `cleanup` as in removeFromParent
    void removeAllProtectedChildren() { removeAllProtectedChildrenWithCleanup(true); }
    void removeAllProtectedChildrenWithCleanup(bool cleanup);   // `cleanup` as in removeFromParent
    void reorderProtectedChild(Node* child, int localZOrder) { reorderChild(child, localZOrder); }
    void sortAllProtectedChildren() { sortByZOrder(_protectedChildren); }

    void removeChild(Node* child, bool cleanup = true) override;
    void sortAllChildren() override;
    void forEachChild(const std::function<void(Node*)>& function) const override;
    bool isDrawnBefore(const Node* a, const Node* b) const override;
    using Node::disableCascadeColor;

    /// On platforms that store the alpha channel of images in a second texture, sets the shader that combines both.
    static void useProgramOfPlatform(Node* picture);

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

    Vector<Node*> _protectedChildren;
};

}
