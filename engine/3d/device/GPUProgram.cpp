#include "engine/3d/device/GPUProgram.h"

#include "engine/3d/core/Modules.h"

#include <algorithm>

namespace H3D {

namespace {

constexpr std::string_view attributeNames[] = {
    "vertPos", "normal", "tangent", "joints", "weights", "texCoords0", "texCoords1", "parIdx"};

/// Makes lowp and mediump mean highp. A uniform that both stages use must have the same precision in both, or the
/// program doesn't link. Error messages still have the line numbers of the source.
std::string withHighPrecision(std::string source)
{
    const std::size_t start = source.find_first_not_of(" \t\r\n");
    // #version must be first.
    const bool hasVersion = start != source.npos && source.compare(start, 8, "#version") == 0;
    const std::string lines =
        std::string("#define lowp highp\n#define mediump highp\n#line ") + (hasVersion ? "2\n" : "1\n");
    return source.insert(hasVersion ? source.find('\n', start) + 1 : 0, lines);
}

std::string readInfoLog(GLuint object, PFNGLGETSHADERINFOLOGPROC read)
{
    char text[2048] = "";
    read(object, sizeof text, nullptr, text);
    return text;
}

void reportCompilerError(GLenum stage, const std::string& error)
{
    const char* name = stage == GL_VERTEX_SHADER ? "Vertex" : "Fragment";
    Modules::log().write(LogMessage::Info, "%s Shader error occur: The length is %d", name, int(error.size() + 1));
    Modules::log().write(LogMessage::Error, "%s Shader error occur: The error is %s", name, error.c_str());
}

}

std::unique_ptr<GPUProgram> GPUProgram::create(const std::string& vertexSource, const std::string& fragmentSource)
{
    std::unique_ptr<GPUProgram> program(new GPUProgram);
    if (!program->attach(GL_VERTEX_SHADER, vertexSource) || !program->attach(GL_FRAGMENT_SHADER, fragmentSource) ||
        !program->link())
        return nullptr;
    program->findAttributes();
    return program;
}

GLint GPUProgram::bindSampler(const char* name, int unit) const
{
    const GLint location = findUniform(name);
    use();
    glUniform1i(location, unit);
    return location;
}

bool GPUProgram::attach(GLenum stage, const std::string& source)
{
    const std::string text = withHighPrecision(source);
    const char* characters = text.c_str();
    const GLuint shader = glCreateShader(stage);
    glShaderSource(shader, 1, &characters, nullptr);
    glCompileShader(shader);
    GLint isCompiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (isCompiled) glAttachShader(_name, shader);
    else reportCompilerError(stage, readInfoLog(shader, glGetShaderInfoLog));
    glDeleteShader(shader);   // OpenGL deletes it together with the program
    return isCompiled;
}

bool GPUProgram::link()
{
    for (GLuint i = 0; i < std::size(attributeNames); ++i) glBindAttribLocation(_name, i, attributeNames[i].data());
    glLinkProgram(_name);
    GLint isLinked = GL_FALSE;
    glGetProgramiv(_name, GL_LINK_STATUS, &isLinked);
    if (!isLinked)
        Modules::log().write(LogMessage::Error, "[Linking]\n%s", readInfoLog(_name, glGetProgramInfoLog).c_str());
    return isLinked;
}

void GPUProgram::findAttributes()
{
    GLint count = 0;
    glGetProgramiv(_name, GL_ACTIVE_ATTRIBUTES, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[32] = "";
        GLint size;
        GLenum type;
        glGetActiveAttrib(_name, i, sizeof name, nullptr, &size, &type, name);
        _attributes |= bitOf(Attribute(std::ranges::find(attributeNames, std::string_view(name)) - attributeNames));
    }
}

}
