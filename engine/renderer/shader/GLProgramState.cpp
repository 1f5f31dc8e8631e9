#include "engine/renderer/shader/GLProgramState.h"

#include "engine/base/Log.h"
#include "engine/base/Map.h"
#include "engine/base/Shared.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>

namespace cc {

namespace {

constexpr GLuint lastTextureUnit = 15;

/// Calls `use` while another vertex buffer is bound, then binds the caller's buffer again.
template<class Use> void withBuffer(GLuint buffer, Use use)
{
    GLint before = 0;
    glGetIntegerv(GL_ARRAY_BUFFER_BINDING, &before);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    use();
    glBindBuffer(GL_ARRAY_BUFFER, before);
}

/// One shared state for each program.
class GLProgramStateCache : public Shared<GLProgramStateCache> {
public:
    GLProgramState* getGLProgramState(GLProgram* program)
    {
        if (!program) return nullptr;
        if (auto* state = _states.at(program)) return state;
        auto state = makeRef<GLProgramState>();
        state->init(program);
        _states.insert(program, state);
        return state;
    }

private:
    Map<GLProgram*, GLProgramState*> _states;
};

}

GLProgramState* GLProgramState::create(GLProgram* program) { return createWithInit<GLProgramState>(program); }

GLProgramState* GLProgramState::create(const std::string& key)
{
    return create(GLProgramCache::getInstance()->getGLProgram(key));
}

GLProgramState* GLProgramState::getOrCreateWithGLProgram(GLProgram* program)
{
    return GLProgramStateCache::getInstance()->getGLProgramState(program);
}

GLProgramState* GLProgramState::getOrCreateWithGLProgramName(const std::string& key)
{
    return getOrCreateWithGLProgram(GLProgramCache::getInstance()->getGLProgram(key));
}

bool GLProgramState::init(GLProgram* program)
{
    if (!program) return false;
    _glprogram = program;
    _uniforms.clear();
    _attributes.clear();
    lookUpLocations();
    return true;
}

void GLProgramState::setGLProgram(GLProgram* program)
{
    if (program != _glprogram) init(program);
}

/// Linking a program again may change its uniforms. Uniforms with the same name keep their values.
void GLProgramState::lookUpLocations()
{
    _linkCount = _glprogram->getLinkCount();
    auto old = std::exchange(_uniforms, {});
    for (auto& [name, uniform] : _glprogram->getUserUniforms()) {
        auto known = std::ranges::find(old, name, &UniformValue::name);
        auto& value = _uniforms.emplace_back();
        value.isSent = !uniform.isArray;
        if (known != old.end()) value = std::move(*known);
        value.name = name;
        value.location = uniform.location;
        value.type = uniform.type;
    }
    std::erase_if(_attributes, [&](VertexAttribValue& attribute) {
        auto* known = _glprogram->getVertexAttrib(attribute.name);
        if (known) attribute.index = known->index;
        return !known;
    });
}

void GLProgramState::apply(const Mat4& modelView)
{
    if (_linkCount != _glprogram->getLinkCount()) lookUpLocations();
    _glprogram->use();
    _glprogram->setUniformsForBuiltins(modelView);
    if (!_attributes.empty()) GL::enableVertexAttribs(getVertexAttribsFlags());
    for (auto& attribute : _attributes) applyAttribute(attribute);
    for (auto& uniform : _uniforms)
        if (uniform.isSent) applyUniform(uniform);
}

void GLProgramState::applyAttribute(const VertexAttribValue& a) const
{
    const auto point = [&] { glVertexAttribPointer(a.index, a.size, a.type, a.normalized, a.stride, a.pointer); };
    if (a.buffer) withBuffer(*a.buffer, point);
    else point();
}

void GLProgramState::applyUniform(const UniformValue& uniform) const
{
    const GLint location = uniform.location;
    const float* values = uniform.floats.data();
    switch (uniform.type) {
    case GL_INT: return _glprogram->setUniformLocationWith1i(location, uniform.integer);
    case GL_FLOAT: return _glprogram->setUniformLocationWith1f(location, *values);
    case GL_FLOAT_VEC2: return _glprogram->setUniformLocationWith2fv(location, values, 1);
    case GL_FLOAT_VEC3: return _glprogram->setUniformLocationWith3fv(location, values, 1);
    case GL_FLOAT_VEC4: return _glprogram->setUniformLocationWith4fv(location, values, 1);
    case GL_FLOAT_MAT4: return _glprogram->setUniformLocationWithMatrix4fv(location, values, 1);
    case GL_SAMPLER_2D:
        _glprogram->setUniformLocationWith1i(location, uniform.unit);
        if (uniform.unit)
            GL::bindTexture2DN(uniform.unit, uniform.texture ? uniform.texture->getName() : uniform.textureId);
    }
}

void GLProgramState::setUniformInt(const std::string& name, int value)
{
    if (auto* uniform = findUniform(name)) uniform->integer = value;
}

void GLProgramState::setUniformFloat(const std::string& name, float value) { setFloats(name, {&value, 1}); }

void GLProgramState::setUniformVec2(const std::string& name, const Vec2& value) { setFloats(name, {&value.x, 2}); }

void GLProgramState::setUniformVec3(const std::string& name, const Vec3& value) { setFloats(name, {&value.x, 3}); }

void GLProgramState::setUniformVec4(const std::string& name, const Vec4& value) { setFloats(name, {&value.x, 4}); }

void GLProgramState::setUniformMat4(const std::string& name, const Mat4& value) { setFloats(name, value.m); }

void GLProgramState::setUniformTexture(const std::string& name, Texture2D* texture)
{
    auto* uniform = findSampler(name);
    if (!uniform) return;
    uniform->texture = texture;
    uniform->textureId = 0;
}

void GLProgramState::setUniformTexture(const std::string& name, GLuint textureId)
{
    auto* uniform = findSampler(name);
    if (!uniform) return;
    uniform->texture = nullptr;
    uniform->textureId = textureId;
}

void GLProgramState::setVertexAttribPointer(
    const std::string& name, GLint size, GLenum type, GLboolean normalized, GLsizei stride, const void* pointer)
{
    auto* known = _glprogram->getVertexAttrib(name);
    if (!known) return;
    auto attribute = std::ranges::find(_attributes, name, &VertexAttribValue::name);
    if (attribute == _attributes.end()) attribute = _attributes.emplace(attribute);
    *attribute = {name, known->index, size, type, normalized, stride, pointer};
}

void GLProgramState::setVertexAttribArray(const std::string& name, GLint size, GLenum type, GLboolean normalized,
    GLsizei stride, std::span<const float> numbers)
{
    setVertexAttribPointer(name, size, type, normalized, stride, nullptr);
    auto attribute = std::ranges::find(_attributes, name, &VertexAttribValue::name);
    if (attribute == _attributes.end()) return;
    withBuffer(attribute->buffer.emplace(),
        [&] { glBufferData(GL_ARRAY_BUFFER, numbers.size_bytes(), numbers.data(), GL_STATIC_DRAW); });
}

unsigned GLProgramState::getVertexAttribsFlags() const
{
    unsigned flags = 0;
    for (auto& attribute : _attributes) flags |= 1u << attribute.index;
    return flags;
}

GLProgramState::UniformValue* GLProgramState::findUniform(const std::string& name)
{
    if (_linkCount != _glprogram->getLinkCount()) lookUpLocations();
    auto found = std::ranges::find(_uniforms, name, &UniformValue::name);
    if (found == _uniforms.end()) return nullptr;
    found->isSent = true;
    return &*found;
}

void GLProgramState::setFloats(const std::string& name, std::span<const float> values)
{
    if (auto* uniform = findUniform(name)) std::ranges::copy(values, uniform->floats.begin());
}

/// Finds a sampler uniform. Gives it a texture unit when it is set for the first time.
GLProgramState::UniformValue* GLProgramState::findSampler(const std::string& name)
{
    auto* uniform = findUniform(name);
    if (!uniform || uniform->unit) return uniform;
    const GLuint unit =
        std::max(_glprogram->getFreeTextureUnit(), std::ranges::max(_uniforms, {}, &UniformValue::unit).unit + 1);
    if (unit > lastTextureUnit) {
        log("No texture unit is left for the uniform %s", name.c_str());
        return nullptr;
    }
    uniform->unit = unit;
    return uniform;
}

}
