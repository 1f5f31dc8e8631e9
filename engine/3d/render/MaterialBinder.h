#pragma once

#include "engine/3d/core/Math.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/3d/resource/PipelineCommand.h"

namespace H3D {

class LightNode;

/// Readies the device for a material: its program and render states, its textures and uniforms, and the uniforms that
/// tell of the view and the light.
class MaterialBinder {
public:
    explicit MaterialBinder(RenderDevice& device) : _device(device) {}
    bool init();

    // ---- what holds for all materials from now on
    void setupViewMatrices(const Matrix4f& view, const Matrix4f& projection, const cc::Size& framebufferSize);
    void setLight(const LightNode* light);
    void setStageLink(const MaterialResource* link) { _stageLink = link; }
    void bindPipeBuffer(const PipelineCommands::BindBuffer& binding);   // instead of what materials give that sampler
    void unbindPipeBuffers() { _pipeBindings.clear(); }

    /// False when it can't be drawn with in this context.
    bool setMaterial(const MaterialResource* material, std::string_view context);
    void setPlainColor(const cc::Color4F& color);   // instead of a material; leaves the render states alone

    // ---- for the one that was set last
    GLint locationOf(EngineUniform uniform) const { return (*_combination)[uniform]; }
    void setWorldMatrix(const Matrix4f& matrix) const;

private:
    using enum EngineUniform;

    void use(ShaderCombination& combination);
    void commitGeneralUniforms() const;
    void commitLightUniforms() const;
    void applyState(RenderState state);
    void gatherSources(const MaterialResource& material);
    void applySamplers(const Effect& effect) const;
    void applyUniforms(const Effect& effect) const;
    const GPUTexture* findTexture(const ShaderSampler& sampler) const;

    RenderDevice& _device;
    ShaderCombination _plainColor;
    GLint _colorLocation = -1;

    Matrix4f _viewMat, _viewMatInv, _projMat, _viewProjMat, _viewProjMatInv;
    cc::Size _framebufferSize;
    const LightNode* _light = nullptr;
    unsigned _stamp = 1;   // changes with the three above
    const MaterialResource* _stageLink = nullptr;
    std::vector<const PipelineCommands::BindBuffer*> _pipeBindings;

    const ShaderCombination* _combination = nullptr;
    std::vector<const MaterialResource*> _sources;   // of its samplers and uniforms; a later one overrides
};

}
