#pragma once

#include "engine/3d/scene/SceneNode.h"

namespace H3D {

/// An invisible box that is drawn instead of a hidden node, to find out when the node becomes visible again.
struct OccProxy {
    BoundingBox box;
    OcclusionQuery* query;
};

/// Finds nodes that are hidden behind others and needn't be drawn. It uses the results of the GPU's occlusion queries
/// from the previous frame.
class OcclusionCulling {
public:
    struct Verdict {
        bool isHidden = false;
        OcclusionQuery* query = nullptr;   // for measuring the drawing; may be null
    };

    // Each camera with occlusion culling has its own set of queries.
    int registerOccSet();
    void unregisterOccSet(int occSet) { _isSetTaken[occSet] = false; }

    void beginView(int occSet, const Vec3f& viewPoint);   // with the set -1, nothing is hidden
    void finishFrame() { ++_frame; }

    Verdict testRenderable(SceneNode& node);
    bool isLightHidden(SceneNode& light, const BoundingBox& volume);

    // Boxes that the tests have added, to be drawn after all nodes.
    std::vector<OccProxy> renderableProxies, lightProxies;

private:
    OcclusionQuery* takeTurn(SceneNode& node);

    std::vector<bool> _isSetTaken;
    unsigned _frame = 1;
    int _occSet = -1;
    Vec3f _viewPoint;
};

}
