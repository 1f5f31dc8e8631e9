#include "engine/renderer/StencilClip.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>

namespace cc {

namespace {

constexpr int planes = 8;   // of the stencil buffer: one for each layer

int layers = 0;   // of clips around what is being drawn

/// Where drawing goes: to the screen, or into a plane as part of a stencil. Only clips within that stencil clip it.
struct Target {
    GLuint plane = 0, value = 0;
    int outerLayers = 0;
} target;

GLint get(GLenum name)
{
    GLint value;
    glGetIntegerv(name, &value);
    return value;
}

void setColorMask(bool write) { glColorMask(write, write, write, write); }

/// What a clip changes, to be given back after it.
struct State {
    int outerLayers = layers;
    Target outerTarget = target;
    bool test = glIsEnabled(GL_STENCIL_TEST), depthMask = get(GL_DEPTH_WRITEMASK), colorMask = getColorMask();
    GLint clearValue = get(GL_STENCIL_CLEAR_VALUE), writeMask = get(GL_STENCIL_WRITEMASK);
    GLint function = get(GL_STENCIL_FUNC), reference = get(GL_STENCIL_REF), valueMask = get(GL_STENCIL_VALUE_MASK);
    GLint fail = get(GL_STENCIL_FAIL), depthFail = get(GL_STENCIL_PASS_DEPTH_FAIL),
          pass = get(GL_STENCIL_PASS_DEPTH_PASS);

    void restore() const
    {
        layers = outerLayers;
        target = outerTarget;
        (test ? glEnable : glDisable)(GL_STENCIL_TEST);
        glDepthMask(depthMask);
        setColorMask(colorMask);
        glClearStencil(clearValue);
        glStencilMask(writeMask);
        glStencilFunc(function, reference, valueMask);
        glStencilOp(fail, depthFail, pass);
    }

private:
    static bool getColorMask()
    {
        GLboolean channels[4];
        glGetBooleanv(GL_COLOR_WRITEMASK, channels);
        return channels[0];
    }
};
std::vector<State> outerStates;

void restoreState()
{
    outerStates.back().restore();
    outerStates.pop_back();
}

/// Takes the next plane of the stencil buffer. What is drawn now sets its bit, or clears it if inverted, and is not seen.
void beginStencil(const StencilClip::Options& options)
{
    outerStates.emplace_back();
    const GLuint plane = layers < planes ? 1u << layers : 0;
    ++layers;
    target = {plane, options.inverted ? 0 : plane, layers};
    glEnable(GL_STENCIL_TEST);
    setColorMask(false);
    glDepthMask(GL_FALSE);
    glStencilMask(plane);
    glClearStencil(options.inverted ? plane : 0);
    glClear(GL_STENCIL_BUFFER_BIT);
    glStencilFunc(GL_NEVER, target.value, plane);
    glStencilOp(GL_REPLACE, GL_KEEP, GL_KEEP);
    if (options.alphaThreshold >= 1) return;
    for (auto* name : {GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST,
             GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV}) {
        auto* program = GLProgramCache::getInstance()->getGLProgram(name);
        program->setUniformLocationWith1f(
            program->getUniformLocation(GLProgram::UNIFORM_NAME_ALPHA_TEST_VALUE), options.alphaThreshold);
    }
}

/// What is drawn now shows where the bits of all layers are set.
void endStencil()
{
    const State& outer = outerStates.back();
    target = outer.outerTarget;
    const auto planesOf = [](int count) { return (1u << std::min(count, planes)) - 1; };
    const GLuint tested = planesOf(layers) & ~planesOf(target.outerLayers);
    setColorMask(outer.colorMask);
    glDepthMask(outer.depthMask);
    glStencilMask(target.plane);
    glStencilFunc(GL_EQUAL, tested | target.value, tested);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
}

}

StencilClip::StencilClip(Renderer* renderer, float globalZOrder, const Options& options)
    : _renderer(renderer), _globalZOrder(globalZOrder)
{
    _renderer->pushGroup(
        {.globalOrder = globalZOrder, .begin = [options] { beginStencil(options); }, .end = endStencil});
}

void StencilClip::beginContent()
{
    _renderer->popGroup();
    _renderer->pushGroup({.globalOrder = _globalZOrder, .end = restoreState});
}

StencilClip::~StencilClip() { _renderer->popGroup(); }

void StencilClip::pause()
{
    outerStates.emplace_back();
    layers = 0;
    target = {};
    glDisable(GL_STENCIL_TEST);
    glStencilMask(~0u);
    setColorMask(true);
    glDepthMask(GL_TRUE);
}

void StencilClip::resume() { restoreState(); }

}
