#include "engine/renderer/gl/GLState.h"

#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/gl/Configuration.h"

#include <EGL/egl.h>

#include <algorithm>
#include <array>
#include <optional>

namespace cc::GL {

namespace {

constexpr GLuint units = 16;

struct State {   // OpenGL's state is unknown where an optional is empty
    std::optional<GLuint> program;
    std::optional<BlendFunc> blend;
    std::optional<GLuint> activeUnit;
    std::array<std::optional<GLuint>, units> textures;
    unsigned attributes = 0;
    GLuint vertexArray = 0;
} state;

/// A texture that was drawn into is shown later, so its alpha must be the coverage. If alpha had the same factors as
/// the colours, normal blending would multiply alpha by itself, and additive blending would make light opaque.
void applyBlend(const BlendFunc& blend)
{
    if (blend == BlendFunc::DISABLE) return glDisable(GL_BLEND);
    glEnable(GL_BLEND);
    if (blend == BlendFunc::ALPHA_NON_PREMULTIPLIED)
        glBlendFuncSeparate(blend.src, blend.dst, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (blend == BlendFunc::ADDITIVE || blend == BlendFunc{GL_ONE, GL_ONE})
        glBlendFuncSeparate(blend.src, blend.dst, GL_ZERO, GL_ONE);
    else glBlendFunc(blend.src, blend.dst);
}

/// A bit mask of the GPU's vertex attributes, of which the engine uses at most 16. Some GPUs have only 8, and switching
/// another one is an OpenGL error.
unsigned allAttributes()
{
    static const unsigned all = [] {
        GLint count = 0;
        glGetIntegerv(GL_MAX_VERTEX_ATTRIBS, &count);
        return (1u << std::min(count, 16)) - 1;
    }();
    return all;
}

void activateUnit(GLuint unit)
{
    if (state.activeUnit != unit) glActiveTexture(GL_TEXTURE0 + unit);
    state.activeUnit = unit;
}

/// Goes through the attributes in the bit mask `which`: enables those that are in `flags`, and disables the others.
void switchAttributes(unsigned which, unsigned flags)
{
    for (GLuint slot = 0, bit = 1; bit <= which; ++slot, bit *= 2) {
        if (!(which & bit)) continue;
        if (flags & bit) glEnableVertexAttribArray(slot);
        else glDisableVertexAttribArray(slot);
    }
}

}

void useProgram(GLuint program)
{
    if (state.program == program) return;
    state.program = program;
    glUseProgram(program);
}

void deleteProgram(GLuint program)
{
    if (state.program == program) state.program.reset();
    glDeleteProgram(program);
}

void blendFunc(GLenum source, GLenum destination)
{
    const BlendFunc blend{source, destination};
    if (state.blend == blend) return;
    state.blend = blend;
    applyBlend(blend);
}

void bindTexture2D(GLuint texture)
{
    // Also if the texture is bound already, because the caller may change the active unit's texture next.
    activateUnit(0);
    bindTexture2DN(0, texture);
}

void bindTexture2DN(GLuint unit, GLuint texture)
{
    if (unit >= units || state.textures[unit] == texture) return;
    state.textures[unit] = texture;
    activateUnit(unit);
    glBindTexture(GL_TEXTURE_2D, texture);
}

void deleteTexture(GLuint texture)
{
    for (auto& bound : state.textures)
        if (bound == texture) bound.reset();
    glDeleteTextures(1, &texture);
}

void bindVAO(GLuint vao)
{
    if (vao == state.vertexArray || !Configuration::getInstance()->supportsShareableVAO()) return;
    static const auto bind = PFNGLBINDVERTEXARRAYOESPROC(eglGetProcAddress("glBindVertexArrayOES"));
    state.vertexArray = vao;
    bind(vao);
}

void enableVertexAttribs(unsigned flags)
{
    bindVAO(0);
    flags &= allAttributes();
    if (flags == state.attributes) return;
    switchAttributes(flags ^ state.attributes, flags);
    state.attributes = flags;
}

void allResetToCache()
{
    glBlendEquation(GL_FUNC_ADD);
    if (state.blend) applyBlend(*state.blend);
    if (state.program) glUseProgram(*state.program);
    for (GLuint unit = units; unit-- > 0;) {
        if (!state.textures[unit]) continue;
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D, *state.textures[unit]);
    }
    glActiveTexture(GL_TEXTURE0);
    state.activeUnit = 0;
    switchAttributes(allAttributes(), state.attributes);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

void invalidateStateCache()
{
    switchAttributes(state.attributes, 0);
    state = {};
}

}
