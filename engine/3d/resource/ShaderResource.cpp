#include "engine/3d/resource/ShaderResource.h"

#include "engine/3d/core/Modules.h"
#include "engine/base/StringUtils.h"

#include <fstream>

namespace H3D {

static std::string defineFlags(std::uint32_t flags)
{
    if (!flags) return {};
    std::string lines = "\r\n// ---- Flags ----\r\n";
    for (int bit = 0; bit < 32; ++bit)
        if (flags >> bit & 1) lines += cc::StringUtils::format("#define _F%02d_\r\n", bit + 1);
    return lines + "// ---------------\r\n";
}

void ShaderResource::setPreambles(const std::string& vertex, const std::string& fragment)
{
    _vertPreamble = vertex;
    _fragPreamble = fragment;
}

ShaderContext* ShaderResource::findContext(std::string_view name)
{
    const auto found = std::ranges::find(_effect.contexts, name, &ShaderContext::name);
    return found == _effect.contexts.end() ? nullptr : &*found;
}

ShaderCombination* ShaderResource::getCombination(ShaderContext& context, std::uint32_t flags)
{
    if (!context.vertexCode) return nullptr;
    flags &= context.vertexCode->flagMask | context.fragmentCode->flagMask;
    const auto [entry, isNew] = context.combinations.try_emplace(flags);
    if (isNew) entry->second = compileCombination(context, flags);
    return &entry->second;
}

void ShaderResource::preLoadCombination(std::uint32_t flags)
{
    _preloadMasks.insert(flags);
    for (ShaderContext& context : _effect.contexts) getCombination(context, flags);
}

void ShaderResource::compileContexts()
{
    for (ShaderContext& context : _effect.contexts) {
        auto vertex = context.vertexSection->assembleCode(), fragment = context.fragmentSection->assembleCode();
        if (!vertex || !fragment || (vertex == context.vertexCode && fragment == context.fragmentCode)) continue;
        context.vertexCode = std::move(vertex);
        context.fragmentCode = std::move(fragment);
        context.combinations.clear();
        for (const std::uint32_t flags : _preloadMasks) getCombination(context, flags);
    }
}

std::optional<int> ShaderResource::getElemCount(int elem) const
{
    if (elem == ContextElem) return _effect.contexts.size();
    if (elem == SamplerElem) return _effect.samplers.size();
    if (elem == UniformElem) return _effect.uniforms.size();
    return {};
}

std::optional<int> ShaderResource::getElemParamI(const ElemParam& which) const
{
    if (auto* sampler = which.in(_effect.samplers, SamplerElem, SampDefTexResI))
        return handleOf(sampler->defaultTexture);
    if (auto* uniform = which.in(_effect.uniforms, UniformElem, UnifSizeI)) return uniform->size;
    return {};
}

std::optional<float> ShaderResource::getElemParamF(const ElemParam& which) const
{
    auto* uniform = which.in(_effect.uniforms, UniformElem, UnifDefValueF4);
    if (!uniform || unsigned(which.component) >= 4) return {};
    return uniform->defaultValue[which.component];
}

bool ShaderResource::setElemParamF(const ElemParam& which, float value)
{
    if (!getElemParamF(which)) return false;
    _effect.uniforms[which.index].defaultValue[which.component] = value;
    return true;
}

const std::string* ShaderResource::getElemParamStr(const ElemParam& which) const
{
    if (auto* context = which.in(_effect.contexts, ContextElem, ContNameStr)) return &context->name;
    if (auto* sampler = which.in(_effect.samplers, SamplerElem, SampNameStr)) return &sampler->name;
    if (auto* uniform = which.in(_effect.uniforms, UniformElem, UnifNameStr)) return &uniform->name;
    return nullptr;
}

bool ShaderResource::parse(std::string_view data)
{
    if (const std::string error = _effect.read(data); !error.empty()) return raiseError(error);
    compileContexts();
    return true;
}

ShaderCombination ShaderResource::compileCombination(const ShaderContext& context, std::uint32_t flags) const
{
    const char *shaderName = getName().c_str(), *contextName = context.name.c_str();
    Modules::log().write(
        LogMessage::Info, "---- C O M P I L I N G  . S H A D E R . %s@%s[%i] ----", shaderName, contextName, flags);
    const std::string vertex = _vertPreamble + defineFlags(flags) + context.vertexCode->text;
    const std::string fragment = _fragPreamble + defineFlags(flags) + context.fragmentCode->text;

    ShaderCombination combination;
    if (combination.compile(vertex, fragment)) {
        const GPUProgram& program = *combination.program;
        for (const ShaderSampler& sampler : _effect.samplers)
            combination.samplerLocations.push_back(program.bindSampler(sampler.name.c_str(), sampler.textureUnit));
        for (const ShaderUniform& uniform : _effect.uniforms)
            combination.uniformLocations.push_back(program.findUniform(uniform.name.c_str()));
        return combination;
    }
    Modules::log().write(LogMessage::Error, "Shader resource '%s': Failed to compile shader context '%s' (comb %i)",
        shaderName, contextName, flags);
    if (Modules::config().dumpFailedShaders) {
        std::ofstream("shdDumpVS.txt", std::ios::binary) << vertex;
        std::ofstream("shdDumpFS.txt", std::ios::binary) << fragment;
    }
    return combination;
}

}
