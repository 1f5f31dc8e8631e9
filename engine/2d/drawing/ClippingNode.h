#pragma once

#include "engine/2d/node/Node.h"

namespace cc {

/// Shows its children only where another node, the stencil, covers the screen. The stencil is no child, but it lives
/// and moves with this node.
class ClippingNode : public Node {
public:
    static ClippingNode* create() { return createWithInit<ClippingNode>(); }
    static ClippingNode* create(Node* stencil) { return createWithInit<ClippingNode>(stencil); }
    ~ClippingNode() override;
    bool init() override { return init(nullptr); }
    bool init(Node* stencil);

    void setStencil(Node* stencil);   // without one, it covers nothing
    Node* getStencil() const { return _stencil; }
    /// Below 1, only those pixels of the stencil's textures count whose alpha is above it.
    void setAlphaThreshold(float alphaThreshold) { _alphaThreshold = alphaThreshold; }
    float getAlphaThreshold() const { return _alphaThreshold; }
    void setInverted(bool inverted) { _inverted = inverted; }   // shows them where the stencil is not
    bool isInverted() const { return _inverted; }

    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExitTransitionDidStart() override;
    void onExit() override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    void tellStencil(void (Node::*event)());

    RefPtr<Node> _stencil;
    float _alphaThreshold = 1;
    bool _inverted = false;
    bool _isTellingStencil = false;
};

}
