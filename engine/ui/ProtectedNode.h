#pragma once

#include "engine/2d/node/Node.h"

namespace cc {

/// A node with a second list of children: its own parts, which stay when the others are removed. Among children of equal
/// Z order the parts lie below.
class ProtectedNode : public Node {
public:
    static ProtectedNode* create() { return createWithInit<ProtectedNode>(); }
    ~ProtectedNode() override;

    void addProtectedChild(Node* child);
    void addProtectedChild(Node* child, int localZOrder);
    virtual void addProtectedChild(Node* child, int localZOrder, int tag);
    Node* getProtectedChildByTag(int tag) const;
    void removeProtectedChild(Node* child, bool cleanup = true);
    void removeProtectedChildByTag(int tag, bool cleanup = true);
    void removeAllProtectedChildren() { removeAllProtectedChildrenWithCleanup(true); }
    void removeAllProtectedChildrenWithCleanup(bool cleanup);
    void reorderProtectedChild(Node* child, int localZOrder) { reorderChild(child, localZOrder); }
    void sortAllProtectedChildren() { sortByZOrder(_protectedChildren); }

    void removeChild(Node* child, bool cleanup = true) override;
    void sortAllChildren() override;
    void forEachChild(const std::function<void(Node*)>& function) const override;
    bool isDrawnBefore(const Node* a, const Node* b) const override;
    using Node::disableCascadeColor;

    /// Where pictures come with their alpha in a second texture, they need a program that knows it.
    static void useProgramOfPlatform(Node* picture);

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

    Vector<Node*> _protectedChildren;
};

}
