#include "engine/renderer/StencilClip.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Target.h"
#include "engine/renderer/shader/GLProgramCache.h"

namespace cc {

namespace {

GLuint markedPlane = 0;   // by the stencil that was drawn last: what it clips follows at once

/// What is drawn now sets the bits of a plane that was empty, and is not seen.
void beginStencil(float alphaThreshold)
{
    const GLuint plane = GL::takeStencilPlane();
    GL::Target target = GL::getTarget();
    target.stencilTest = true;
    target.stencil = {.function = GL_NEVER, .reference = plane, .valueMask = 0, .fail = GL_REPLACE, .writeMask = plane};
    target.colorMask = {};
    target.depthMask = false;
    GL::set(target);
    if (alphaThreshold >= 1) return;
    for (auto* name :
        {GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST, GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV,
            GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV_KTXA}) {
        auto* program = GLProgramCache::getInstance()->getGLProgram(name);
        program->setUniformLocationWith1f(
            program->getUniformLocation(GLProgram::UNIFORM_NAME_ALPHA_TEST_VALUE), alphaThreshold);
    }
}

void endStencil() { markedPlane = GL::getTarget().stencil.writeMask; }

/// What is drawn now goes where it went before the stencil, also if that is the stencil of another clip, but only where
/// the plane is marked, or where it is not.
void beginClipped(bool inverted)
{
    GL::Target target = GL::getTarget();
    if (!target.stencilTest) target.stencil = {.valueMask = 0, .writeMask = 0};
    target.stencilTest = true;
    target.usedPlanes |= markedPlane;
    target.stencil.function = GL_EQUAL;
    target.stencil.reference |= inverted ? 0 : markedPlane;
    target.stencil.valueMask |= markedPlane;
    target.stencil.fail = GL_KEEP;
    target.stencil.pass = GL_REPLACE;
    GL::set(target);
}

}

StencilClip::StencilClip(Renderer* renderer, float globalZOrder, const Options& options)
    : _renderer(renderer), _globalZOrder(globalZOrder), _inverted(options.inverted)
{
    const auto begin = [threshold = options.alphaThreshold] { beginStencil(threshold); };
    _renderer->pushGroup({.globalOrder = globalZOrder, .begin = begin, .end = endStencil});
}

void StencilClip::beginContent()
{
    _renderer->popGroup();
    const auto begin = [inverted = _inverted] { beginClipped(inverted); };
    _renderer->pushGroup({.globalOrder = _globalZOrder, .begin = begin});
}

StencilClip::~StencilClip() { _renderer->popGroup(); }

}
