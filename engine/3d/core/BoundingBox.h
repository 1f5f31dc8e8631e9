#pragma once

#include "engine/3d/core/Math.h"

#include <span>

namespace H3D {

/// An axis-aligned box. It is empty if both corners are the same point.
struct BoundingBox {
    Vec3f min, max;

    static BoundingBox around(std::span<const Vec3f> points);

    void include(const Vec3f& point) { min = lowest(min, point), max = highest(max, point); }
    void makeUnion(const BoundingBox& other);
    BoundingBox thickened() const;   // a flat box gets a little depth, so that rays find it
    BoundingBox transformed(const Matrix4f& matrix) const;

    bool isEmpty() const;
    float distanceTo(const Vec3f& point) const;   // 0 inside
    bool intersectsSegment(const Vec3f& origin, const Vec3f& direction) const;
};

}
