#pragma once

#include "engine/3d/core/Math.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/3d/resource/PipelineCommand.h"
#include "engine/math/Geometry.h"

namespace H3D {

class LightNode;

/// Prepares the device for drawing with a material: sets its program, render states, textures and uniforms, and the
/// uniforms for the view and the light.
class MaterialBinder {
public:
    explicit MaterialBinder(RenderDevice& device) : _device(device) {}
    bool init();

    // ---- for all materials that are set afterwards
    void setupViewMatrices(const Matrix4f& view, const Matrix4f& projection, const cc::Size& framebufferSize);
    void setLight(const LightNode* light);
    void setStageLink(const MaterialResource* link) { _stageLink = link; }
    /// Overrides the materials' texture for this sampler.
    void bindPipeBuffer(const PipelineCommands::BindBuffer& binding);
    void unbindPipeBuffers() { _pipeBindings.clear(); }

    /// False if the material can't be drawn in this context.
    bool setMaterial(const MaterialResource* material, std::string_view context);
    void setPlainColor(const cc::Color4F& color);   // instead of a material; keeps the render states

    // ---- for the material that was set last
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
    unsigned _stamp = 1;   // incremented when the view or the light changes
    const MaterialResource* _stageLink = nullptr;
    std::vector<const PipelineCommands::BindBuffer*> _pipeBindings;

    const ShaderCombination* _combination = nullptr;
    /// The materials that supply samplers and uniforms. Later ones override earlier ones.
    std::vector<const MaterialResource*> _sources;
};

}
