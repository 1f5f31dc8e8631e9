#pragma once

#include "engine/armature/data/ArmatureData.h"
#include "engine/base/WeakPtr.h"
#include "engine/math/Mat4.h"

namespace ccs {

class Bone;

/// The current position of a contour, in the coordinates of the armature's parent.
class ColliderBody : public cc::Ref {
public:
    explicit ColliderBody(ContourData* contour) : _contour(contour), _vertices(contour->vertexList.size()) {}
    const std::vector<cc::Vec2>& getCalculatedVertexList() const { return _vertices; }
    void updateTransform(const cc::Mat4& transform);

private:
    cc::RefPtr<ContourData> _contour;
    std::vector<cc::Vec2> _vertices;
};

/// The contours of a skin's texture. They move with the skin while the bone shows it. They are not part of a physics
/// world.
class ColliderDetector : public cc::Ref {
public:
    static ColliderDetector* create(Bone* bone);
    explicit ColliderDetector(Bone* bone);
    Bone* getBone() const;
    void setActive(bool active) { _active = active; }   // contours that are not active keep their last position
    bool isActive() const { return _active; }
    void addContourData(ContourData* contour);
    const cc::Vector<ColliderBody*>& getColliderBodyList() const { return _bodies; }
    void updateTransform(const cc::Mat4& transform);

private:
    cc::WeakPtr<Bone> _bone;
    bool _active = false;
    cc::Vector<ColliderBody*> _bodies;
};

}
