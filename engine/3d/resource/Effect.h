// The declarations in a shader file.
#pragma once

#include "engine/3d/device/RenderState.h"
#include "engine/3d/resource/CodeResource.h"
#include "engine/3d/resource/ShaderCombination.h"
#include "engine/3d/resource/TextureResource.h"

#include <map>

namespace H3D {

struct ShaderUniform {
    std::string name;
    int size = 4;   // number of floats: 4 or 1
    std::array<float, 4> defaultValue{};
};

struct ShaderSampler {
    std::string name;
    TextureType type = TextureType::Tex2D;
    RefPtr<TextureResource> defaultTexture{};
    int textureUnit = -1;
    SamplerState state{};
};

/// The code and render states for one purpose, such as "draw with one light". Pipelines and lights select it by name.
struct ShaderContext {
    std::string name;
    RenderState state{};
    RefPtr<CodeResource> vertexSection{}, fragmentSection{};

    std::optional<ShaderCode> vertexCode{}, fragmentCode{};      // both are set once all includes are loaded
    std::map<std::uint32_t, ShaderCombination> combinations{};   // by their flags
};

struct Effect {
    /// Returns an error message, or an empty text.
    std::string read(std::string_view file);

    std::vector<ShaderUniform> uniforms;
    std::vector<ShaderSampler> samplers;
    std::vector<ShaderContext> contexts;
};

}
