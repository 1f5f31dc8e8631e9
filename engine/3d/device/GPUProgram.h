#pragma once

#include "engine/renderer/gl/GLState.h"

#include <memory>
#include <string>

namespace H3D {

/// The attributes that a vertex shader can use, under these names. Each has the same location in every program.
enum class Attribute { vertPos, normal, tangent, joints, weights, texCoords0, texCoords1, parIdx, unknown };

constexpr unsigned bitOf(Attribute attribute) { return 1u << int(attribute); }

/// A vertex and a fragment shader, linked.
class GPUProgram {
public:
    /// Null if the shaders don't compile or link. The log then has the compiler's message.
    static std::unique_ptr<GPUProgram> create(const std::string& vertexSource, const std::string& fragmentSource);
    GPUProgram(const GPUProgram&) = delete;
    ~GPUProgram() { cc::GL::deleteProgram(_name); }

    void use() const { cc::GL::useProgram(_name); }
    GLint findUniform(const char* name) const { return glGetUniformLocation(_name, name); }   // -1 if there is none
    GLint bindSampler(const char* name, int unit) const;     // returns its location, or -1
    unsigned getAttributes() const { return _attributes; }   // a bit mask, see bitOf

private:
    GPUProgram() = default;
    bool attach(GLenum stage, const std::string& source);
    bool link();
    void findAttributes();

    GLuint _name = glCreateProgram();
    unsigned _attributes = 0;
};

}
