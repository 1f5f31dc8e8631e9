#pragma once

#include "engine/3d/resource/SceneGraphResource.h"
#include "engine/3d/scene/SceneNode.h"
#include "engine/3d/scene/SpatialGraph.h"

namespace H3D {

class GeometryResource;

struct CastRayResult {
    int node;   // its handle
    float distance;
    Vec3f intersection;
};

/// Owns all nodes, knows them by handle, and arranges them in one tree.
class SceneManager {
public:
    static constexpr int rootHandle = 1;
    static constexpr std::size_t maxNodes = 200000;   // scenes that refer to each other multiply fast

    SceneManager();

    SceneNode& getRootNode() const { return *resolve(rootHandle); }
    SceneNode* resolve(int handle) const { return _nodes.find(handle); }   // null when there is none
    SpatialGraph& getSpatialGraph() { return _spatialGraph; }
    /// The seconds that the scene has lived, without those that the game was paused.
    double getTime() const { return _time; }
    void advance(float seconds) { _time += seconds; }

    void updateNodes() { getRootNode().updateTree(); }
    void onGeometryLoaded(GeometryResource& geometry);   // its models may have been there before

    // Null or false when a node can't be below that parent.
    SceneNode* addNode(std::unique_ptr<SceneNode> node, const std::string& name, SceneNode& parent);
    SceneNode* addNodes(SceneNode& parent, const SceneGraphResource& scene);   // answers the top one
    bool relocateNode(SceneNode& node, SceneNode& parent);
    void removeNode(SceneNode& node);   // with all below it; the root itself stays

    /// From the start node down. An empty name and the type 0 stand for any.
    int findNodes(const SceneNode& start, std::string_view name, int type);
    const std::vector<int>& getFindResults() const { return _findResults; }

    /// The ray is as long as its direction. With `maxResults` above 0, only so many of the nearest hits count.
    int castRay(const SceneNode& start, const Vec3f& origin, const Vec3f& direction, int maxResults);
    const std::vector<CastRayResult>& getCastRayResults() const { return _rayResults; }   // the nearest first

    /// -1 when the camera does not see it, or else its level of detail or 0.
    int checkNodeVisibility(SceneNode& node, const CameraNode& camera, bool checkOcclusion, bool calcLod);

private:
    SceneNode* parseNode(const SceneNodeTpl& tpl, SceneNode& parent);
    void attach(SceneNode& node, SceneNode& parent);
    void detach(SceneNode& node);
    void destroy(SceneNode& node);
    void collectNodes(const SceneNode& node, std::string_view name, int type);
    void collectHits(const SceneNode& node, const Vec3f& origin, const Vec3f& direction);

    double _time = 0;
    SlotTable<std::unique_ptr<SceneNode>> _nodes;
    SpatialGraph _spatialGraph;
    std::vector<const SceneGraphResource*> _scenesInProgress;
    std::vector<int> _findResults;
    std::vector<CastRayResult> _rayResults;
};

}
