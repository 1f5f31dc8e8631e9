#pragma once

#include "engine/scene/node/Node.h"

namespace cc {

/// Shows its children only where another node, the stencil, would be drawn. The stencil isn't a child, but it enters,
/// exits and moves with this node.
class ClippingNode : public Node {
public:
    static ClippingNode* create() { return createWithInit<ClippingNode>(); }
    static ClippingNode* create(Node* stencil) { return createWithInit<ClippingNode>(stencil); }
    ~ClippingNode() override;
    bool init() override { return init(nullptr); }
    bool init(Node* stencil);

    void setStencil(Node* stencil);   // without a stencil, the children are hidden
    Node* getStencil() const { return _stencil; }
    /// If below 1, the stencil consists only of pixels whose alpha in its textures is above this value.
    void setAlphaThreshold(float alphaThreshold) { _alphaThreshold = alphaThreshold; }
    float getAlphaThreshold() const { return _alphaThreshold; }
    void setInverted(bool inverted) { _inverted = inverted; }   // shows the children outside of the stencil instead
    bool isInverted() const { return _inverted; }

    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExitTransitionDidStart() override;
    void onExit() override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    void notifyStencil(void (Node::*event)());

    RefPtr<Node> _stencil;
    float _alphaThreshold = 1;
    bool _inverted = false;
    bool _isNotifyingStencil = false;
};

}
