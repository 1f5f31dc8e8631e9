#include "engine/2d/drawing/ClippingNode.h"

#include "engine/base/Log.h"
#include "engine/base/ScopedFlag.h"
#include "engine/renderer/StencilClip.h"
#include "engine/renderer/shader/GLProgramCache.h"

namespace cc {

namespace {

bool has(const GLProgram& program, const char* uniform) { return program.getUniformLocation(uniform) >= 0; }

/// The name of the program that draws like this one, but skips pixels whose alpha is too low.
const char* alphaTestNameFor(const GLProgram& program)
{
    if (has(program, GLProgram::UNIFORM_NAME_MVP_MATRIX)) return GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST;
    if (has(program, GLProgram::UNIFORM_NAME_SAMPLER1))
        return GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV_KTXA;
    return GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV;
}

/// Lets the node and its descendants skip pixels of their textures whose alpha is too low. Shapes without a texture
/// have no such pixels.
void testAlpha(Node* node)
{
    const auto* program = node->getGLProgram();
    if (program && !has(*program, GLProgram::UNIFORM_NAME_ALPHA_TEST_VALUE) &&
        has(*program, GLProgram::UNIFORM_NAME_SAMPLER0))
        node->setGLProgram(GLProgramCache::getInstance()->getGLProgram(alphaTestNameFor(*program)));
    node->forEachChild(testAlpha);
}

}

ClippingNode::~ClippingNode() { notifyStencil(&Node::cleanup); }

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
    if (stencil && isWithin(stencil)) return log("A clipping node can't have one of its parents as its stencil");
    if (_running) {
        if (!_isExitStarted) notifyStencil(&Node::onExitTransitionDidStart);
        notifyStencil(&Node::onExit);
    }
    _stencil = stencil;
    if (_running) notifyStencil(&Node::onEnter);
    if (_running && _isTransitionFinished) notifyStencil(&Node::onEnterTransitionDidFinish);
}

/// Calls a life cycle function of the stencil, unless the stencil has a parent that does this.
void ClippingNode::notifyStencil(void (Node::*event)())
{
    const ScopedFlag notifying(_isNotifyingStencil);
    // Stop the recursion: the stencil contains a clipping node whose stencil contains this node.
    if (notifying.wasSet()) return;
    const RefPtr stencil = _stencil;
    if (stencil && !stencil->getParent() && !isWithin(stencil)) (stencil->*event)();
}

void ClippingNode::onEnter()
{
    Node::onEnter();
    if (_running) notifyStencil(&Node::onEnter);
}

void ClippingNode::onEnterTransitionDidFinish()
{
    Node::onEnterTransitionDidFinish();
    notifyStencil(&Node::onEnterTransitionDidFinish);
}

void ClippingNode::onExitTransitionDidStart()
{
    notifyStencil(&Node::onExitTransitionDidStart);
    Node::onExitTransitionDidStart();
}

void ClippingNode::onExit()
{
    notifyStencil(&Node::onExit);
    Node::onExit();
}

void ClippingNode::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    StencilClip clip(renderer, _globalZOrder, {.inverted = _inverted, .alphaThreshold = _alphaThreshold});
    if (_stencil) {
        if (_alphaThreshold < 1) testAlpha(_stencil);
        // Pass this node's transform, because the stencil may also have a parent, or clip another node.
        _stencil->visit(transform);
    }
    clip.beginContent();
    Node::visitContent(renderer, transform, transformUpdated);
}

}
