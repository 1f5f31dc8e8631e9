#pragma once

#include "engine/3d/core/SlotTable.h"
#include "engine/3d/resource/PipelineCommand.h"

namespace H3D {

class CameraNode;
class LightNode;
class SceneNode;

struct RenderQueueItem {
    SceneNode* node;   // a mesh or an emitter
    float sortKey;
    int number;   // keeps the order of items with equal sort keys
};

/// Keeps a list of all meshes, emitters and lights, and queues those that a camera draws. It doesn't cull nodes outside
/// the camera's view. A queue is valid until the next call, or until the scene changes.
class SpatialGraph {
public:
    void addNode(SceneNode& node);   // ignores other types of nodes
    void removeNode(SceneNode& node);

    const std::vector<RenderQueueItem>& queueRenderables(const CameraNode& camera, RenderingOrder order);
    const std::vector<LightNode*>& queueLights(const CameraNode& camera);

private:
    static bool isShown(const SceneNode* node, const CameraNode& camera);

    SlotTable<SceneNode*> _nodes;
    std::vector<RenderQueueItem> _renderQueue;
    std::vector<LightNode*> _lightQueue;
};

}
