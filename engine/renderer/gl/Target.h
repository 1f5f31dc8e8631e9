#pragma once

#include "engine/math/Color.h"

#include <GLES2/gl2.h>

#include <array>

/// What the whole engine shares of the state of OpenGL beside programs and textures. All of it is known here, so nobody
/// has to ask the driver, which may run on a thread of its own.
namespace cc::GL {

/// Where drawing goes, and what of it arrives there. Who changes it for others gives back the former one:
///
///     GL::Target target = GL::getTarget();
///     target.framebuffer = ...
///     const GL::Target outer = GL::set(target);
struct Target {
    struct Box {
        GLint x = 0, y = 0;
        GLsizei width = 0, height = 0;
        bool operator==(const Box&) const = default;
    };
    struct Stencil {
        GLenum function = GL_ALWAYS;
        GLuint reference = 0, valueMask = ~0u;
        GLenum fail = GL_KEEP, depthFail = GL_KEEP, pass = GL_KEEP;
        GLuint writeMask = ~0u;
        bool operator==(const Stencil&) const = default;
    };

    GLuint framebuffer = 0;
    Box viewport{}, scissor{};
    Stencil stencil{};
    GLuint usedPlanes = 0;   // of the stencil buffer, by what clips this target
    GLenum depthFunction = GL_LESS, culledFace = GL_BACK;
    bool scissorTest = false, stencilTest = false, depthTest = false, cullsFaces = false, alphaToCoverage = false;
    bool depthMask = true;
    std::array<bool, 4> colorMask{true, true, true, true};
};

const Target& getTarget();
Target set(const Target& target);   // answers the former one

/// What to clear, and to what.
struct Clear {
    GLbitfield flags = 0;   // GL_COLOR_BUFFER_BIT and so on
    Color4F color{};
    float depth = 1;
    int stencil = 0;
};
void clear(Clear what);         // leaves OpenGL's own values for it as they were
void clear(GLbitfield flags);   // to those values

// To mark pixels in the stencil buffer, in planes (bits) that this target does not use yet. It does from now on.
GLuint takeStencilPlane(GLuint among);     // one that is 0 everywhere; 0 if all are used
GLuint takeStencilNumber(GLuint planes);   // what no pixel has in these, the lowest ones

/// To be called after anybody else has called OpenGL for one of these states: the driver is asked once.
void forgetTarget();

}
