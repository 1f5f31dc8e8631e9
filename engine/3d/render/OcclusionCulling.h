#pragma once

#include "engine/3d/scene/SceneNode.h"

namespace H3D {

/// A box that is drawn unseen in place of a node, to learn when that comes into sight again.
struct OccProxy {
    BoundingBox box;
    OcclusionQuery* query;
};

/// Decides by the GPU's answers of the frame before which nodes are hidden behind others and need no drawing.
class OcclusionCulling {
public:
    struct Verdict {
        bool isHidden = false;
        OcclusionQuery* query = nullptr;   // to measure the drawing with
    };

    // Each camera that culls has a set of answers of its own.
    int registerOccSet();
    void unregisterOccSet(int occSet) { _isSetTaken[occSet] = false; }

    void beginView(int occSet, const Vec3f& viewPoint);   // with the set -1, nothing is hidden
    void finishFrame() { ++_frame; }

    Verdict testRenderable(SceneNode& node);
    bool isLightHidden(SceneNode& light, const BoundingBox& volume);

    // What the tests have left to be drawn.
    std::vector<OccProxy> renderableProxies, lightProxies;

private:
    OcclusionQuery* takeTurn(SceneNode& node);

    std::vector<bool> _isSetTaken;
    unsigned _frame = 1;
    int _occSet = -1;
    Vec3f _viewPoint;
};

}
