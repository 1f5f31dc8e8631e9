#include "engine/ui/ProtectedNode.h"

#include "engine/scene/director/Director.h"

namespace cc {

ProtectedNode::~ProtectedNode()
{
    for (Node* child : _protectedChildren) child->setParent(nullptr);
}

// ---- protected children

void ProtectedNode::addProtectedChild(Node* child) { addProtectedChild(child, child ? child->getLocalZOrder() : 0); }

void ProtectedNode::addProtectedChild(Node* child, int localZOrder)
{
    addProtectedChild(child, localZOrder, child ? child->getTag() : INVALID_TAG);
}

void ProtectedNode::addProtectedChild(Node* child, int localZOrder, int tag)
{
    if (child) useProgramOfPlatform(child);
    attachChild(_protectedChildren, child, localZOrder, tag);
}

void ProtectedNode::useProgramOfPlatform(Node* picture)
{
    constexpr int platformWithPKM = 3;
    auto* director = Director::getInstance();
    auto* program = director->getPkmaShader();
    if (program && director->getSimulatePlatform() == platformWithPKM) picture->setGLProgram(program);
}

Node* ProtectedNode::getProtectedChildByTag(int tag) const
{
    for (Node* child : _protectedChildren)
        if (child->getTag() == tag) return child;
    return nullptr;
}

void ProtectedNode::removeProtectedChild(Node* child, bool cleanup) { detachChild(_protectedChildren, child, cleanup); }

void ProtectedNode::removeProtectedChildByTag(int tag, bool cleanup)
{
    removeProtectedChild(getProtectedChildByTag(tag), cleanup);
}

void ProtectedNode::removeAllProtectedChildrenWithCleanup(bool cleanup)
{
    detachAllChildren(_protectedChildren, cleanup);
}

// ---- both lists

void ProtectedNode::removeChild(Node* child, bool cleanup)
{
    // `removeFromParent` calls this function, also for a protected child.
    if (_protectedChildren.contains(child)) removeProtectedChild(child, cleanup);
    else Node::removeChild(child, cleanup);
}

void ProtectedNode::sortAllChildren()
{
    if (_reorderChildDirty) sortAllProtectedChildren();
    Node::sortAllChildren();
}

void ProtectedNode::forEachChild(const std::function<void(Node*)>& function) const
{
    Node::forEachChild(function);
    for (Node* child : _protectedChildren) function(child);
}

bool ProtectedNode::isDrawnBefore(const Node* a, const Node* b) const
{
    const auto layer = [this](const Node* child) {
        const bool isPart = std::ranges::count(_protectedChildren, child);
        if (child->getLocalZOrder() < 0) return isPart ? 1 : 0;
        return isPart ? 2 : 3;
    };
    const int layerA = layer(a), layerB = layer(b);
    return layerA != layerB ? layerA < layerB : Node::isDrawnBefore(a, b);
}

void ProtectedNode::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    sortAllChildren();
    const auto visitFrom = [&](const Vector<Node*>& children, std::ptrdiff_t& i, bool below) {
        for (; i < children.size() && (!below || children[i]->getLocalZOrder() < 0); ++i)
            children[i]->visit(renderer, transform, transformUpdated);
    };
    std::ptrdiff_t child = 0, part = 0;
    visitFrom(_children, child, true);
    visitFrom(_protectedChildren, part, true);
    draw(renderer, transform, transformUpdated);
    visitFrom(_protectedChildren, part, false);
    visitFrom(_children, child, false);
}

}
