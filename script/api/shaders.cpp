#include "engine/base/Value.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/Texture2D.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

/// Sets `count` elements of an array, if the script gave enough numbers for them.
template<int numbers, auto set, class Number>
void setArray(GLProgram& self, GLint location, const std::vector<Number>& values, unsigned count)
{
    if (count <= values.size() / numbers) (self.*set)(location, values.data(), count);
}

template<class Program> Program* makeProgram(const OrEmpty<string>& vertexFile, const OrEmpty<string>& fragmentFile)
{
    auto* program = made<Program>();
    program->initWithFilenames(vertexFile, fragmentFile);
    return program;
}

/// Converts a uniform or an attribute of a program to a table, or to nil when there is none.
template<class Variable> Value describe(const Variable* variable)
{
    if (!variable) return {};
    return ValueMap{
        {"name", Value(variable->name)}, {"size", Value(variable->size)}, {"type", Value(int(variable->type))}};
}

/// `offset` is a position in the buffer that is bound when the program draws.
void setVertexAttribPointer(GLProgramState& self, const string& name, GLint size, GLenum type, bool normalized,
    GLsizei stride, std::intptr_t offset)
{
    self.setVertexAttribPointer(name, size, type, normalized, stride, reinterpret_cast<const void*>(offset));
}

void setVertexAttribPointer(GLProgramState& self, const string& name, GLint size, GLenum type, bool normalized,
    GLsizei stride, const std::vector<OrEmpty<float>>& numbers, std::size_t count)
{
    if (numbers.size() != count) return;
    self.setVertexAttribArray(name, size, type, normalized, stride, std::vector<float>(numbers.begin(), numbers.end()));
}

void setFloats(GLProgram& self, GLint location, float x) { self.setUniformLocationWith1f(location, x); }
void setFloats(GLProgram& self, GLint location, float x, float y) { self.setUniformLocationWith2f(location, x, y); }
void setFloats(GLProgram& self, GLint location, float x, float y, float z)
{
    self.setUniformLocationWith3f(location, x, y, z);
}
void setFloats(GLProgram& self, GLint location, float x, float y, float z, float w)
{
    self.setUniformLocationWith4f(location, x, y, z, w);
}

}

const Classes shaders = {
    CLASS(GLProgram, Ref,
        PLAIN(createWithByteArrays, createWithFilenames, initWithByteArrays, initWithFilenames, link, use, reset,
            updateUniforms, bindAttribLocation, getProgram, getAttribLocation, getUniformLocation,
            getUniformLocationForName, getVertexShaderLog, getFragmentShaderLog, setUniformLocationWith2i,
            setUniformLocationWith3i, setUniformLocationWith4i),
        FN(setUniformsForBuiltins, with<>, with<Mat4>), {"setUniformLocationI32", calls<&T::setUniformLocationWith1i>},
        {"setUniformLocationWith2iv", calls<setArray<2, &T::setUniformLocationWith2iv, GLint>>},
        {"setUniformLocationWith3iv", calls<setArray<3, &T::setUniformLocationWith3iv, GLint>>},
        {"setUniformLocationWith4iv", calls<setArray<4, &T::setUniformLocationWith4iv, GLint>>},
        {"setUniformLocationWithMatrix2fv", calls<setArray<4, &T::setUniformLocationWithMatrix2fv, GLfloat>>},
        {"setUniformLocationWithMatrix3fv", calls<setArray<9, &T::setUniformLocationWithMatrix3fv, GLfloat>>},
        {"setUniformLocationWithMatrix4fv", calls<setArray<16, &T::setUniformLocationWithMatrix4fv, GLfloat>>},
        {"setUniformLocationF32",
            method<T>([](auto& self, auto... a) { setFloats(self, a...); }, with<GLint, float>,
                with<GLint, float, float>, with<GLint, float, float, float>, with<GLint, float, float, float, float>)},
        {"getUniform", [](GLProgram& self, const string& name) { return describe(self.getUniform(name)); }},
        {"getVertexAttrib", [](GLProgram& self, const string& name) { return describe(self.getVertexAttrib(name)); }},
        {"create", calls<makeProgram<GLProgram>>}, {"new", calls<made<GLProgram>>}),
    CLASS(GLProgramETC1AtlasAlpha, GLProgram, {"create", calls<makeProgram<GLProgramETC1AtlasAlpha>>}),

    CLASS(GLProgramState, Ref,
        PLAIN(getOrCreateWithGLProgram, getOrCreateWithGLProgramName, setGLProgram, getGLProgram, apply, setUniformInt,
            setUniformFloat, setUniformVec2, setUniformVec3, setUniformVec4, setUniformMat4, getUniformCount,
            getVertexAttribCount, getVertexAttribsFlags),
        {"setVertexAttribPointer",
            method<T>([](auto&... a) { setVertexAttribPointer(a...); },
                with<string, GLint, GLenum, bool, GLsizei, std::intptr_t>,
                with<string, GLint, GLenum, bool, GLsizei, std::vector<OrEmpty<float>>, std::size_t>)},
        FN(setUniformTexture, with<string, GLuint>, with<string, Texture2D*>),
        STATIC(create, with<GLProgram*>, with<string>)),

    CLASS(GLProgramCache, Ref,
        PLAIN(getInstance, destroyInstance, getGLProgram, addGLProgram, loadDefaultGLPrograms, reloadDefaultGLPrograms),
        {"new", calls<made<GLProgramCache>>}),
};

}
