#include "engine/3d/scene/SpatialGraph.h"

#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/scene/LightNode.h"
#include "engine/3d/scene/MeshNode.h"
#include "engine/3d/scene/ModelNode.h"

namespace H3D {

static float distanceTo(const BoundingBox& box, const CameraNode& camera)
{
    // An orthographic camera may be in the middle of what it sees, so only the depth matters.
    if (camera.isOrthographic()) return -box.transformed(camera.getViewMat()).max.z;
    return box.distanceTo(translationOf(camera.getAbsTrans()));
}

static float sortKeyOf(const SceneNode& node, const MeshNode* mesh, RenderingOrder order, const CameraNode& camera)
{
    if (order == RenderingOrder::None) return 0;
    if (order == RenderingOrder::StateChanges) return mesh ? handleOf(mesh->getSettings().material) : 0;
    const float distance = distanceTo(node.getBBox(), camera);
    if (std::isnan(distance)) return 0;   // NaN can't be sorted
    return order == RenderingOrder::FrontToBack ? distance : -distance;
}

void SpatialGraph::addNode(SceneNode& node)
{
    if (node.isRenderable() || node.getType() == NodeType::Light) node._sgHandle = _nodes.add(&node);
}

void SpatialGraph::removeNode(SceneNode& node)
{
    if (node._sgHandle) _nodes.remove(node._sgHandle);
}

const std::vector<RenderQueueItem>& SpatialGraph::queueRenderables(const CameraNode& camera, RenderingOrder order)
{
    const Vec3f viewPoint = translationOf(camera.getAbsTrans());
    _renderQueue.clear();
    for (SceneNode* node : _nodes.slots()) {
        if (!isShown(node, camera) || !node->isRenderable()) continue;
        const auto* mesh = node->getType() == NodeType::Mesh ? static_cast<MeshNode*>(node) : nullptr;
        if (mesh && mesh->getSettings().lodLevel != mesh->getModel().calcLodLevel(viewPoint)) continue;
        _renderQueue.push_back({node, sortKeyOf(*node, mesh, order, camera), int(_renderQueue.size())});
    }
    std::ranges::sort(
        _renderQueue, {}, [](const RenderQueueItem& item) { return std::pair(item.sortKey, item.number); });
    return _renderQueue;
}

const std::vector<LightNode*>& SpatialGraph::queueLights(const CameraNode& camera)
{
    _lightQueue.clear();
    for (SceneNode* node : _nodes.slots())
        if (isShown(node, camera) && node->getType() == NodeType::Light)
            _lightQueue.push_back(static_cast<LightNode*>(node));
    return _lightQueue;
}

bool SpatialGraph::isShown(const SceneNode* node, const CameraNode& camera)
{
    return node && !(node->_flags & SceneNode::NoDraw) &&
           (!camera.isOwner() || node->_ownerCamera == camera.getSerial());
}

}
