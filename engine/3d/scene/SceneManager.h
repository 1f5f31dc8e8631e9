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

/// Owns all nodes, finds them by handle, and arranges them in one tree.
class SceneManager {
public:
    static constexpr int rootHandle = 1;
    /// A limit, since scenes that refer to each other can grow exponentially.
    static constexpr std::size_t maxNodes = 200000;

    SceneManager();

    SceneNode& getRootNode() const { return *resolve(rootHandle); }
    SceneNode* resolve(int handle) const { return _nodes.find(handle); }   // null when there is none
    SpatialGraph& getSpatialGraph() { return _spatialGraph; }
    /// Seconds since the engine started, without the time in which the game was paused.
    double getTime() const { return _time; }
    void advance(float seconds) { _time += seconds; }

    void updateNodes() { getRootNode().updateTree(); }
    void onGeometryLoaded(GeometryResource& geometry);   // updates the models that were created before it was loaded

    // These return null or false if the node can't be below that parent.
    SceneNode* addNode(std::unique_ptr<SceneNode> node, const std::string& name, SceneNode& parent);
    SceneNode* addNodes(SceneNode& parent, const SceneGraphResource& scene);   // returns the topmost new node
    bool relocateNode(SceneNode& node, SceneNode& parent);
    void removeNode(SceneNode& node);   // with all nodes below it; the root itself stays

    /// Searches the start node and all nodes below it. An empty name matches all names, and 0 matches all types.
    /// Returns the number of results.
    int findNodes(const SceneNode& start, std::string_view name, int type);
    const std::vector<int>& getFindResults() const { return _findResults; }

    /// The ray is as long as its direction. If `maxResults` is above 0, only that many of the nearest hits are kept.
    /// Returns the number of hits.
    int castRay(const SceneNode& start, const Vec3f& origin, const Vec3f& direction, int maxResults);
    const std::vector<CastRayResult>& getCastRayResults() const { return _rayResults; }   // the nearest first

    /// -1 if the camera doesn't see the node. Otherwise its level of detail, or 0 without `calcLod`.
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
