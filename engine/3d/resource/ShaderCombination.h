#pragma once

#include "engine/3d/device/GPUProgram.h"

#include <array>
#include <vector>

namespace H3D {

/// The uniforms that the renderer fills, for the programs that have them under these names.
enum class EngineUniform {
    frameBufSize,
    viewMat,
    viewMatInv,
    projMat,
    viewProjMat,
    viewProjMatInv,
    viewerPos,
    worldMat,
    worldNormalMat,
    nodeId,
    customInstData,
    skinMatRows,
    lightPos,
    lightDir,
    lightColor,
    shadowMats,
    shadowMapSize,
    shadowBias,
    parPosArray,
    parSizeAndRotArray,
    parColorArray,
    count
};

/// The program of a context for one set of flags, and where its uniforms are: -1 for those that it lacks.
struct ShaderCombination {
    bool compile(const std::string& vertexSource, const std::string& fragmentSource);
    GLint operator[](EngineUniform uniform) const { return engineUniformLocations[int(uniform)]; }

    std::unique_ptr<GPUProgram> program;   // null when it did not compile
    std::array<GLint, int(EngineUniform::count)> engineUniformLocations{};
    std::vector<GLint> samplerLocations, uniformLocations;   // in the order of the shader's own
    unsigned uniformStamp = 0;                               // of the view that the program knows
};

}
