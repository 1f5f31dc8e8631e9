#include "engine/2d/ClippingNode.h"

#include "engine/base/Log.h"
#include "engine/renderer/StencilClip.h"
#include "engine/renderer/shader/GLProgramCache.h"

namespace cc {

namespace {

bool isInside(const Node* node, const Node* other)
{
    while (node && node != other) node = node->getParent();
    return node;
}

void setProgram(Node* node, GLProgram* program)
{
    node->setGLProgram(program);
    for (Node* child : node->getChildren()) setProgram(child, program);
}

}

ClippingNode::~ClippingNode() { tellStencil(&Node::cleanup); }

bool ClippingNode::init(Node* stencil)
{
    setStencil(stencil);
    _alphaThreshold = 1;
    _inverted = false;
    return true;
}

void ClippingNode::setStencil(Node* stencil)
{
    if (stencil == _stencil) return;
    if (stencil && isInside(this, stencil)) return log("A clipping node can't be clipped by what it lies in");
    if (_running) {
        tellStencil(&Node::onExitTransitionDidStart);
        tellStencil(&Node::onExit);
    }
    _stencil = stencil;
    if (_running) tellStencil(&Node::onEnter);
    if (_running && _isTransitionFinished) tellStencil(&Node::onEnterTransitionDidFinish);
}

/// The stencil lives with this node, unless it has a parent that sees to it.
void ClippingNode::tellStencil(void (Node::*event)())
{
    const RefPtr stencil = _stencil;
    if (stencil && !stencil->getParent() && !isInside(this, stencil)) (stencil->*event)();
}

void ClippingNode::onEnter()
{
    Node::onEnter();
    if (_running) tellStencil(&Node::onEnter);
}

void ClippingNode::onEnterTransitionDidFinish()
{
    Node::onEnterTransitionDidFinish();
    tellStencil(&Node::onEnterTransitionDidFinish);
}

void ClippingNode::onExitTransitionDidStart()
{
    tellStencil(&Node::onExitTransitionDidStart);
    Node::onExitTransitionDidStart();
}

void ClippingNode::onExit()
{
    tellStencil(&Node::onExit);
    Node::onExit();
}

void ClippingNode::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    StencilClip clip(renderer, _globalZOrder, {.inverted = _inverted, .alphaThreshold = _alphaThreshold});
    if (_stencil && !isInside(this, _stencil)) {
        if (_alphaThreshold < 1)
            setProgram(_stencil,
                GLProgramCache::getInstance()->getGLProgram(GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV));
        _stencil->visit(renderer, transform, transformUpdated);
    }
    clip.beginContent();
    Node::visitContent(renderer, transform, transformUpdated);
}

}
