#include "engine/3d/render/OcclusionCulling.h"

#include <algorithm>

namespace H3D {

int OcclusionCulling::registerOccSet()
{
    const int occSet = std::ranges::find(_isSetTaken, false) - _isSetTaken.begin();
    if (occSet == std::ssize(_isSetTaken)) _isSetTaken.push_back(true);
    _isSetTaken[occSet] = true;
    return occSet;
}

void OcclusionCulling::beginView(int occSet, const Vec3f& viewPoint)
{
    _occSet = occSet;
    _viewPoint = viewPoint;
}

OcclusionCulling::Verdict OcclusionCulling::testRenderable(SceneNode& node)
{
    OcclusionQuery* query = takeTurn(node);
    // If the camera is inside the box, the box can't show whether the node is visible.
    if (!query || !(node.getBBox().distanceTo(_viewPoint) > 0) || !query->wasHidden()) return {.query = query};
    renderableProxies.push_back({node.getBBox(), query});
    return {.isHidden = true};
}

bool OcclusionCulling::isLightHidden(SceneNode& light, const BoundingBox& volume)
{
    OcclusionQuery* query = takeTurn(light);
    if (!query || !(volume.distanceTo(_viewPoint) > 0)) return false;
    lightProxies.push_back({volume, query});
    return query->wasHidden();
}

/// The node's query when it is used for the first time in a frame, else null.
OcclusionQuery* OcclusionCulling::takeTurn(SceneNode& node)
{
    if (_occSet < 0) return nullptr;
    OcclusionQuery& query = node.getOcclusionQuery(_occSet);
    if (query.lastFrame == _frame) return nullptr;
    query.lastFrame = _frame;
    return &query;
}

}
