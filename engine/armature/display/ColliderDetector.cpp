#include "engine/armature/display/ColliderDetector.h"

namespace ccs {

void ColliderBody::updateTransform(const cc::Mat4& transform)
{
    _vertices.clear();
    for (const cc::Vec2& vertex : _contour->vertexList) _vertices.push_back(cc::PointApplyTransform(vertex, transform));
}

void ColliderDetector::addContourData(ContourData* contour) { _bodies.pushBack(cc::makeRef<ColliderBody>(contour)); }

void ColliderDetector::updateTransform(const cc::Mat4& transform)
{
    for (ColliderBody* body : _bodies) body->updateTransform(transform);
}

}
