#include "engine/renderer/shader/DirectorShaders.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/shader/Shaders.h"

namespace cc {

namespace {

/// For quads that are in world space already.
GLProgram* createQuadProgram(const std::string& fragmentFile)
{
    const std::string fragment = FileUtils::getInstance()->getStringFromFile(fragmentFile);
    if (!fragment.empty()) return GLProgram::createWithByteArrays(ccPositionTextureColor_noMVP_vert, fragment.c_str());
    log("%s is missing or empty", fragmentFile.c_str());
    return nullptr;
}

Vec3 toVec3(const Color3B& color) { return {color.r / 255.0f, color.g / 255.0f, color.b / 255.0f}; }

}

DirectorShaders::DirectorShaders() = default;
DirectorShaders::~DirectorShaders() = default;

void DirectorShaders::createPkmaShader()
{
    if (auto* program = GLProgram::createWithFilenames("res/shader/pkm.vsh", "res/shader/pkm.fsh")) _pkma = program;
}

void DirectorShaders::createOutlineShader(const Vec3& color, float radius, float threshold)
{
    auto* program = createQuadProgram("res/shader/outline.fsh");
    if (!program) return;
    auto* state = GLProgramState::getOrCreateWithGLProgram(program);
    state->setUniformVec3("u_outlineColor", color);
    state->setUniformFloat("u_radius", radius);
    state->setUniformFloat("u_threshold", threshold);
    _outlines.pushBack(state);
}

GLProgramState* DirectorShaders::getOutlineShader(std::ptrdiff_t index) const
{
    return elementAt(_outlines, index);
}

GLProgramState* DirectorShaders::getStrokeProgramState(
    float outlineSize, const Color3B& outlineColor, const Size& textureSize, const Color3B& foregroundColor) const
{
    auto* cache = GLProgramCache::getInstance();
    if (!cache->getGLProgram(shaderNameStroke)) {
        auto* program = createQuadProgram("res/shader/stroke.fsh");
        if (!program) return nullptr;
        cache->addGLProgram(program, shaderNameStroke);
    }
    auto* state = GLProgramState::getOrCreateWithGLProgramName(shaderNameStroke);
    state->setUniformFloat("outlineSize", outlineSize);
    state->setUniformVec3("outlineColor", toVec3(outlineColor));
    state->setUniformVec2("textureSize", {textureSize.width, textureSize.height});
    state->setUniformVec3("foregroundColor", toVec3(foregroundColor));
    return state;
}

}
