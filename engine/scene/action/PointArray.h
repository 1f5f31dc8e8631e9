#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

#include <vector>

namespace cc {

/// The points of a spline.
class PointArray : public Ref {
public:
    static PointArray* create(std::ptrdiff_t capacity);   // an empty array with memory for `capacity` points

    void addControlPoint(const Vec2& point) { _points.push_back(point); }
    std::ptrdiff_t count() const { return std::ssize(_points); }
    /// Returns the first point for an index below 0, and the last point for an index past the end, as splines need it.
    /// The array must not be empty.
    Vec2 getControlPointAtIndex(std::ptrdiff_t index) const;
    const std::vector<Vec2>& getControlPoints() const { return _points; }

private:
    std::vector<Vec2> _points;
};

}
