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
    int number;   // keeps those with one key in their order
};

/// Knows all meshes, emitters and lights, and lines up those that a camera is to draw. Nothing is left out for being
/// out of sight. A queue is valid until it is asked for again, or the scene changes.
class SpatialGraph {
public:
    void addNode(SceneNode& node);   // passes over the other kinds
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
