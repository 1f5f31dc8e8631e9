#pragma once

#include "engine/3d/resource/Effect.h"

#include <set>

namespace H3D {

namespace H3DShaderRes {
enum Param {
    ContextElem = 600,
    SamplerElem,
    UniformElem,
    ContNameStr,
    SampNameStr,
    SampDefTexResI,
    UnifNameStr,
    UnifSizeI,
    UnifDefValueF4
};
}

/// A shader file: the samplers and uniforms that materials fill, and contexts with their GLSL. A context is compiled
/// once for each set of flags that a material asks for.
class ShaderResource : public Resource {
public:
    static constexpr auto type = ResourceType::Shader;

    ShaderResource(const std::string& name, int flags) : Resource(type, "Shader", name, flags) {}

    /// Sets the code that is put in front of all shaders, if they are compiled later.
    static void setPreambles(const std::string& vertex, const std::string& fragment);

    const Effect& getEffect() const { return _effect; }
    ShaderContext* findContext(std::string_view name);
    ShaderCombination* getCombination(ShaderContext& context, std::uint32_t flags);   // null while includes are missing
    /// Compiles it as early as possible, so that the game doesn't stop for it later.
    void preLoadCombination(std::uint32_t flags);
    void compileContexts();   // compiles those with new or changed code

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;
    std::optional<float> getElemParamF(const ElemParam& which) const override;
    bool setElemParamF(const ElemParam& which, float value) override;
    const std::string* getElemParamStr(const ElemParam& which) const override;

private:
    using enum H3DShaderRes::Param;

    bool parse(std::string_view data) override;
    void initDefault() override { _effect = {}; }
    ShaderCombination compileCombination(const ShaderContext& context, std::uint32_t flags) const;

    Effect _effect;
    std::set<std::uint32_t> _preloadMasks;

    static inline std::string _vertPreamble, _fragPreamble;
};

}
