#include "engine/3d/resource/ShaderCombination.h"

#include "engine/3d/device/RenderDevice.h"

namespace H3D {

bool ShaderCombination::compile(const std::string& vertexSource, const std::string& fragmentSource)
{
    constexpr const char* names[] = {"frameBufSize", "viewMat", "viewMatInv", "projMat", "viewProjMat",
        "viewProjMatInv", "viewerPos", "worldMat", "worldNormalMat", "nodeId", "customInstData[0]", "skinMatRows",
        "lightPos", "lightDir", "lightColor", "shadowMats", "shadowMapSize", "shadowBias", "parPosArray",
        "parSizeAndRotArray", "parColorArray"};
    static_assert(std::size(names) == int(EngineUniform::count));

    program = GPUProgram::create(vertexSource, fragmentSource);
    if (!program) return false;
    program->bindSampler("shadowMap", RenderDevice::shadowMapUnit);
    for (std::size_t i = 0; i < std::size(names); ++i) engineUniformLocations[i] = program->findUniform(names[i]);
    return true;
}

}
