#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Mat4.h"

#include <GLES2/gl2.h>

#include <array>
#include <cstddef>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace cc {

struct Uniform {
    GLint location = -1;
    GLint size = 0;   // array elements, up to the last one that the shaders read
    GLenum type = 0;
    std::string name;
    bool isArray = false;
};
struct VertexAttrib {
    GLuint index = 0;
    GLint size = 0;
    GLenum type = 0;
    std::string name;
};

/// A linked pair of shaders. Their sources may use the uniforms and functions that the engine inserts at their top.
class GLProgram : public Ref {
public:
    // The attributes of slots 0 to 3.
    static constexpr const char *ATTRIBUTE_NAME_POSITION = "a_position", *ATTRIBUTE_NAME_COLOR = "a_color",
                                *ATTRIBUTE_NAME_TEX_COORD = "a_texCoord", *ATTRIBUTE_NAME_NORMAL = "a_normal";
    enum { VERTEX_ATTRIB_POSITION, VERTEX_ATTRIB_COLOR, VERTEX_ATTRIB_TEX_COORD, VERTEX_ATTRIB_NORMAL };

    static constexpr const char *UNIFORM_NAME_P_MATRIX = "CC_PMatrix", *UNIFORM_NAME_MV_MATRIX = "CC_MVMatrix",
                                *UNIFORM_NAME_MVP_MATRIX = "CC_MVPMatrix", *UNIFORM_NAME_TIME = "CC_Time",
                                *UNIFORM_NAME_SIN_TIME = "CC_SinTime", *UNIFORM_NAME_COS_TIME = "CC_CosTime",
                                *UNIFORM_NAME_RANDOM01 = "CC_Random01", *UNIFORM_NAME_SAMPLER0 = "CC_Texture0",
                                *UNIFORM_NAME_SAMPLER1 = "CC_Texture1", *UNIFORM_NAME_SAMPLER2 = "CC_Texture2",
                                *UNIFORM_NAME_SAMPLER3 = "CC_Texture3",
                                *UNIFORM_NAME_ALPHA_TEST_VALUE = "CC_alpha_value";

    // The built-in programs, by their keys in GLProgramCache.
    static constexpr const char
        *SHADER_NAME_POSITION_TEXTURE_COLOR = "ShaderPositionTextureColor",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_ETC1_ATLAS_ALPHA = "ShaderPositionTextureColor__ETC1AtlasAlpha",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_KTXA = "ShaderPositionTextureColor_KTXA",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP = "ShaderPositionTextureColor_noMVP",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_KTXA = "ShaderPositionTextureColor_noMVP_KTXA",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_ETC1_ATLAS_ALPHA = "ShaderPositionTextureColor_noMVP_ETC1AtlasAlpha",
        *SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST = "ShaderPositionTextureColorAlphaTest",
        *SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV = "ShaderPositionTextureColorAlphaTest_NoMV",
        *SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV_KTXA = "ShaderPositionTextureColorAlphaTest_NoMV_KTXA",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE = "ShaderPositionTextureColor_Palette",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_KTXA = "ShaderPositionTextureColor_Palette_KTXA",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP = "ShaderPositionTextureColor_Palette_noMVP",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP_KTXA = "ShaderPositionTextureColor_Palette_noMVP_KTXA",
        *SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP_ETC1_ATLAS_ALPHA =
            "ShaderPositionTextureColor_Palette_noMVP_ETC1AtlasAlpha",
        *SHADER_NAME_POSITION_COLOR = "ShaderPositionColor",
        *SHADER_NAME_POSITION_COLOR_NO_MVP = "ShaderPositionColor_noMVP",
        *SHADER_NAME_POSITION_TEXTURE = "ShaderPositionTexture",
        *SHADER_NAME_POSITION_TEXTURE_U_COLOR = "ShaderPositionTexture_uColor",
        *SHADER_NAME_POSITION_TEXTURE_A8_COLOR = "ShaderPositionTextureA8Color",
        *SHADER_NAME_POSITION_U_COLOR = "ShaderPosition_uColor",
        *SHADER_NAME_POSITION_LENGTH_TEXTURE_COLOR = "ShaderPositionLengthTextureColor",
        *SHADER_NAME_LABEL_DISTANCEFIELD_NORMAL = "ShaderLabelDFNormal",
        *SHADER_NAME_LABEL_DISTANCEFIELD_GLOW = "ShaderLabelDFGlow", *SHADER_NAME_LABEL_NORMAL = "ShaderLabelNormal",
        *SHADER_NAME_LABEL_OUTLINE = "ShaderLabelOutline", *SHADER_3D_POSITION = "Shader3DPosition",
        *SHADER_3D_POSITION_TEXTURE = "Shader3DPositionTexture";

    static GLProgram* createWithByteArrays(const char* vertexSource, const char* fragmentSource);
    static GLProgram* createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile);
    GLProgram();
    ~GLProgram() override;

    bool initWithByteArrays(const char* vertexSource, const char* fragmentSource);
    bool initWithFilenames(const std::string& vertexFile, const std::string& fragmentFile);
    bool link();
    void updateUniforms();   // looks up the engine's uniforms; link does this too
    void reset();            // forgets the OpenGL objects of a lost context
    void bindAttribLocation(const std::string& attributeName, GLuint index) const;   // call it before link

    void use();
    void setUniformsForBuiltins();   // with the Director's model-view matrix
    void setUniformsForBuiltins(const Mat4& modelView);

    GLuint getProgram() const { return _program; }
    GLuint getFreeTextureUnit() const;                     // the first one behind those of CC_Texture0 to CC_Texture3
    unsigned getLinkCount() const { return _linkCount; }   // uniform locations may change when this changes
    Uniform* getUniform(const std::string& name);
    VertexAttrib* getVertexAttrib(const std::string& name);
    const std::unordered_map<std::string, Uniform>& getUserUniforms() const { return _userUniforms; }
    const std::unordered_map<std::string, VertexAttrib>& getVertexAttribs() const { return _vertexAttribs; }
    GLint getAttribLocation(const std::string& name) const;
    GLint getUniformLocation(const std::string& name) const;
    GLint getUniformLocationForName(const char* name) const { return getUniformLocation(name); }
    std::string getVertexShaderLog() const;
    std::string getFragmentShaderLog() const;
    virtual std::string getDescription() const;

    // Each sets a uniform of this program, also while another program is in use. A location below 0 is ignored.
    void setUniformLocationWith1i(GLint at, GLint i1) { send(at, {i1}); }
    void setUniformLocationWith2i(GLint at, GLint i1, GLint i2) { send(at, {i1, i2}); }
    void setUniformLocationWith3i(GLint at, GLint i1, GLint i2, GLint i3) { send(at, {i1, i2, i3}); }
    void setUniformLocationWith4i(GLint at, GLint i1, GLint i2, GLint i3, GLint i4) { send(at, {i1, i2, i3, i4}); }
    void setUniformLocationWith1f(GLint at, GLfloat f1) { send(at, {f1}); }
    void setUniformLocationWith2f(GLint at, GLfloat f1, GLfloat f2) { send(at, {f1, f2}); }
    void setUniformLocationWith3f(GLint at, GLfloat f1, GLfloat f2, GLfloat f3) { send(at, {f1, f2, f3}); }
    void setUniformLocationWith4f(GLint at, GLfloat f1, GLfloat f2, GLfloat f3, GLfloat f4)
    {
        send(at, {f1, f2, f3, f4});
    }
    void setUniformLocationWith2iv(GLint at, const GLint* v, unsigned n) { send(at, 2, v, n); }
    void setUniformLocationWith3iv(GLint at, const GLint* v, unsigned n) { send(at, 3, v, n); }
    void setUniformLocationWith4iv(GLint at, const GLint* v, unsigned n) { send(at, 4, v, n); }
    void setUniformLocationWith2fv(GLint at, const GLfloat* v, unsigned n) { send(at, 2, v, n); }
    void setUniformLocationWith3fv(GLint at, const GLfloat* v, unsigned n) { send(at, 3, v, n); }
    void setUniformLocationWith4fv(GLint at, const GLfloat* v, unsigned n) { send(at, 4, v, n); }
    void setUniformLocationWithMatrix2fv(GLint at, const GLfloat* v, unsigned n) { sendMatrices(at, 2, v, n); }
    void setUniformLocationWithMatrix3fv(GLint at, const GLfloat* v, unsigned n) { sendMatrices(at, 3, v, n); }
    void setUniformLocationWithMatrix4fv(GLint at, const GLfloat* v, unsigned n) { sendMatrices(at, 4, v, n); }

protected:
    virtual std::string getPredefinedShader(GLenum type) const;

private:
    struct SentValue {
        GLint location;
        std::vector<std::byte> bytes;
    };

    bool compileShader(GLuint& shader, GLenum type, const char* source);
    void parseVertexAttribs();
    void parseUniforms();
    bool isNewValue(GLint location, std::span<const std::byte> value);
    // `count` elements with `size` numbers each.
    void send(GLint location, unsigned size, const GLint* values, unsigned count);
    void send(GLint location, unsigned size, const GLfloat* values, unsigned count);
    void sendMatrices(GLint location, unsigned side, const GLfloat* values, unsigned count);
    template<class T> void send(GLint location, std::initializer_list<T> numbers)
    {
        send(location, numbers.size(), numbers.begin(), 1);
    }

    GLuint _program = 0, _vertShader = 0, _fragShader = 0;   // the shaders are 0 once the program is linked
    bool _isLinked = false;
    unsigned _linkCount = 0;
    std::string _name = "A shader program";   // for the log
    std::array<GLint, 11> _builtInUniforms;   // locations
    std::vector<SentValue> _sentValues;
    std::unordered_map<std::string, Uniform> _userUniforms;
    std::unordered_map<std::string, GLint> _uniformLocations;   // includes the engine's uniforms
    std::unordered_map<std::string, VertexAttrib> _vertexAttribs;
};

/// For textures that keep their alpha in the lower half of the same image.
class GLProgramETC1AtlasAlpha : public GLProgram {
protected:
    std::string getPredefinedShader(GLenum type) const override;
};

}
