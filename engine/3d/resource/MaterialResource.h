#pragma once

#include "engine/3d/resource/ShaderResource.h"

namespace H3D {

class XMLNode;

namespace H3DMatRes {
enum Param {
    MaterialElem = 400,
    SamplerElem,
    UniformElem,
    MatClassStr,
    MatLinkI,
    MatShaderI,
    SampNameStr,
    SampTexResI,
    UnifNameStr,
    UnifValueF4
};
}

struct MatSampler {
    std::string name;
    RefPtr<TextureResource> texture;
};

struct MatUniform {
    std::string name;
    std::array<float, 4> values;
};

/// The look of a surface: a shader, its flags, and the values of its samplers and uniforms.
class MaterialResource : public Resource {
public:
    static constexpr auto type = ResourceType::Material;

    MaterialResource(const std::string& name, int flags) : Resource(type, "Material", name, flags) {}
    RefPtr<Resource> clone() const override { return RefPtr<Resource>::adopt(new MaterialResource(*this)); }

    /// Whether the material matches the class name of a pipeline command. "Glass" also matches "Glass.Red", "~Glass"
    /// matches all other classes, and "" matches all except "_DEBUG_".
    bool isOfClass(std::string_view name) const;
    ShaderResource* getShader() const { return _shader; }
    std::uint32_t getCombinationMask() const { return _combinationMask; }
    const MaterialResource* getLink() const { return _link; }   // its samplers and uniforms override this material's

    /// Logs each uniform and sampler that the loaded shader doesn't have.
    void checkNames() const;
    const TextureResource* findTexture(std::string_view sampler) const;   // null if it isn't loaded
    const MatUniform* findUniform(std::string_view name) const;
    bool setUniform(std::string_view name, const std::array<float, 4>& values);   // false if there is no such uniform

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;
    bool setElemParamI(const ElemParam& which, int value) override;
    std::optional<float> getElemParamF(const ElemParam& which) const override;
    bool setElemParamF(const ElemParam& which, float value) override;
    const std::string* getElemParamStr(const ElemParam& which) const override;
    bool setElemParamStr(const ElemParam& which, const char* value) override;

private:
    using enum H3DMatRes::Param;

    bool parse(std::string_view data) override;
    void initDefault() override;
    void readShader(const XMLNode& root);
    void readSampler(const XMLNode& sampler);

    std::string _className;
    RefPtr<ShaderResource> _shader;
    std::uint32_t _combinationMask = 0;
    std::vector<MatSampler> _samplers;
    std::vector<MatUniform> _uniforms;
    RefPtr<MaterialResource> _link;
    mutable bool _isChecked = false;
};

}
