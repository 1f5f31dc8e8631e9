#include "engine/renderer/StencilClip.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Target.h"
#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace cc {

namespace {

/// What a stencil leaves where it is drawn.
struct Mark {
    GLuint planes, value;
} lastMark;   // what it clips follows at once

int depth = 0, deepest = 0;   // of clips within clips, now and ever
float visitedThreshold = 1;   // of the stencil that is being visited

/// Clips that lie in no other one are told apart by a number, so the buffer has to be cleared only once for many of them.
/// Each of the others has a plane, as many as that may take.
Mark takeMark(bool inverted)
{
    constexpr GLuint allPlanes = 0xFF;
    const GLuint numbered = allPlanes >> std::min(deepest, 8);
    if (numbered && !inverted && !GL::getTarget().usedPlanes) return {numbered, GL::takeStencilNumber(numbered)};
    const GLuint plane = GL::takeStencilPlane(~numbered);
    return {plane, plane};
}

/// Nodes keep the program that tests alpha, so it has to let all through where nobody asks for a test.
void setThreshold(float alphaThreshold)
{
    static bool isUsed = false;
    isUsed |= alphaThreshold < 1;
    if (!isUsed) return;
    for (auto* name :
        {GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST, GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV,
            GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV_KTXA}) {
        auto* program = GLProgramCache::getInstance()->getGLProgram(name);
        program->setUniformLocationWith1f(program->getUniformLocation(GLProgram::UNIFORM_NAME_ALPHA_TEST_VALUE),
            alphaThreshold < 1 ? alphaThreshold : -1);
    }
}

/// What is drawn now leaves a mark that no pixel had, and is not seen.
void beginStencil(bool inverted, float alphaThreshold)
{
    const Mark mark = takeMark(inverted);
    GL::Target target = GL::getTarget();
    target.stencilTest = true;
    target.stencil = {
        .function = GL_NEVER, .reference = mark.value, .valueMask = 0, .fail = GL_REPLACE, .writeMask = mark.planes};
    target.colorMask = {};
    target.depthMask = false;
    GL::set(target);
    setThreshold(alphaThreshold);
}

void endStencil(float outerThreshold)
{
    setThreshold(outerThreshold);
    const auto& stencil = GL::getTarget().stencil;
    lastMark = {stencil.writeMask, stencil.reference};
}

/// What is drawn now goes where it went before the stencil, also if that is the stencil of another clip, but only where
/// its mark is, or where it is not.
void beginClipped(bool inverted)
{
    GL::Target target = GL::getTarget();
    if (!target.stencilTest) target.stencil = {.valueMask = 0, .writeMask = 0};
    target.stencilTest = true;
    target.usedPlanes |= lastMark.planes;
    target.stencil.function = GL_EQUAL;
    target.stencil.reference |= inverted ? 0 : lastMark.value;
    target.stencil.valueMask |= lastMark.planes;
    target.stencil.fail = GL_KEEP;
    target.stencil.pass = GL_REPLACE;
    GL::set(target);
}

}

StencilClip::StencilClip(Renderer* renderer, float globalZOrder, const Options& options)
    : _renderer(renderer), _outerThreshold(std::exchange(visitedThreshold, options.alphaThreshold))
{
    deepest = std::max(deepest, ++depth);
    _renderer->pushGroup({
        .globalOrder = globalZOrder,
        .begin = [inverted = options.inverted] { beginClipped(inverted); },
        .clipKind = options.inverted ? 0 : std::bit_cast<std::uint32_t>(options.alphaThreshold) + 1,
    });
    _renderer->pushGroup({
        .begin = [options] { beginStencil(options.inverted, options.alphaThreshold); },
        .end = [outer = _outerThreshold] { endStencil(outer); },
        .isStencil = true,
    });
}

void StencilClip::beginContent()
{
    visitedThreshold = _outerThreshold;
    _renderer->popGroup();
}

StencilClip::~StencilClip()
{
    _renderer->popGroup();
    --depth;
}

}
