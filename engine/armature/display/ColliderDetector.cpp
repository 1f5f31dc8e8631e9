#include "engine/armature/display/ColliderDetector.h"

#include "engine/armature/Bone.h"

namespace ccs {

void ColliderBody::updateTransform(const cc::Mat4& transform)
{
    _vertices.clear();
    for (const cc::Vec2& vertex : _contour->vertexList) _vertices.push_back(cc::PointApplyTransform(vertex, transform));
}

ColliderDetector* ColliderDetector::create(Bone* bone) { return cc::autoreleased<ColliderDetector>(bone); }

ColliderDetector::ColliderDetector(Bone* bone) : _bone(bone) {}

Bone* ColliderDetector::getBone() const { return _bone.get(); }

void ColliderDetector::addContourData(ContourData* contour) { _bodies.pushBack(cc::makeRef<ColliderBody>(contour)); }

void ColliderDetector::updateTransform(const cc::Mat4& transform)
{
    if (!_active) return;
    for (ColliderBody* body : _bodies) body->updateTransform(transform);
}

}
