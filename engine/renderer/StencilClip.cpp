#include "engine/renderer/StencilClip.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Target.h"
#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace cc {

namespace {

using Frame = StencilClip::Frame;

/// Chooses the stencil bits and the value that mark a clip. Clips that aren't nested share bits and get different
/// numbers, so many of them need only one clear. Each nested clip needs a plane (bit) of its own; as many planes are
/// reserved as the clips are deep.
void chooseMark(Frame& frame, bool inverted)
{
    constexpr GLuint allPlanes = 0xFF;
    const GLuint numbered = allPlanes >> std::min(frame.deepest, 8);
    if (numbered && !inverted && !GL::getTarget().usedPlanes) {
        frame.planes = numbered;
        frame.mark = GL::takeStencilNumber(numbered);
    } else frame.planes = frame.mark = GL::takeStencilPlane(~numbered);
}

/// Nodes keep the alpha-test program after they have been a stencil. So it must accept all pixels when no threshold is
/// set.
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

/// Until the stencil ends, drawing is invisible and only writes a new mark into the stencil buffer.
void beginStencil(Frame& frame, const StencilClip::Options& options)
{
    chooseMark(frame, options.inverted);
    GL::Target target = GL::getTarget();
    target.stencilTest = true;
    target.stencil = {
        .function = GL_NEVER, .reference = frame.mark, .valueMask = 0, .fail = GL_REPLACE, .writeMask = frame.planes};
    target.colorMask = {};
    target.depthMask = false;
    GL::set(target);
    setThreshold(options.alphaThreshold);
}

void endStencil(Frame& frame, float outerThreshold)
{
    setThreshold(outerThreshold);
    const auto& stencil = GL::getTarget().stencil;   // clips inside of the stencil may have changed the frame's values
    frame.planes = stencil.writeMask;
    frame.mark = stencil.reference;
}

/// Drawing works as before the stencil again, but only where the stencil's mark is, or, if inverted, where it isn't.
/// Before the stencil, drawing may have been invisible too, if this clip is part of another clip's stencil.
void beginClipped(const Frame& frame, bool inverted)
{
    GL::Target target = GL::getTarget();
    if (!target.stencilTest) target.stencil = {.valueMask = 0, .writeMask = 0};
    target.stencilTest = true;
    target.usedPlanes |= frame.planes;
    target.stencil.function = GL_EQUAL;
    target.stencil.reference |= inverted ? 0 : frame.mark;
    target.stencil.valueMask |= frame.planes;
    target.stencil.fail = GL_KEEP;
    target.stencil.pass = GL_REPLACE;
    GL::set(target);
}

}

StencilClip::StencilClip(Renderer* renderer, float globalZOrder, const Options& options)
    : _renderer(renderer), _outerThreshold(std::exchange(renderer->clips().visitedThreshold, options.alphaThreshold))
{
    Frame& frame = _renderer->clips();
    frame.deepest = std::max(frame.deepest, ++frame.depth);
    _renderer->pushGroup({
        .globalOrder = globalZOrder,
        .begin = [&frame, inverted = options.inverted] { beginClipped(frame, inverted); },
        .clipKind = options.inverted ? 0 : std::bit_cast<std::uint32_t>(options.alphaThreshold) + 1,
    });
    _renderer->pushGroup({
        .begin = [&frame, options] { beginStencil(frame, options); },
        .end = [&frame, outer = _outerThreshold] { endStencil(frame, outer); },
        .isStencil = true,
    });
}

void StencilClip::beginContent()
{
    _renderer->clips().visitedThreshold = _outerThreshold;
    _renderer->popGroup();
}

StencilClip::~StencilClip()
{
    _renderer->popGroup();
    --_renderer->clips().depth;
}

}
