#pragma once

#include "engine/3d/device/GPUProgram.h"

#include <array>
#include <vector>

namespace H3D {

/// The uniforms that the renderer sets, in programs that have uniforms with these names.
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

/// A context's program for one set of flags, and the locations of its uniforms. Unused uniforms have -1.
struct ShaderCombination {
    bool compile(const std::string& vertexSource, const std::string& fragmentSource);
    GLint operator[](EngineUniform uniform) const { return engineUniformLocations[int(uniform)]; }

    std::unique_ptr<GPUProgram> program;   // null when it did not compile
    std::array<GLint, int(EngineUniform::count)> engineUniformLocations{};
    std::vector<GLint> samplerLocations, uniformLocations;   // in the order of Effect::samplers and Effect::uniforms
    unsigned uniformStamp = 0;                               // of the view and light that were last sent to the program
};

}
