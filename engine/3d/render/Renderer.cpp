#include "engine/3d/render/Renderer.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/core/StatManager.h"
#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/scene/EmitterNode.h"
#include "engine/3d/scene/LightNode.h"
#include "engine/3d/scene/MeshNode.h"
#include "engine/3d/scene/ModelNode.h"
#include "engine/3d/scene/SceneManager.h"

namespace H3D {

using namespace PipelineCommands;

namespace {

SpatialGraph& graph() { return Modules::sceneMan().getSpatialGraph(); }

/// Whether the box is outside of the view by more than its own size and half of its distance. The margin is for shaders
/// that bend the world.
bool isFarOutside(const CameraNode& camera, const BoundingBox& box)
{
    const float distance = (box.max - box.min).length() + box.distanceTo(translationOf(camera.getAbsTrans())) / 2;
    const Vec3f margin(distance, distance, distance);
    return !box.isEmpty() && camera.getFrustum().cullBox({box.min - margin, box.max + margin});
}

std::string_view contextFor(const LightNode& light, std::string_view ofCommand)
{
    return ofCommand.empty() ? light.getSettings().lightingContext : ofCommand;
}

cc::Color4F debugColorOf(const MeshNode& mesh)
{
    constexpr Vec3f byLevel[] = {
        {0.5f, 0.75f, 1}, {0.25f, 0.75f, 0.75f}, {0.25f, 0.75f, 0.5f}, {0.5f, 0.5f, 0.25f}, {0.75f, 0.5f, 0.25f}};
    const float strength = mesh.getModel().getSkinMatRows().empty() ? 1 : 0.3f;
    const Vec3f color = byLevel[std::min<unsigned>(mesh.getSettings().lodLevel, 4)] * strength;
    return {color.x, color.y, color.z, strength};
}

}

bool Renderer::init()
{
    EngineLog& log = Modules::log();
    log.write(LogMessage::Warning, "Renderer: No floating point texture support available");
    log.write(LogMessage::Warning, "Renderer: No non-Power-of-two texture support available");
    log.write(LogMessage::Warning, "Renderer: No multisampling for render targets available");
    if (!_materials.init()) {
        log.write(LogMessage::Error, "Failed to compile default shaders");
        return false;
    }
    _primitives.init();
    return true;
}

void Renderer::render(const CameraNode& camera)
{
    Modules::sceneMan().updateNodes();
    _camera = &camera;
    _device.beginRendering();
    _device.setRenderBuffer(camera.getOutput());
    _occlusion.beginView(_device.getCaps().occQuery ? camera.getOccSet() : -1, translationOf(camera.getAbsTrans()));
    if (Modules::config().debugViewMode || !camera.getPipeline()) {
        renderDebugView();
    } else {
        for (const PipelineStage& stage : camera.getPipeline()->getStages()) {
            if (!stage.enabled) continue;
            _materials.setStageLink(stage.matLink);
            for (const PipelineCommand& command : stage.commands)
                std::visit([this](auto& kind) { execute(kind); }, command);
        }
    }
    _materials.unbindPipeBuffers();
    _device.finishRendering();
}

void Renderer::finalizeFrame()
{
    _occlusion.finishFrame();
    Modules::stats().finishFrame();
}

void Renderer::execute(const SwitchTarget& command)
{
    _materials.unbindPipeBuffers();
    _device.setRenderBuffer(command.target ? command.target->buffer.get() : _camera->getOutput());
}

void Renderer::execute(const ClearTarget& command)
{
    // glClear ignores the stencil, so draw a triangle instead.
    const bool fills = command.color && _device.hasStencil();
    _device.clear(command.depth, command.color && !fills, command.value);
    if (!fills) return;
    _device.state = {.depthTest = false, .depthWrite = false};
    _materials.setupViewMatrices({}, {}, {});
    _materials.setPlainColor(command.value);
    _materials.setWorldMatrix(compose({-1, -1, 0}, {}, {2, 2, 0}));
    _primitives.fullScreen.draw(_device);
    _device.state = {};
}

void Renderer::execute(const DrawGeometry& command)
{
    setupView(_camera->getProjMat());
    drawRenderables({command.context, command.materialClass}, command.order);
}

void Renderer::execute(const DrawQuad& command)
{
    Matrix4f unitSquare;
    Matrix4f::createOrthographicOffCenter(0, 1, 0, 1, -1, 1, &unitSquare);
    setupView(unitSquare);
    if (_materials.setMaterial(command.material, command.context)) _primitives.fullScreen.draw(_device);
}

void Renderer::forEachVisibleLight(auto draw)
{
    setupView(_camera->getProjMat());
    for (LightNode* light : graph().queueLights(*_camera)) {
        const Frustum& volume = light->getFrustum();
        if (_camera->getFrustum().cullFrustum(volume) || _occlusion.isLightHidden(*light, volume.calcAABB())) continue;
        _materials.setLight(light);
        draw(*light);
        Modules::stats().incStat(StatManager::LightPassCount, 1);
    }
    _materials.setLight(nullptr);
    drawOccProxies(_occlusion.lightProxies);
}

/// Draws the geometry once more for each light.
void Renderer::execute(const DoForwardLightLoop& command)
{
    const DrawGeometry& geometry = command.geometry;
    forEachVisibleLight([&](const LightNode& light) {
        drawRenderables({contextFor(light, geometry.context), geometry.materialClass}, geometry.order);
    });
}

/// Draws the volume of each light over the result of earlier stages. Uses the back faces, because they are also visible
/// from inside the volume.
void Renderer::execute(const DoDeferredLightLoop& command)
{
    forEachVisibleLight([&](const LightNode& light) {
        if (!_materials.setMaterial(light.getSettings().material, contextFor(light, command.context))) return;
        _device.state.cullMode = CullMode::Front;
        _device.state.depthTest = false;
        drawLightVolume(light);
        _device.state.cullMode = CullMode::None;
    });
}

void Renderer::execute(const SetUniform& command)
{
    if (command.material) command.material->setUniform(command.uniform, command.values);
}

void Renderer::setupView(const Matrix4f& projection)
{
    const RenderBuffer* target = _device.getRenderBuffer();
    const cc::Size size = target ? cc::Size(target->getDescription().width, target->getDescription().height)
                                 : _camera->getFramebufferSize();
    _materials.setupViewMatrices(
        _camera->getViewMat(), target ? projection : _camera->getPictureTransform() * projection, size);
}

void Renderer::drawRenderables(Pass pass, RenderingOrder order)
{
    for (const RenderQueueItem& item : graph().queueRenderables(*_camera, order)) {
        switch (item.node->getType()) {
        case NodeType::Mesh: drawMesh(pass, static_cast<MeshNode&>(*item.node)); break;
        case NodeType::Emitter: drawParticles(pass, static_cast<EmitterNode&>(*item.node)); break;
        case NodeType::Group:
        case NodeType::Model:
        case NodeType::Joint:
        case NodeType::Light:
        case NodeType::Camera: break;   // not renderable
        }
    }
    drawOccProxies(_occlusion.renderableProxies);
}

/// False if the material isn't drawn in this pass.
bool Renderer::prepare(Pass& pass, const MaterialResource* material)
{
    if (!material || !material->isOfClass(pass.materialClass)) return false;
    if (material != pass.material) pass.material = _materials.setMaterial(material, pass.context) ? material : nullptr;
    return pass.material;
}

void Renderer::drawMesh(Pass& pass, MeshNode& mesh)
{
    if (!mesh.hasTriangles() || !prepare(pass, mesh.getSettings().material)) return;
    // A shader without worldMat positions the mesh itself, such as a sky. So the mesh can't be culled.
    const bool isInWorld = _materials.locationOf(EngineUniform::worldMat) >= 0;
    if (isInWorld && isFarOutside(*_camera, mesh.getBBox())) return;
    const auto [isHidden, query] = _occlusion.testRenderable(mesh);
    if (isHidden) return;
    const OcclusionQuery::Scope measuring(query);
    drawTriangles(pass, mesh);
}

void Renderer::drawTriangles(Pass& pass, const MeshNode& mesh)
{
    const ModelNode& model = mesh.getModel();
    if (pass.geometry != model.getGeometry()) {
        pass.geometry = model.getGeometry();
        pass.geometry->bind(_device);
    }
    if (const GLint location = _materials.locationOf(EngineUniform::customInstData); location >= 0) {
        const Vec4f value = model.getCustomInstData();
        glUniform4f(location, value.x, value.y, value.z, value.w);
    }
    if (const auto rows = model.getSkinMatRows(); !rows.empty())
        glUniform4fv(_materials.locationOf(EngineUniform::skinMatRows), rows.size(), &rows[0].x);
    glUniform1f(_materials.locationOf(EngineUniform::nodeId), mesh.getHandle());
    _materials.setWorldMatrix(mesh.getAbsTrans());
    drawBatch(mesh.getSettings().batchStart, mesh.getSettings().batchCount);
}

void Renderer::drawParticles(Pass& pass, EmitterNode& emitter)
{
    const auto& [positions, sizesAndRotations, colors] = emitter.getLooks();
    if (positions.empty() || !prepare(pass, emitter.getMaterial())) return;
    const auto [isHidden, query] = _occlusion.testRenderable(emitter);
    if (isHidden) return;

    const OcclusionQuery::Scope measuring(query);
    _primitives.bindParticleQuads(_device);
    pass.geometry = nullptr;
    glUniform1f(_materials.locationOf(EngineUniform::nodeId), emitter.getHandle());
    for (std::size_t first = 0; first < positions.size(); first += Primitives::particlesPerBatch) {
        const int count = std::min<std::size_t>(positions.size() - first, Primitives::particlesPerBatch);
        if (!emitter.isAnyAlive(first, count)) continue;
        glUniform3fv(_materials.locationOf(EngineUniform::parPosArray), count, &positions[first].x);
        glUniform2fv(_materials.locationOf(EngineUniform::parSizeAndRotArray), count, &sizesAndRotations[first].x);
        glUniform4fv(_materials.locationOf(EngineUniform::parColorArray), count, &colors[first].r);
        drawBatch(0, count * 6);
    }
}

void Renderer::drawBatch(unsigned firstIndex, unsigned indexCount)
{
    _device.drawIndexed(firstIndex, indexCount);
    Modules::stats().incStat(StatManager::BatchCount, 1);
    Modules::stats().incStat(StatManager::TriCount, indexCount / 3);
}

void Renderer::drawOccProxies(std::vector<OccProxy>& proxies)
{
    if (proxies.empty()) return;
    _device.state = {.depthWrite = false, .colorWrite = false};
    _materials.setPlainColor({});
    for (const auto& [box, query] : proxies) {
        const OcclusionQuery::Scope measuring(query);
        drawAABB(box, _primitives.cube);
    }
    _device.state = {};
    proxies.clear();
}

void Renderer::drawAABB(const BoundingBox& box, const Primitives::Shape& shape)
{
    _materials.setWorldMatrix(compose(box.min, {}, box.max - box.min));
    shape.draw(_device);
}

void Renderer::drawLightVolume(const LightNode& light)
{
    const float radius = light.getSettings().radius;
    if (light.isSpot()) {
        const float width = radius * std::tan(light.getSettings().fov / 2 * degreesToRadians);
        _materials.setWorldMatrix(light.getAbsTrans() * compose({}, {}, {width, width, radius}));
        _primitives.cone.draw(_device);
    } else {
        _materials.setWorldMatrix(compose(translationOf(light.getAbsTrans()), {}, {radius, radius, radius}));
        _primitives.sphere.draw(_device);
    }
}

/// Draws meshes in the colour of their level of detail, bounding boxes in grey, and the range of lights in yellow.
void Renderer::renderDebugView()
{
    execute(ClearTarget{true, true, {}});
    setupView(_camera->getProjMat());
    const auto& queue = graph().queueRenderables(*_camera, RenderingOrder::None);
    Pass pass;
    for (const RenderQueueItem& item : queue) {
        const auto* mesh = dynamic_cast<const MeshNode*>(item.node);
        if (!mesh || !mesh->hasTriangles()) continue;
        _materials.setPlainColor(debugColorOf(*mesh));
        drawTriangles(pass, *mesh);
    }
    _materials.setPlainColor({0.4f, 0.4f, 0.4f, 1});
    for (const RenderQueueItem& item : queue) drawAABB(item.node->getBBox(), _primitives.cubeEdges);

    _device.state = {.blendMode = BlendMode::AddBlended, .cullMode = CullMode::Front};
    _materials.setPlainColor({1, 1, 0, 0.25f});
    for (const LightNode* light : graph().queueLights(*_camera)) drawLightVolume(*light);
}

}
