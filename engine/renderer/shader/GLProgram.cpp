#include "engine/renderer/shader/GLProgram.h"

#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/gl/GLState.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace cc {

namespace {

enum Builtin { P_MATRIX, MV_MATRIX, MVP_MATRIX, TIME, SIN_TIME, COS_TIME, RANDOM01, SAMPLER0, SAMPLER3 = SAMPLER0 + 3 };
constexpr const char* builtinNames[]{GLProgram::UNIFORM_NAME_P_MATRIX, GLProgram::UNIFORM_NAME_MV_MATRIX,
    GLProgram::UNIFORM_NAME_MVP_MATRIX, GLProgram::UNIFORM_NAME_TIME, GLProgram::UNIFORM_NAME_SIN_TIME,
    GLProgram::UNIFORM_NAME_COS_TIME, GLProgram::UNIFORM_NAME_RANDOM01, GLProgram::UNIFORM_NAME_SAMPLER0,
    GLProgram::UNIFORM_NAME_SAMPLER1, GLProgram::UNIFORM_NAME_SAMPLER2, GLProgram::UNIFORM_NAME_SAMPLER3};

// A uniform that both stages use must have one precision, or the program does not link.
constexpr const char *vertexPrecision = "#define lowp highp\n#define mediump highp\nprecision highp float;\n",
                     *fragmentPrecision = "#define lowp highp\n#define mediump highp\nprecision mediump float;\n";
constexpr const char* builtinUniforms = R"(uniform mat4 CC_PMatrix;
uniform mat4 CC_MVMatrix;
uniform mat4 CC_MVPMatrix;
uniform vec4 CC_Time;
uniform vec4 CC_SinTime;
uniform vec4 CC_CosTime;
uniform vec4 CC_Random01;
uniform sampler2D CC_Texture0;
uniform sampler2D CC_Texture1;
uniform sampler2D CC_Texture2;
uniform sampler2D CC_Texture3;
//CC INCLUDES END

)";

/// Cuts the "#extension" lines out of a source: they are valid only above all declarations, also those of the engine.
std::string takeExtensions(std::string& source)
{
    constexpr auto npos = std::string::npos;
    std::string lines;
    for (auto at = source.find("#extension"); at != npos; at = source.find("#extension", at)) {
        const std::size_t before = at == 0 ? npos : source.find_last_not_of(" \t", at - 1);
        const std::size_t end = std::min(source.find('\n', at), source.size());
        if (before != npos && source[before] != '\n') {   // in a comment
            at = end;
            continue;
        }
        lines += source.substr(at, end - at) + '\n';
        source.erase(at, end - at);
    }
    return lines;
}

std::string readSource(const std::string& file)
{
    std::string source = FileUtils::getInstance()->getStringFromFile(file);
    if (source.empty()) complain(file + ": no such shader");
    return source;
}

std::string infoLog(GLuint object, decltype(glGetShaderiv) getNumber, decltype(glGetShaderInfoLog) getText)
{
    GLint length = 0;
    if (object) getNumber(object, GL_INFO_LOG_LENGTH, &length);
    if (length < 1) return {};
    std::string text(length, '\0');
    getText(object, length, &length, text.data());
    text.resize(length);
    text.erase(text.find_last_not_of('\n') + 1);
    return text;
}

/// Calls `add(size, type, name)` for each active uniform or attribute.
template<class Add> void forEachActive(GLuint program, GLenum number, decltype(glGetActiveUniform) get, Add&& add)
{
    GLint count = 0;
    glGetProgramiv(program, number, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[256];
        GLint size = 0;
        GLenum type = 0;
        get(program, i, sizeof name, nullptr, &size, &type, name);
        add(size, type, std::string(name));
    }
}

template<class T> T* find(std::unordered_map<std::string, T>& map, const std::string& name)
{
    auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
}

}

GLProgram* GLProgram::createWithByteArrays(const char* vertexSource, const char* fragmentSource)
{
    return cc::create<GLProgram>(
        [&](GLProgram& program) { return program.initWithByteArrays(vertexSource, fragmentSource) && program.link(); });
}

GLProgram* GLProgram::createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile)
{
    return cc::create<GLProgram>(
        [&](GLProgram& program) { return program.initWithFilenames(vertexFile, fragmentFile) && program.link(); });
}

GLProgram::GLProgram() { _builtInUniforms.fill(-1); }

GLProgram::~GLProgram()
{
    if (_program) GL::deleteProgram(_program);
    glDeleteShader(_vertShader);
    glDeleteShader(_fragShader);
}

bool GLProgram::initWithByteArrays(const char* vertexSource, const char* fragmentSource)
{
    if (_program) GL::deleteProgram(_program);
    _program = glCreateProgram();
    _isLinked = false;
    _sentValues.clear();
    return compileShader(_vertShader, GL_VERTEX_SHADER, vertexSource) &&
           compileShader(_fragShader, GL_FRAGMENT_SHADER, fragmentSource);
}

bool GLProgram::initWithFilenames(const std::string& vertexFile, const std::string& fragmentFile)
{
    _name = vertexFile + " with " + fragmentFile;
    const std::string vertex = readSource(vertexFile), fragment = readSource(fragmentFile);
    return !vertex.empty() && !fragment.empty() && initWithByteArrays(vertex.c_str(), fragment.c_str());
}

/// A stage without a source has no shader.
bool GLProgram::compileShader(GLuint& shader, GLenum type, const char* source)
{
    glDeleteShader(std::exchange(shader, 0));
    if (!source) return true;
    shader = glCreateShader(type);
    const std::string predefined = getPredefinedShader(type);
    std::string body = source;
    const std::string extensions = takeExtensions(body);
    const char* precision = type == GL_VERTEX_SHADER ? vertexPrecision : fragmentPrecision;
    const char* texts[]{extensions.c_str(), precision, builtinUniforms, predefined.c_str(),
        "#line 1\n",   // errors name the lines of the caller's source
        body.c_str()};
    glShaderSource(shader, std::size(texts), texts, nullptr);
    glCompileShader(shader);
    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) glAttachShader(_program, shader);
    else
        log("%s: the %s shader does not compile: %s", _name.c_str(), type == GL_VERTEX_SHADER ? "vertex" : "fragment",
            infoLog(shader, glGetShaderiv, glGetShaderInfoLog).c_str());
    return compiled;
}

bool GLProgram::link()
{
    if (!_program) return log("%s has no shaders to link", _name.c_str()), false;
    constexpr std::pair<const char*, GLuint> slots[]{{ATTRIBUTE_NAME_POSITION, VERTEX_ATTRIB_POSITION},
        {ATTRIBUTE_NAME_COLOR, VERTEX_ATTRIB_COLOR}, {ATTRIBUTE_NAME_TEX_COORD, VERTEX_ATTRIB_TEX_COORD},
        {"a_texcoord", VERTEX_ATTRIB_TEX_COORD}, {ATTRIBUTE_NAME_NORMAL, VERTEX_ATTRIB_NORMAL}};
    for (auto [name, slot] : slots) bindAttribLocation(name, slot);
    glLinkProgram(_program);
    ++_linkCount;
    _sentValues.clear();
    GLint linked = GL_FALSE;
    glGetProgramiv(_program, GL_LINK_STATUS, &linked);
    _isLinked = linked;
    parseVertexAttribs();
    parseUniforms();
    if (linked) updateUniforms();
    else log("%s does not link: %s", _name.c_str(), infoLog(_program, glGetProgramiv, glGetProgramInfoLog).c_str());
    glDeleteShader(std::exchange(_vertShader, 0));
    glDeleteShader(std::exchange(_fragShader, 0));
    return linked;
}

void GLProgram::parseVertexAttribs()
{
    _vertexAttribs.clear();
    forEachActive(_program, GL_ACTIVE_ATTRIBUTES, glGetActiveAttrib, [&](GLint size, GLenum type, std::string name) {
        _vertexAttribs[name] = {GLuint(getAttribLocation(name)), size, type, name};
    });
}

void GLProgram::parseUniforms()
{
    _userUniforms.clear();
    _uniformLocations.clear();
    forEachActive(_program, GL_ACTIVE_UNIFORMS, glGetActiveUniform, [&](GLint size, GLenum type, std::string name) {
        const bool isArray = name.ends_with(']');
        if (isArray) name.resize(name.rfind('['));   // arrays are found by their plain names
        const GLint location = glGetUniformLocation(_program, name.c_str());
        _uniformLocations[name] = location;
        if (!name.starts_with("CC_")) _userUniforms[name] = {location, size, type, name, isArray};
    });
}

void GLProgram::updateUniforms()
{
    std::ranges::transform(builtinNames, _builtInUniforms.begin(), [&](auto name) { return getUniformLocation(name); });
    for (int unit = 0; unit < 4; ++unit) setUniformLocationWith1i(_builtInUniforms[SAMPLER0 + unit], unit);
    if (_isLinked) use();   // the caller often sets its own uniforms next
}

void GLProgram::reset()
{
    _program = _vertShader = _fragShader = 0;
    _isLinked = false;
    _builtInUniforms.fill(-1);
    _sentValues.clear();
}

void GLProgram::bindAttribLocation(const std::string& attributeName, GLuint index) const
{
    if (_program) glBindAttribLocation(_program, index, attributeName.c_str());
}

void GLProgram::use() { GL::useProgram(_isLinked ? _program : 0); }

void GLProgram::setUniformsForBuiltins() { setUniformsForBuiltins(View::matrices.top(MATRIX_STACK_MODELVIEW)); }

void GLProgram::setUniformsForBuiltins(const Mat4& modelView)
{
    const auto& at = _builtInUniforms;
    const Mat4& projection = View::matrices.top(MATRIX_STACK_PROJECTION);
    setUniformLocationWithMatrix4fv(at[P_MATRIX], projection.m, 1);
    setUniformLocationWithMatrix4fv(at[MV_MATRIX], modelView.m, 1);
    if (at[MVP_MATRIX] >= 0) setUniformLocationWithMatrix4fv(at[MVP_MATRIX], (projection * modelView).m, 1);
    if (std::max({at[TIME], at[SIN_TIME], at[COS_TIME]}) >= 0) {
        const float t = View::time;
        setUniformLocationWith4f(at[TIME], t / 10, t, t * 2, t * 4);
        setUniformLocationWith4f(at[SIN_TIME], t / 8, t / 4, t / 2, std::sin(t));
        setUniformLocationWith4f(at[COS_TIME], t / 8, t / 4, t / 2, std::cos(t));
    }
    if (at[RANDOM01] >= 0) {
        GLfloat numbers[4];
        for (GLfloat& number : numbers) number = rand() * 0x1p-31f;
        setUniformLocationWith4fv(at[RANDOM01], numbers, 1);
    }
}

GLuint GLProgram::getFreeTextureUnit() const
{
    GLuint unit = 4;
    while (unit > 1 && _builtInUniforms[SAMPLER0 + unit - 1] < 0) --unit;
    return unit;
}

Uniform* GLProgram::getUniform(const std::string& name) { return find(_userUniforms, name); }

VertexAttrib* GLProgram::getVertexAttrib(const std::string& name) { return find(_vertexAttribs, name); }

GLint GLProgram::getAttribLocation(const std::string& name) const
{
    return _isLinked ? glGetAttribLocation(_program, name.c_str()) : -1;
}

GLint GLProgram::getUniformLocation(const std::string& name) const
{
    if (!_isLinked) return -1;
    // Some are needed in each frame, and asking the driver would block.
    const auto known = _uniformLocations.find(name);
    if (known != _uniformLocations.end()) return known->second;
    return name.ends_with(']') ? glGetUniformLocation(_program, name.c_str()) : -1;   // an element of an array
}

std::string GLProgram::getVertexShaderLog() const { return infoLog(_vertShader, glGetShaderiv, glGetShaderInfoLog); }

std::string GLProgram::getFragmentShaderLog() const { return infoLog(_fragShader, glGetShaderiv, glGetShaderInfoLog); }

std::string GLProgram::getDescription() const
{
    return StringUtils::format("<GLProgram = %08zX | Program = %i, VertexShader = %i, FragmentShader = %i>",
        std::size_t(this), _program, _vertShader, _fragShader);
}

/// Whether the location doesn't have this value yet. If so, remembers the value and puts the program into use.
bool GLProgram::isNewValue(GLint location, std::span<const std::byte> value)
{
    if (location < 0 || !_isLinked) return false;
    auto sent = std::ranges::find(_sentValues, location, &SentValue::location);
    if (sent == _sentValues.end()) _sentValues.push_back({location, {value.begin(), value.end()}});
    else if (std::ranges::equal(sent->bytes, value)) return false;
    else sent->bytes.assign(value.begin(), value.end());
    use();
    return true;
}

void GLProgram::send(GLint location, unsigned size, const GLint* values, unsigned count)
{
    constexpr decltype(&glUniform1iv) functions[]{glUniform1iv, glUniform2iv, glUniform3iv, glUniform4iv};
    if (isNewValue(location, std::as_bytes(std::span(values, size * count))))
        functions[size - 1](location, count, values);
}

void GLProgram::send(GLint location, unsigned size, const GLfloat* values, unsigned count)
{
    constexpr decltype(&glUniform1fv) functions[]{glUniform1fv, glUniform2fv, glUniform3fv, glUniform4fv};
    if (isNewValue(location, std::as_bytes(std::span(values, size * count))))
        functions[size - 1](location, count, values);
}

void GLProgram::sendMatrices(GLint location, unsigned side, const GLfloat* values, unsigned count)
{
    constexpr decltype(&glUniformMatrix2fv) functions[]{glUniformMatrix2fv, glUniformMatrix3fv, glUniformMatrix4fv};
    if (isNewValue(location, std::as_bytes(std::span(values, side * side * count))))
        functions[side - 2](location, count, GL_FALSE, values);
}

std::string GLProgram::getPredefinedShader(GLenum type) const
{
    return type == GL_VERTEX_SHADER
               ? "void setAlphaCoord(vec2 texCoord) {}\n\n"
               : "vec4 getColor(sampler2D tex, vec2 texCoord) { return texture2D(tex, texCoord); }\n\n";
}

std::string GLProgramETC1AtlasAlpha::getPredefinedShader(GLenum type) const
{
    if (type == GL_VERTEX_SHADER)
        return R"(varying vec2 CC_AlphaCoord;
void setAlphaCoord(vec2 texCoord) { CC_AlphaCoord = texCoord + vec2(0.0, 0.5); }

)";
    return R"(varying vec2 CC_AlphaCoord;
vec4 getColor(sampler2D tex, vec2 texCoord)
{
    float alpha = texture2D(tex, CC_AlphaCoord).r;
    return vec4(texture2D(tex, texCoord).rgb * alpha, alpha);
}

)";
}

}
