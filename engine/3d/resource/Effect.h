// What a shader file declares.
#pragma once

#include "engine/3d/device/RenderState.h"
#include "engine/3d/resource/CodeResource.h"
#include "engine/3d/resource/ShaderCombination.h"
#include "engine/3d/resource/TextureResource.h"

#include <map>

namespace H3D {

struct ShaderUniform {
    std::string name;
    int size = 4;   // or 1
    std::array<float, 4> defaultValue{};
};

struct ShaderSampler {
    std::string name;
    TextureType type = TextureType::Tex2D;
    RefPtr<TextureResource> defaultTexture{};
    int textureUnit = -1;
    SamplerState state{};
};

/// One way to draw, such as "with the light of one lamp". Pipelines and lights ask for it by name.
struct ShaderContext {
    std::string name;
    RenderState state{};
    RefPtr<CodeResource> vertexSection{}, fragmentSection{};

    std::optional<ShaderCode> vertexCode{}, fragmentCode{};      // both, once all that they include is there
    std::map<std::uint32_t, ShaderCombination> combinations{};   // by their flags
};

struct Effect {
    /// Empty, or what is wrong with the file.
    std::string read(std::string_view file);

    std::vector<ShaderUniform> uniforms;
    std::vector<ShaderSampler> samplers;
    std::vector<ShaderContext> contexts;
};

}
