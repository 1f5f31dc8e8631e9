#pragma once

#include "engine/renderer/gl/GLName.h"
#include "engine/renderer/shader/GLProgram.h"
#include "engine/renderer/texture/Texture2D.h"

#include <optional>

namespace cc {

/// A program with values for its uniforms. Nodes share one state for each program, or create their own.
class GLProgramState : public Ref {
public:
    static GLProgramState* create(GLProgram* program);
    static GLProgramState* create(const std::string& key);
    static GLProgramState* getOrCreateWithGLProgram(GLProgram* program);   // the program's shared state
    static GLProgramState* getOrCreateWithGLProgramName(const std::string& key);

    bool init(GLProgram* program);
    void setGLProgram(GLProgram* program);
    GLProgram* getGLProgram() const { return _glprogram; }
    void apply(const Mat4& modelView);

    // A name that the program does not have is ignored.
    void setUniformInt(const std::string& name, int value);
    void setUniformFloat(const std::string& name, float value);
    void setUniformVec2(const std::string& name, const Vec2& value);
    void setUniformVec3(const std::string& name, const Vec3& value);
    void setUniformVec4(const std::string& name, const Vec4& value);
    void setUniformMat4(const std::string& name, const Mat4& value);
    void setUniformTexture(const std::string& name, Texture2D* texture);
    void setUniformTexture(const std::string& name, GLuint textureId);
    void setVertexAttribPointer(
        const std::string& name, GLint size, GLenum type, GLboolean normalized, GLsizei stride, const void* pointer);
    /// Like setVertexAttribPointer, but copies the numbers into a buffer that the state owns.
    void setVertexAttribArray(const std::string& name, GLint size, GLenum type, GLboolean normalized, GLsizei stride,
        std::span<const float> numbers);

    // If the program has uniforms of its own, only quads with the same state can share a draw call.
    std::ptrdiff_t getUniformCount() const { return _glprogram->getUserUniforms().size(); }
    std::ptrdiff_t getVertexAttribCount() const { return _glprogram->getVertexAttribs().size(); }
    unsigned getVertexAttribsFlags() const;

private:
    struct UniformValue {
        std::string name;
        GLint location = -1;
        GLenum type = 0;
        bool isSent = true;   // false for arrays that were never set here: they keep the program's values
        int integer = 0;
        std::array<float, 16> floats{};
        GLuint unit = 0;   // texture unit; 0 if no texture was set
        GLuint textureId = 0;
        RefPtr<Texture2D> texture;
    };
    struct VertexAttribValue {
        std::string name;
        GLuint index;
        GLint size;
        GLenum type;
        GLboolean normalized;
        GLsizei stride;
        const void* pointer;
        std::optional<GLBuffer> buffer{};   // if empty, `pointer` refers to the bound buffer
    };

    void lookUpLocations();
    UniformValue* findUniform(const std::string& name);
    void setFloats(const std::string& name, std::span<const float> values);
    UniformValue* findSampler(const std::string& name);
    void applyAttribute(const VertexAttribValue& attribute) const;
    void applyUniform(const UniformValue& uniform) const;

    RefPtr<GLProgram> _glprogram;
    unsigned _linkCount = 0;   // of the program when the locations were looked up
    std::vector<UniformValue> _uniforms;
    std::vector<VertexAttribValue> _attributes;
};

}
