#include "engine/3d/render/MaterialBinder.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/scene/LightNode.h"

#include <ranges>

namespace H3D {

namespace {

constexpr int maxLinks = 16;   // in one chain, which may be a cycle

constexpr const char* plainVertexShader = R"(uniform mat4 viewProjMat;
uniform mat4 worldMat;
attribute vec3 vertPos;
void main() {
	gl_Position = viewProjMat * worldMat * vec4( vertPos, 1.0 );
}
)";
constexpr const char* plainFragmentShader = R"(#ifdef GL_ES
	precision lowp float;
#endif
uniform vec4 color;
void main() {
	gl_FragColor = color;
}
)";

void setUniform(GLint location, const Matrix4f& matrix) { glUniformMatrix4fv(location, 1, GL_FALSE, matrix.m); }
void setUniform(GLint location, const Vec3f& v) { glUniform3f(location, v.x, v.y, v.z); }
void setUniform(GLint location, const Vec3f& v, float w) { glUniform4f(location, v.x, v.y, v.z, w); }

SamplerState withinOptions(SamplerState state)
{
    using enum SamplerState::Filter;
    const EngineConfig& config = Modules::config();
    if (state.filter == Trilinear && !config.trilinearFiltering) state.filter = Bilinear;
    state.anisotropy = std::min(state.anisotropy, SamplerState::anisotropyFor(config.maxAnisotropy));
    if (state.filter == Point) state.anisotropy = 1;   // otherwise, some drivers blur the image
    return state;
}

}

bool MaterialBinder::init()
{
    if (!_plainColor.compile(plainVertexShader, plainFragmentShader)) return false;
    _colorLocation = _plainColor.program->findUniform("color");
    return true;
}

void MaterialBinder::setupViewMatrices(
    const Matrix4f& view, const Matrix4f& projection, const cc::Size& framebufferSize)
{
    _viewMat = view;
    _viewMatInv = view.getInversed();
    _projMat = projection;
    _viewProjMat = projection * view;
    _viewProjMatInv = _viewProjMat.getInversed();
    _framebufferSize = framebufferSize;
    ++_stamp;
}

void MaterialBinder::setLight(const LightNode* light)
{
    _light = light;
    ++_stamp;
    if (light) _device.setTexture(RenderDevice::shadowMapUnit, nullptr, {});
}

void MaterialBinder::bindPipeBuffer(const PipelineCommands::BindBuffer& binding)
{
    if (!binding.source->buffer) return unbindPipeBuffers();
    std::erase_if(_pipeBindings, [&](auto* other) { return other->sampler == binding.sampler; });
    _pipeBindings.push_back(&binding);
}

bool MaterialBinder::setMaterial(const MaterialResource* material, std::string_view contextName)
{
    ShaderResource* shader = material ? material->getShader() : nullptr;
    ShaderContext* context = shader ? shader->findContext(contextName) : nullptr;
    ShaderCombination* combination =
        context ? shader->getCombination(*context, material->getCombinationMask()) : nullptr;
    if (!combination || !combination->program) return false;

    material->checkNames();
    use(*combination);
    applyState(context->state);
    gatherSources(*material);
    applySamplers(shader->getEffect());
    applyUniforms(shader->getEffect());
    return true;
}

void MaterialBinder::setPlainColor(const cc::Color4F& color)
{
    use(_plainColor);
    glUniform4f(_colorLocation, color.r, color.g, color.b, color.a);
}

void MaterialBinder::setWorldMatrix(const Matrix4f& matrix) const
{
    setUniform(locationOf(worldMat), matrix);
    if (locationOf(worldNormalMat) < 0) return;
    const Matrix4f inverse = matrix.getInversed();
    const float* m = inverse.m;
    const float transposed[] = {m[0], m[4], m[8], m[1], m[5], m[9], m[2], m[6], m[10]};
    glUniformMatrix3fv(locationOf(worldNormalMat), 1, GL_FALSE, transposed);
}

void MaterialBinder::use(ShaderCombination& combination)
{
    _combination = &combination;
    _device.setProgram(combination.program.get());
    if (combination.uniformStamp != _stamp) commitGeneralUniforms();
    combination.uniformStamp = _stamp;
}

void MaterialBinder::commitGeneralUniforms() const
{
    glUniform2f(locationOf(frameBufSize), _framebufferSize.width, _framebufferSize.height);
    setUniform(locationOf(viewMat), _viewMat);
    setUniform(locationOf(viewMatInv), _viewMatInv);
    setUniform(locationOf(projMat), _projMat);
    setUniform(locationOf(viewProjMat), _viewProjMat);
    setUniform(locationOf(viewProjMatInv), _viewProjMatInv);
    setUniform(locationOf(viewerPos), translationOf(_viewMatInv));
    if (_light) commitLightUniforms();
}

void MaterialBinder::commitLightUniforms() const
{
    const LightNodeTpl& light = _light->getSettings();
    setUniform(locationOf(lightPos), translationOf(_light->getAbsTrans()), light.radius);
    setUniform(locationOf(lightDir), forwardOf(_light->getAbsTrans()), std::cos(light.fov / 2 * degreesToRadians));
    setUniform(locationOf(lightColor), light.color * light.colorMultiplier);

    // There are no shadow maps, but shaders that were written for them must not divide by 0.
    constexpr Matrix4f identities[4];
    glUniformMatrix4fv(locationOf(shadowMats), std::size(identities), GL_FALSE, identities[0].m);
    glUniform1f(locationOf(shadowMapSize), 4);
    glUniform1f(locationOf(shadowBias), light.shadowMapBias);
}

void MaterialBinder::applyState(RenderState state)
{
    // Ignore the shader's culling and show both sides, because models may be mirrored.
    state.cullMode = _device.state.cullMode;
    state.alphaToCoverage &= Modules::config().sampleCount > 0;
    _device.state = state;
}

void MaterialBinder::gatherSources(const MaterialResource& material)
{
    const auto addChain = [&](const MaterialResource* link) {
        for (int i = 0; link && i < maxLinks; ++i, link = link->getLink()) _sources.push_back(link);
    };
    _sources.assign(1, &material);
    if (_stageLink != &material) addChain(_stageLink);
    if (_light && _light->getSettings().material != &material) addChain(_light->getSettings().material);
    addChain(material.getLink());
}

void MaterialBinder::applySamplers(const Effect& effect) const
{
    for (std::size_t i = 0; i < effect.samplers.size(); ++i) {
        const ShaderSampler& sampler = effect.samplers[i];
        if (_combination->samplerLocations[i] >= 0)
            _device.setTexture(sampler.textureUnit, findTexture(sampler), withinOptions(sampler.state));
    }
}

void MaterialBinder::applyUniforms(const Effect& effect) const
{
    for (std::size_t i = 0; i < effect.uniforms.size(); ++i) {
        const ShaderUniform& uniform = effect.uniforms[i];
        const GLint location = _combination->uniformLocations[i];
        if (location < 0) continue;
        const float* values = uniform.defaultValue.data();
        for (const MaterialResource* source : _sources)
            if (const MatUniform* own = source->findUniform(uniform.name)) values = own->values.data();
        (uniform.size == 1 ? glUniform1fv : glUniform4fv)(location, 1, values);
    }
}

/// Searches the linked materials first, then the pipeline's buffers, the material itself, and the default of the
/// shader. Skips textures of the wrong type.
const GPUTexture* MaterialBinder::findTexture(const ShaderSampler& sampler) const
{
    // The buffer that is being drawn into can't be read.
    const auto readable = [&](const RenderBuffer* buffer, const GPUTexture* texture) {
        return buffer && buffer == _device.getRenderBuffer() ? _device.getDefaultTexture(sampler.type) : texture;
    };
    const auto fitting = [&](const TextureResource* texture) {
        const bool isFit = texture && texture->getTextureType() == sampler.type;
        return isFit ? readable(texture->getRenderBuffer(), texture->getTexture()) : nullptr;
    };
    for (const MaterialResource* link : _sources | std::views::drop(1) | std::views::reverse)
        if (const auto* texture = fitting(link->findTexture(sampler.name))) return texture;
    for (const auto* binding : _pipeBindings) {
        if (binding->sampler != sampler.name) continue;
        const RenderBuffer* buffer = binding->source->buffer.get();
        return readable(buffer, buffer->getTexture(binding->bufIndex));
    }
    if (const auto* texture = fitting(_sources[0]->findTexture(sampler.name))) return texture;
    if (const auto* texture = fitting(sampler.defaultTexture)) return texture;
    return _device.getDefaultTexture(sampler.type);
}

}
