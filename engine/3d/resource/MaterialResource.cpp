#include "engine/3d/resource/MaterialResource.h"

#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/resource/ResourceManager.h"

namespace H3D {

bool MaterialResource::isOfClass(std::string_view name) const
{
    if (name.empty()) return _className != "_DEBUG_";
    const bool isNegated = name.starts_with('~');
    name.remove_prefix(isNegated);
    return isNegated != (_className == name || (_className.starts_with(name) && _className[name.size()] == '.'));
}

void MaterialResource::checkNames() const
{
    if (_isChecked) return;
    _isChecked = true;
    const auto check = [this](const char* kind, const auto& own, const auto& known) {
        for (const auto& entry : own)
            if (std::ranges::none_of(known, [&](const auto& other) { return other.name == entry.name; }))
                Modules::log().write(LogMessage::Warning, "Material '%s': shader '%s' has no %s '%s' in its [[FX]]",
                    getName().c_str(), _shader->getName().c_str(), kind, entry.name.c_str());
    };
    check("uniform", _uniforms, _shader->getEffect().uniforms);
    check("sampler", _samplers, _shader->getEffect().samplers);
}

const TextureResource* MaterialResource::findTexture(std::string_view sampler) const
{
    const auto found = std::ranges::find(_samplers, sampler, &MatSampler::name);
    return found != _samplers.end() && found->texture && found->texture->isLoaded() ? found->texture.get() : nullptr;
}

const MatUniform* MaterialResource::findUniform(std::string_view name) const
{
    const auto found = std::ranges::find(_uniforms, name, &MatUniform::name);
    return found == _uniforms.end() ? nullptr : &*found;
}

bool MaterialResource::setUniform(std::string_view name, const std::array<float, 4>& values)
{
    const auto found = std::ranges::find(_uniforms, name, &MatUniform::name);
    if (found != _uniforms.end()) found->values = values;
    return found != _uniforms.end();
}

std::optional<int> MaterialResource::getElemCount(int elem) const
{
    if (elem == MaterialElem) return 1;
    if (elem == SamplerElem) return _samplers.size();
    if (elem == UniformElem) return _uniforms.size();
    return {};
}

std::optional<int> MaterialResource::getElemParamI(const ElemParam& which) const
{
    if (which.is(MaterialElem, MatLinkI)) return handleOf(_link);
    if (which.is(MaterialElem, MatShaderI)) return handleOf(_shader);
    if (auto* sampler = which.in(_samplers, SamplerElem, SampTexResI)) return handleOf(sampler->texture);
    return {};
}

bool MaterialResource::setElemParamI(const ElemParam& which, int value)
{
    if (which.is(MaterialElem, MatLinkI)) {
        if (value == 0) _link = nullptr;
        else assignResource(_link, value, "Invalid handle in h3dSetResParamI for H3DMatRes::MatLinkI");
    } else if (which.is(MaterialElem, MatShaderI)) {
        if (value == 0) _shader = nullptr;
        else assignResource(_shader, value, "Invalid handle in h3dSetResParamI for H3DMatRes::MatShaderI");
    } else if (auto* sampler = which.in(_samplers, SamplerElem, SampTexResI)) {
        assignResource(sampler->texture, value, "Invalid handle in h3dSetResParamI for H3DMatRes::SampTexResI");
    } else {
        return false;
    }
    return true;
}

std::optional<float> MaterialResource::getElemParamF(const ElemParam& which) const
{
    auto* uniform = which.in(_uniforms, UniformElem, UnifValueF4);
    if (!uniform || unsigned(which.component) >= 4) return {};
    return uniform->values[which.component];
}

bool MaterialResource::setElemParamF(const ElemParam& which, float value)
{
    if (!getElemParamF(which)) return false;
    _uniforms[which.index].values[which.component] = value;
    return true;
}

const std::string* MaterialResource::getElemParamStr(const ElemParam& which) const
{
    if (which.is(MaterialElem, MatClassStr)) return &_className;
    if (auto* sampler = which.in(_samplers, SamplerElem, SampNameStr)) return &sampler->name;
    if (auto* uniform = which.in(_uniforms, UniformElem, UnifNameStr)) return &uniform->name;
    return nullptr;
}

bool MaterialResource::setElemParamStr(const ElemParam& which, const char* value)
{
    if (!which.is(MaterialElem, MatClassStr)) return false;
    _className = value;
    return true;
}

bool MaterialResource::parse(std::string_view data)
{
    const XMLDoc document(data);
    const XMLNode root = document.root();
    if (!root) return raiseError("XML parsing error");
    if (root.name() != "Material") return raiseError("Not a material resource file");

    _className = root.text("class");
    if (*root.text("link")) _link = Modules::resMan().add<MaterialResource>(root.text("link"));
    if (_link == this) return raiseError("Illegal self link in material, causing infinite link loop");
    if (root.child("Shader")) readShader(root);
    for (const XMLNode& sampler : root.children("Sampler")) readSampler(sampler);
    for (const XMLNode& uniform : root.children("Uniform"))
        _uniforms.push_back({uniform.text("name"),
            {uniform.number("a"), uniform.number("b"), uniform.number("c"), uniform.number("d")}});
    return true;
}

void MaterialResource::initDefault()
{
    _className.clear();
    _shader = nullptr;
    _combinationMask = 0;
    _samplers.clear();
    _uniforms.clear();
    _link = nullptr;
    _isChecked = false;
}

void MaterialResource::readShader(const XMLNode& root)
{
    for (const XMLNode& flag : root.children("ShaderFlag")) _combinationMask |= flagBitOf(flag.text("name"));
    _shader = Modules::resMan().add<ShaderResource>(root.child("Shader").text("source"));
    if (_shader) _shader->preLoadCombination(_combinationMask);
}

void MaterialResource::readSampler(const XMLNode& sampler)
{
    const int flags = (Modules::config().loadTextures ? 0 : NoQuery) | (sampler.isFalse("mipmaps") ? NoTexMipmaps : 0) |
                      (sampler.isTrue("sRGB") ? TexSRGB : 0);
    _samplers.push_back({sampler.text("name"), Modules::resMan().add<TextureResource>(sampler.text("map"), flags)});
}

}
