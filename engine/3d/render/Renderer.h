#pragma once

#include "engine/3d/render/MaterialBinder.h"
#include "engine/3d/render/OcclusionCulling.h"
#include "engine/3d/render/Primitives.h"

namespace H3D {

class CameraNode;
class EmitterNode;
class GeometryResource;
class MeshNode;

/// Draws the view of a camera by executing the commands of its pipeline.
class Renderer {
public:
    explicit Renderer(RenderDevice& device) : _device(device), _materials(device) {}
    bool init();

    void render(const CameraNode& camera);
    void finalizeFrame();

    OcclusionCulling& getOcclusion() { return _occlusion; }

private:
    /// The shader context and the material class that are drawn now, and the material and geometry that are bound.
    struct Pass {
        std::string_view context, materialClass;
        const MaterialResource* material = nullptr;
        const GeometryResource* geometry = nullptr;
    };

    void execute(const PipelineCommands::SwitchTarget& command);
    void execute(const PipelineCommands::BindBuffer& command) { _materials.bindPipeBuffer(command); }
    void execute(const PipelineCommands::UnbindBuffers&) { _materials.unbindPipeBuffers(); }
    void execute(const PipelineCommands::ClearTarget& command);
    void execute(const PipelineCommands::DrawGeometry& command);
    void execute(const PipelineCommands::DrawQuad& command);
    void execute(const PipelineCommands::DoForwardLightLoop& command);
    void execute(const PipelineCommands::DoDeferredLightLoop& command);
    void execute(const PipelineCommands::SetUniform& command);

    void setupView(const Matrix4f& projection);
    void forEachVisibleLight(auto draw);
    void drawRenderables(Pass pass, RenderingOrder order);
    bool prepare(Pass& pass, const MaterialResource* material);
    void drawMesh(Pass& pass, MeshNode& mesh);
    void drawTriangles(Pass& pass, const MeshNode& mesh);
    void drawParticles(Pass& pass, EmitterNode& emitter);
    void drawBatch(unsigned firstIndex, unsigned indexCount);
    void drawOccProxies(std::vector<OccProxy>& proxies);
    void drawAABB(const BoundingBox& box, const Primitives::Shape& shape);
    void drawLightVolume(const LightNode& light);
    void renderDebugView();

    RenderDevice& _device;
    MaterialBinder _materials;
    OcclusionCulling _occlusion;
    Primitives _primitives;
    const CameraNode* _camera = nullptr;
};

}
