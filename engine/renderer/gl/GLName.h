#pragma once

#include <GLES2/gl2.h>

#include <utility>

namespace cc {

/// Owns an OpenGL object, which is generated when its name is first read.
template<void (*generate)(GLsizei, GLuint*), void (*remove)(GLsizei, const GLuint*)> class GLName {
public:
    GLName() = default;
    GLName(GLName&& other) noexcept : _name(std::exchange(other._name, 0)) {}
    GLName& operator=(GLName&& other) noexcept
    {
        std::swap(_name, other._name);
        return *this;
    }
    ~GLName()
    {
        if (_name) remove(1, &_name);
    }

    operator GLuint() const
    {
        if (!_name) generate(1, &_name);
        return _name;
    }

private:
    GLuint mutable _name = 0;
};

using GLBuffer = GLName<glGenBuffers, glDeleteBuffers>;
using GLFramebuffer = GLName<glGenFramebuffers, glDeleteFramebuffers>;
using GLRenderbuffer = GLName<glGenRenderbuffers, glDeleteRenderbuffers>;

}
