#include "engine/renderer/shader/GLProgramCache.h"

#include "engine/renderer/shader/Shaders.h"

#include <algorithm>
#include <iterator>

namespace cc {

namespace {

enum AlphaFrom { TEXTURE, ATLAS, SECOND_TEXTURE };

struct BuiltinProgram {
    const char* key;
    const char *vertexSource, *fragmentSource;
    AlphaFrom alpha = TEXTURE;
};

using P = GLProgram;
constexpr BuiltinProgram builtinPrograms[]{
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR, ccPositionTextureColor_vert, ccPositionTextureColor_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_ETC1_ATLAS_ALPHA, ccPositionTextureColor_vert, ccPositionTextureColor_frag,
        ATLAS},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_KTXA, ccPositionTextureColor_vert, ccPositionTextureColor_frag,
        SECOND_TEXTURE},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP, ccPositionTextureColor_noMVP_vert, ccPositionTextureColor_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_KTXA, ccPositionTextureColor_noMVP_vert, ccPositionTextureColor_frag,
        SECOND_TEXTURE},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_ETC1_ATLAS_ALPHA, ccPositionTextureColor_noMVP_vert,
        ccPositionTextureColor_frag, ATLAS},
    {P::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST, ccPositionTextureColor_vert, ccPositionTextureColorAlphaTest_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV, ccPositionTextureColor_noMVP_vert,
        ccPositionTextureColorAlphaTest_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV_KTXA, ccPositionTextureColor_noMVP_vert,
        ccPositionTextureColorAlphaTest_frag, SECOND_TEXTURE},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE, ccPositionTextureColor_vert, ccPositionTextureColor_Palette_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_KTXA, ccPositionTextureColor_vert,
        ccPositionTextureColor_Palette_frag, SECOND_TEXTURE},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP, ccPositionTextureColor_noMVP_vert,
        ccPositionTextureColor_Palette_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP_KTXA, ccPositionTextureColor_noMVP_vert,
        ccPositionTextureColor_Palette_frag, SECOND_TEXTURE},
    {P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP_ETC1_ATLAS_ALPHA, ccPositionTextureColor_noMVP_vert,
        ccPositionTextureColor_Palette_frag, ATLAS},
    {P::SHADER_NAME_POSITION_COLOR, ccPositionColor_vert, ccPositionColor_frag},
    {P::SHADER_NAME_POSITION_COLOR_NO_MVP, ccPositionTextureColor_noMVP_vert, ccPositionColor_frag},
    {P::SHADER_NAME_POSITION_TEXTURE, ccPositionTexture_vert, ccPositionTexture_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_U_COLOR, ccPositionTexture_vert, ccPositionTexture_uColor_frag},
    {P::SHADER_NAME_POSITION_TEXTURE_A8_COLOR, ccPositionTextureColor_vert, ccPositionTextureA8Color_frag},
    {P::SHADER_NAME_POSITION_U_COLOR, ccPosition_uColor_vert, ccPositionColor_frag},
    {P::SHADER_NAME_POSITION_LENGTH_TEXTURE_COLOR, ccPositionColorLengthTexture_vert,
        ccPositionColorLengthTexture_frag},
    {P::SHADER_NAME_LABEL_DISTANCEFIELD_NORMAL, ccPositionTextureColor_vert, ccLabelDistanceFieldNormal_frag},
    {P::SHADER_NAME_LABEL_DISTANCEFIELD_GLOW, ccPositionTextureColor_vert, ccLabelDistanceFieldGlow_frag},
    {P::SHADER_NAME_LABEL_NORMAL, ccPositionTextureColor_vert, ccLabelNormal_frag},
    {P::SHADER_NAME_LABEL_OUTLINE, ccPositionTextureColor_vert, ccLabelOutline_frag},
    {P::SHADER_3D_POSITION, cc3D_PositionTex_vert, cc3D_Color_frag},
    {P::SHADER_3D_POSITION_TEXTURE, cc3D_PositionTex_vert, ccPositionTexture_uColor_frag},
};

bool load(GLProgram& program, const BuiltinProgram& builtin)
{
    const std::string alpha = builtin.alpha == SECOND_TEXTURE ? ccSeparateAlpha_frag : "";
    return program.initWithByteArrays(builtin.vertexSource, (alpha + builtin.fragmentSource).c_str()) && program.link();
}

RefPtr<GLProgram> compile(const BuiltinProgram& builtin)
{
    auto program = RefPtr<GLProgram>::adopt(builtin.alpha == ATLAS ? new GLProgramETC1AtlasAlpha : new GLProgram);
    return load(*program, builtin) ? program : nullptr;
}

}

GLProgram* GLProgramCache::getGLProgram(const std::string& key)
{
    if (auto* program = _programs.at(key)) return program;
    auto builtin = std::ranges::find(builtinPrograms, key, &BuiltinProgram::key);
    // Only the shared cache has the built-in programs.
    if (this != s_instance || builtin == std::end(builtinPrograms)) return nullptr;
    return addBuiltin(key, compile(*builtin));
}

void GLProgramCache::addGLProgram(GLProgram* program, const std::string& key)
{
    if (program && !getGLProgram(key)) _programs.insert(key, program);
}

bool GLProgramCache::isBuiltin(const GLProgram* program) const
{
    return std::ranges::find(_builtins, program) != _builtins.end();
}

void GLProgramCache::loadDefaultGLPrograms()
{
    for (const auto& builtin : builtinPrograms)
        if (!_programs.at(builtin.key)) addBuiltin(builtin.key, compile(builtin));
}

void GLProgramCache::reloadDefaultGLPrograms()
{
    for (const auto& builtin : builtinPrograms) {
        auto* program = _programs.at(builtin.key);
        if (!program) continue;
        program->reset();
        load(*program, builtin);
    }
}

GLProgram* GLProgramCache::addBuiltin(const std::string& key, GLProgram* program)
{
    if (!program) return nullptr;
    _programs.insert(key, program);
    _builtins.push_back(program);
    return program;
}

}
