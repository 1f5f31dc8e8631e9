// OpenGL functions, for scripts that draw by themselves. After a GLNode, the engine restores blending, program,
// textures, attributes and buffers. All other settings stay as the script leaves them, such as the clear colour, the
// viewport or the scissor box, and affect what the engine draws next.
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/gl/Target.h"
#include "script/api/api.h"
#include "script/host/values.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

namespace script {

using std::string;

namespace {

/// OpenGL stores an error until glGetError is called. This class moves the errors of scripts to `first`, from where
/// `getError` returns them. Otherwise the engine would take them for its own.
class ScriptErrors {
public:
    ScriptErrors() = default;
    ScriptErrors(const ScriptErrors&) = delete;
    ~ScriptErrors()
    {
        if (const GLenum error = glGetError(); first == GL_NO_ERROR) first = error;
        cc::GL::forgetTarget();
    }
    static GLenum take()
    {
        ScriptErrors();   // getError also returns an error that the engine has caused
        return std::exchange(first, GL_NO_ERROR);
    }

private:
    static inline GLenum first = GL_NO_ERROR;
};

/// Calls OpenGL for a script.
template<auto call> struct ForScript;
template<class R, class... A, R (*call)(A...)> struct ForScript<call> {
    static R run(A... a)
    {
        const ScriptErrors errors;
        return call(a...);
    }
};

/// Raises an error if OpenGL would read or write outside of the script's data.
[[noreturn]] void refuse(const char* why) { throw std::invalid_argument(why); }

constexpr int maxValues = 1 << 26;

/// A table of numbers. Another argument is the number of elements to use.
struct Numbers {
    lua_State* state = nullptr;   // null if there is no table
    int at = 0;

    /// The first `count` numbers. Raises an error if OpenGL needs more. Missing elements are 0.
    template<class T> std::vector<T> first(GLint count, double needed = 0) const
    {
        if (count < needed) refuse("There are too few values");
        if (count < 0 || count > maxValues) refuse("There are too many values");
        std::vector<T> values(count);
        for (int i = 0; state && i < count; ++i) {
            lua_rawgeti(state, at, i + 1);
            const double number = lua_tonumber(state, -1);
            if constexpr (std::is_integral_v<T>) values[i] = whole<T>(number);
            else values[i] = T(number);
            lua_pop(state, 1);
        }
        return values;
    }
};
bool take(Lua& lua, int at, Numbers& out)
{
    out = {lua.state, at};
    return lua_istable(lua.state, at);
}

GLint parameter(GLenum name)
{
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

// ---- objects and their properties

template<auto generate> GLuint create()
{
    GLuint name = 0;
    generate(1, &name);
    return name;
}
template<auto erase> void remove(GLuint name) { erase(1, &name); }
template<auto test> bool holds(GLuint name) { return test(name); }

template<auto get> GLint ask(GLuint object, GLenum property)
{
    GLint value = 0;
    get(object, property, &value);
    return value;
}

template<auto getNumber, GLenum lengthOf, auto getText> string textOf(GLuint object)
{
    string text(ask<getNumber>(object, lengthOf), 0);
    getText(object, GLsizei(text.size()), nullptr, text.data());
    return text.c_str();
}

struct Variable {
    GLint size = -1;
    GLenum type = GLenum(-1);
    string name;
};
template<auto get, GLenum longestName> Variable activeVariable(GLuint program, GLuint index)
{
    Variable variable;
    string name(ask<glGetProgramiv>(program, longestName), 0);
    get(program, index, GLsizei(name.size()), nullptr, &variable.size, &variable.type, name.data());
    variable.name = name.c_str();
    return variable;
}
constexpr auto activeUniform = activeVariable<glGetActiveUniform, GL_ACTIVE_UNIFORM_MAX_LENGTH>;
int give(Lua& lua, const Variable& variable)
{
    return give(lua, std::tuple(variable.size, variable.type, variable.name));
}

GLenum typeOfUniform(GLuint program, GLint location)
{
    const GLint uniforms = ask<glGetProgramiv>(program, GL_ACTIVE_UNIFORMS);
    for (GLint i = 0; i < uniforms; ++i) {
        const Variable uniform = activeUniform(program, i);
        const GLint first = glGetUniformLocation(program, uniform.name.c_str());
        if (first >= 0 && location >= first && location < first + uniform.size) return uniform.type;
    }
    return GL_NONE;
}

std::vector<float> getUniform(GLuint program, GLint location)
{
    std::vector<float> values(16);
    auto read = [&](int count) {
        glGetUniformfv(program, location, values.data());
        values.resize(count);
        return values;
    };
    switch (typeOfUniform(program, location)) {
    case GL_FLOAT:
    case GL_INT:
    case GL_INT_VEC2:   // only the first component of an integer vector
    case GL_INT_VEC3:
    case GL_INT_VEC4: return read(1);
    case GL_FLOAT_VEC2: return read(2);
    case GL_FLOAT_VEC3: return read(3);
    case GL_FLOAT_VEC4:
    case GL_FLOAT_MAT2: return read(4);
    case GL_FLOAT_MAT3: return read(9);
    case GL_FLOAT_MAT4: return read(16);
    default: refuse("The program has no such uniform of numbers");
    }
}

std::vector<GLuint> attachedShaders(GLuint program)
{
    std::vector<GLuint> shaders(ask<glGetProgramiv>(program, GL_ATTACHED_SHADERS));
    glGetAttachedShaders(program, GLsizei(shaders.size()), nullptr, shaders.data());
    return shaders;
}

void shaderSource(GLuint shader, const char* source) { glShaderSource(shader, 1, &source, nullptr); }

std::vector<string> supportedExtensions()
{
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    std::vector<string> names(1);
    for (const char* c = extensions ? extensions : ""; *c; ++c) {
        if (*c != ' ') names.back() += *c;
        else if (c[1]) names.emplace_back();
    }
    return names;
}

// ---- uniforms and attributes

template<auto set, int components, class T>
void setVectors(GLint location, GLsizei count, GLint size, const Numbers& values)
{
    set(location, count, values.first<T>(size, double(count) * components).data());
}
template<auto set, int components, class Flag>
void setMatrix(GLint location, Flag transpose, GLint size, const Numbers& values)
{
    set(location, 1, GLboolean(transpose != Flag{}), values.first<GLfloat>(size, components).data());
}
template<auto set, int components> void setAttribute(GLuint index, GLint size, const Numbers& values)
{
    set(index, values.first<GLfloat>(size, components).data());
}

void vertexAttribPointer(GLuint index, GLint size, GLenum type, bool normalized, GLsizei stride, std::intptr_t offset)
{
    glVertexAttribPointer(index, size, type, normalized, stride, reinterpret_cast<const void*>(offset));
}

// ---- drawing

/// Checks that enabled attributes use buffers, because arrays in memory that the engine has used may be freed.
void checkAttributes()
{
    for (GLuint i = parameter(GL_MAX_VERTEX_ATTRIBS); i-- > 0;) {
        GLint enabled = 0, buffer = 0;
        glGetVertexAttribiv(i, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
        glGetVertexAttribiv(i, GL_VERTEX_ATTRIB_ARRAY_BUFFER_BINDING, &buffer);
        if (enabled && !buffer) refuse("An attribute that is enabled has no buffer");
    }
}

void drawArrays(GLenum mode, GLint first, GLsizei count)
{
    checkAttributes();
    glDrawArrays(mode, first, count);
}

bool isIndexType(GLenum type)
{
    return type == GL_UNSIGNED_BYTE || type == GL_UNSIGNED_SHORT || type == GL_UNSIGNED_INT;
}

void drawElements(GLenum mode, GLsizei count, GLenum type, GLint size)
{
    const ScriptErrors errors;
    if (!isIndexType(type)) return;
    if (size != 0) refuse("There are no indices");
    if (!parameter(GL_ELEMENT_ARRAY_BUFFER_BINDING)) refuse("There is no buffer of indices");
    checkAttributes();
    glDrawElements(mode, count, type, nullptr);
}
void drawElements(GLenum mode, GLsizei count, GLenum type, GLint size, const Numbers& indices)
{
    const ScriptErrors errors;
    if (size == 0 || !isIndexType(type)) return drawElements(mode, count, type, size);
    if (parameter(GL_ELEMENT_ARRAY_BUFFER_BINDING)) refuse("There is a buffer of indices already");
    checkAttributes();
    auto draw = [&](auto index) {
        glDrawElements(mode, count, type, indices.first<decltype(index)>(size, count).data());
    };
    if (type == GL_UNSIGNED_BYTE) draw(GLubyte());
    if (type == GL_UNSIGNED_SHORT) draw(GLushort());
    if (type == GL_UNSIGNED_INT) draw(GLuint());
}

// ---- buffers and textures

void bufferData(GLenum target, GLint size, const Numbers& values, GLenum usage)
{
    const auto floats = values.first<GLfloat>(size);
    glBufferData(target, floats.size() * sizeof(GLfloat), floats.data(), usage);
}
void bufferSubData(GLenum target, GLint offset, GLint size, const Numbers& values)
{
    const auto floats = values.first<GLfloat>(size);
    glBufferSubData(target, GLintptr(offset) * sizeof(GLfloat), floats.size() * sizeof(GLfloat), floats.data());
}

double countComponents(GLenum format)
{
    switch (format) {
    case GL_ALPHA:
    case GL_LUMINANCE: return 1;
    case GL_LUMINANCE_ALPHA: return 2;
    case GL_RGB: return 3;
    default: return 4;
    }
}

/// The size of an image in memory, in bytes. Its rows begin at multiples of the alignment.
double sizeOfPicture(GLsizei width, GLsizei height, GLenum format, GLenum type, GLenum alignment)
{
    const bool isPacked =
        type == GL_UNSIGNED_SHORT_5_6_5 || type == GL_UNSIGNED_SHORT_4_4_4_4 || type == GL_UNSIGNED_SHORT_5_5_5_1;
    const double pixel = isPacked ? 2 : countComponents(format) * (type == GL_UNSIGNED_BYTE ? 1 : 4);
    const double row = width * pixel;
    const int step = parameter(alignment);
    return width > 0 && height > 0 ? (height - 1) * std::ceil(row / step) * step + row : 0;
}

float textureParameter(GLenum target, GLenum name)
{
    float value = 0;
    glGetTexParameterfv(target, name, &value);
    return value;
}

/// Allows only alignments. Other settings, such as a row length, would damage the textures that the engine loads.
void pixelStorei(GLenum name, GLint value)
{
    if (name != GL_PACK_ALIGNMENT && name != GL_UNPACK_ALIGNMENT) refuse("Only alignments can be set");
    glPixelStorei(name, value);
}

using Bytes = std::vector<GLubyte>;

Bytes readPixels(GLint x, GLint y, GLsizei width, GLsizei height, GLenum format, GLenum type, GLint size)
{
    if (size <= 0) return {};
    if (size > maxValues) refuse("There are too many values");
    if (size < sizeOfPicture(width, height, format, type, GL_PACK_ALIGNMENT)) refuse("The pixels need more bytes");
    Bytes bytes(size);
    glReadPixels(x, y, width, height, format, type, bytes.data());
    return bytes;
}

void texImage2D(GLenum target, GLint level, GLint internalFormat, GLsizei width, GLsizei height, GLint border,
    GLenum format, GLenum type, GLint size, const Numbers& values)
{
    // With size 0, the texture is empty.
    const double needed = size ? sizeOfPicture(width, height, format, type, GL_UNPACK_ALIGNMENT) : 0;
    const Bytes bytes = values.first<GLubyte>(size, needed);
    glTexImage2D(target, level, internalFormat, width, height, border, format, type, size ? bytes.data() : nullptr);
}

/// Returns the written bytes. They are zeros if there is no table.
Bytes texSubImage2D(GLenum target, GLint level, GLint x, GLint y, GLsizei width, GLsizei height, GLenum format,
    GLenum type, GLint size, const Numbers& values = {})
{
    const ScriptErrors errors;
    const Bytes bytes = values.first<GLubyte>(size, sizeOfPicture(width, height, format, type, GL_UNPACK_ALIGNMENT));
    glTexSubImage2D(target, level, x, y, width, height, format, type, bytes.data());
    return bytes;
}

void compressedTexImage2D(GLenum target, GLint level, GLenum internalFormat, GLsizei width, GLsizei height,
    GLint border, GLsizei imageSize, GLint size, const Numbers& values)
{
    const auto floats = values.first<GLfloat>(size, imageSize / 4.0);
    glCompressedTexImage2D(target, level, internalFormat, width, height, border, imageSize, floats.data());
}
void compressedTexSubImage2D(GLenum target, GLint level, GLint x, GLint y, GLsizei width, GLsizei height, GLenum format,
    GLsizei imageSize, GLint size, const Numbers& values)
{
    const auto floats = values.first<GLfloat>(size, imageSize / 4.0);
    glCompressedTexSubImage2D(target, level, x, y, width, height, format, imageSize, floats.data());
}

// ---- names

template<std::size_t size> struct Text {
    char letters[size];
    constexpr Text(const char (&text)[size]) { std::copy_n(text, size, letters); }
};
/// The name in Lua: `useProgram` or `_useProgram` for glUseProgram.
template<Text name>
constexpr Text nameInLua = [] {
    Text text = name;
    text.letters[text.letters[0] == '_'] += 'a' - 'A';
    return text;
}();

}

#define GL(Name) Function(nameInLua<#Name>.letters, calls<ForScript<gl##Name>::run>).orError("gl" #Name)
#define GL_HIDDEN(Name) Function(nameInLua<"_" #Name>.letters, calls<ForScript<gl##Name>::run>).orError("gl" #Name)
#define GL_OWN(name, glName, ...) Function(#name, calls<ForScript<__VA_ARGS__>::run>).orError(#glName)

const Classes openGL = {
    /// The functions of OpenGL ES 2, with the same arguments as in C: `gl.lineWidth` is `glLineWidth`.
    TABLE(gl, GL(ActiveTexture), GL_HIDDEN(BindTexture), GL(BlendColor), GL(BlendEquation), GL(BlendEquationSeparate),
        GL(BlendFunc), GL(BlendFuncSeparate), GL(Clear), GL(ClearColor), GL(ClearDepthf), GL(ClearStencil),
        GL(ColorMask), GL(CullFace), GL(DepthFunc), GL(DepthMask), GL(DepthRangef), GL(Disable), GL(Enable), GL(Finish),
        GL(Flush), GL(FrontFace), GL_OWN(getError, glGetError, ScriptErrors::take), GL(Hint), GL(LineWidth),
        GL_OWN(pixelStorei, glPixelStorei, pixelStorei), GL(PolygonOffset), GL(SampleCoverage), GL(Scissor),
        GL(StencilFunc), GL(StencilFuncSeparate), GL(StencilMask), GL(StencilMaskSeparate), GL(StencilOp),
        GL(StencilOpSeparate), GL(Viewport), GL_OWN(isEnabled, glIsEnabled, holds<glIsEnabled>),
        GL_OWN(getSupportedExtensions, glGetSupportedExtensions, supportedExtensions),

        GL_HIDDEN(AttachShader), GL_HIDDEN(BindAttribLocation), GL_HIDDEN(CompileShader), GL_HIDDEN(CreateProgram),
        GL_HIDDEN(CreateShader), GL_HIDDEN(DeleteProgram), GL_HIDDEN(DeleteShader), GL(DetachShader),
        GL_HIDDEN(GetAttribLocation), GL_HIDDEN(GetUniformLocation), GL_HIDDEN(LinkProgram), GL(ReleaseShaderCompiler),
        GL_HIDDEN(UseProgram), GL_HIDDEN(ValidateProgram), GL_OWN(_shaderSource, glShaderSource, shaderSource),
        GL_OWN(isProgram, glIsProgram, holds<glIsProgram>), GL_OWN(isShader, glIsShader, holds<glIsShader>),
        GL_OWN(_getProgramParameter, glGetProgramiv, ask<glGetProgramiv>),
        GL_OWN(_getShaderParameter, glGetShaderiv, ask<glGetShaderiv>),
        GL_OWN(
            _getProgramInfoLog, glGetProgramInfoLog, textOf<glGetProgramiv, GL_INFO_LOG_LENGTH, glGetProgramInfoLog>),
        GL_OWN(_getShaderInfoLog, glGetShaderInfoLog, textOf<glGetShaderiv, GL_INFO_LOG_LENGTH, glGetShaderInfoLog>),
        GL_OWN(_getShaderSource, glGetShaderSource, textOf<glGetShaderiv, GL_SHADER_SOURCE_LENGTH, glGetShaderSource>),
        GL_OWN(_getAttachedShaders, glGetAttachedShaders, attachedShaders),
        GL_OWN(_getActiveAttrib, glGetActiveAttrib, activeVariable<glGetActiveAttrib, GL_ACTIVE_ATTRIBUTE_MAX_LENGTH>),
        GL_OWN(_getActiveUniform, glGetActiveUniform, activeUniform),

        GL(Uniform1f), GL(Uniform2f), GL(Uniform3f), GL(Uniform4f), GL(Uniform1i), GL(Uniform2i), GL(Uniform3i),
        GL(Uniform4i), GL_OWN(_getUniform, glGetUniformfv, getUniform),
        GL_OWN(uniform1fv, glUniform1fv, setVectors<glUniform1fv, 1, GLfloat>),
        GL_OWN(uniform2fv, glUniform2fv, setVectors<glUniform2fv, 2, GLfloat>),
        GL_OWN(uniform3fv, glUniform3fv, setVectors<glUniform3fv, 3, GLfloat>),
        GL_OWN(uniform4fv, glUniform4fv, setVectors<glUniform4fv, 4, GLfloat>),
        GL_OWN(uniform1iv, glUniform1iv, setVectors<glUniform1iv, 1, GLint>),
        GL_OWN(uniform2iv, glUniform2iv, setVectors<glUniform2iv, 2, GLint>),
        GL_OWN(uniform3iv, glUniform3iv, setVectors<glUniform3iv, 3, GLint>),
        GL_OWN(uniform4iv, glUniform4iv, setVectors<glUniform4iv, 4, GLint>),
        GL_OWN(uniformMatrix2fv, glUniformMatrix2fv, setMatrix<glUniformMatrix2fv, 4, int>),
        GL_OWN(uniformMatrix3fv, glUniformMatrix3fv, setMatrix<glUniformMatrix3fv, 9, int>),
        GL_OWN(uniformMatrix4fv, glUniformMatrix4fv, setMatrix<glUniformMatrix4fv, 16, bool>),

        GL(EnableVertexAttribArray), GL(DisableVertexAttribArray), GL(VertexAttrib1f), GL(VertexAttrib2f),
        GL(VertexAttrib3f), GL(VertexAttrib4f),
        GL_OWN(vertexAttrib1fv, glVertexAttrib1fv, setAttribute<glVertexAttrib1fv, 1>),
        GL_OWN(vertexAttrib2fv, glVertexAttrib2fv, setAttribute<glVertexAttrib2fv, 2>),
        GL_OWN(vertexAttrib3fv, glVertexAttrib3fv, setAttribute<glVertexAttrib3fv, 3>),
        GL_OWN(vertexAttrib4fv, glVertexAttrib4fv, setAttribute<glVertexAttrib4fv, 4>),
        GL_OWN(vertexAttribPointer, glVertexAttribPointer, vertexAttribPointer),
        GL_OWN(glEnableVertexAttribs, glEnableVertexAttribs, cc::GL::enableVertexAttribs),
        GL_OWN(drawArrays, glDrawArrays, drawArrays),
        Function("drawElements", function([](auto&... a) { drawElements(a...); }, with<GLenum, GLsizei, GLenum, GLint>,
                                     with<GLenum, GLsizei, GLenum, GLint, Numbers>))
            .orError("glDrawElements"),

        GL_HIDDEN(BindBuffer), GL_OWN(bufferData, glBufferData, bufferData),
        GL_OWN(bufferSubData, glBufferSubData, bufferSubData),
        GL_OWN(_createBuffer, glGenBuffers, create<glGenBuffers>),
        GL_OWN(_deleteBuffer, glDeleteBuffers, remove<glDeleteBuffers>),
        GL_OWN(isBuffer, glIsBuffer, holds<glIsBuffer>),

        GL_HIDDEN(BindFramebuffer), GL_HIDDEN(BindRenderbuffer), GL(CheckFramebufferStatus),
        GL(FramebufferRenderbuffer), GL(FramebufferTexture2D), GL(RenderbufferStorage),
        Function("_createFramebuffer", [](double) { return create<glGenFramebuffers>(); }).orError("glGenFramebuffers"),
        Function("_createRenderbuffer", [](double) { return create<glGenRenderbuffers>(); })
            .orError("glGenRenderbuffers"),
        GL_OWN(_deleteFramebuffer, glDeleteFramebuffers, remove<glDeleteFramebuffers>),
        GL_OWN(_deleteRenderbuffer, glDeleteRenderbuffers, remove<glDeleteRenderbuffers>),
        GL_OWN(isFramebuffer, glIsFramebuffer, holds<glIsFramebuffer>),
        GL_OWN(isRenderbuffer, glIsRenderbuffer, holds<glIsRenderbuffer>),

        GL_OWN(_createTexture, glGenTextures, create<glGenTextures>),
        GL_OWN(_deleteTexture, glDeleteTextures, remove<glDeleteTextures>),
        GL_OWN(isTexture, glIsTexture, holds<glIsTexture>), GL(GenerateMipmap), GL(CopyTexImage2D),
        GL(CopyTexSubImage2D), GL(TexParameterf), GL(TexParameteri),
        GL_OWN(getTexParameter, glGetTexParameterfv, textureParameter), GL_OWN(_texImage2D, glTexImage2D, texImage2D),
        Function(
            "_texSubImage2D", function([](auto&... a) { return texSubImage2D(a...); },
                                  with<GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, GLint>,
                                  with<GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, GLint, Numbers>))
            .orError("glTexSubImage2D"),
        GL_OWN(compressedTexImage2D, glCompressedTexImage2D, compressedTexImage2D),
        GL_OWN(compressedTexSubImage2D, glCompressedTexSubImage2D, compressedTexSubImage2D),
        GL_OWN(readPixels, glReadPixels, readPixels))
        .raising(),
};

}
