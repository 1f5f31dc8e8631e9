#pragma once

#include "engine/math/Color.h"

#include <GLES2/gl2.h>

#include <array>

/// OpenGL's framebuffer, viewport, tests and masks, which all drawing code shares. The state is cached, because reading
/// it from the driver may have to wait for the driver's thread.
namespace cc::GL {

/// The framebuffer, and the tests and masks that decide which pixels are written to it. Restore the former target after
/// drawing:
///
///     GL::Target target = GL::getTarget();
///     target.framebuffer = ...
///     const GL::Target outer = GL::set(target);
///     ...draw
///     GL::set(outer);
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
    GLuint usedPlanes = 0;   // bits of the stencil buffer that clips are using
    GLenum depthFunction = GL_LESS, culledFace = GL_BACK;
    bool scissorTest = false, stencilTest = false, depthTest = false, cullsFaces = false, alphaToCoverage = false;
    bool depthMask = true;
    std::array<bool, 4> colorMask{true, true, true, true};
};

const Target& getTarget();
Target set(const Target& target);   // returns the former target

/// The buffers to clear, and their new values.
struct Clear {
    GLbitfield flags = 0;   // GL_COLOR_BUFFER_BIT and so on
    Color4F color{};
    float depth = 1;
    int stencil = 0;
};
void clear(Clear values);       // OpenGL's own clear values stay as they were
void clear(GLbitfield flags);   // uses OpenGL's own clear values
/// Whether nothing has changed depth and stencil since they were cleared.
bool areDepthAndStencilClean();

// These reserve planes (bits) of the stencil buffer that this target doesn't use yet, to mark pixels in them.
GLuint takeStencilPlane(GLuint among);   // returns a plane that is 0 everywhere; 0 if all are used
/// Returns a value that no pixel has in these planes; they must be the lowest ones.
GLuint takeStencilNumber(GLuint planes);

/// Call this after other code has changed one of these states directly. The next getTarget reads them from the driver.
void forgetTarget();

}
