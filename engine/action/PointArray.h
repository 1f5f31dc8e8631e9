#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

#include <vector>

namespace cc {

/// The points that a spline goes through.
class PointArray : public Ref {
public:
    static PointArray* create(std::ptrdiff_t capacity);   // empty, with room for so many

    void addControlPoint(const Vec2& point) { _points.push_back(point); }
    std::ptrdiff_t count() const { return std::ssize(_points); }
    /// Before the start it is the first one and past the end the last, as splines want it. There must be one.
    Vec2 getControlPointAtIndex(std::ptrdiff_t index) const;
    const std::vector<Vec2>& getControlPoints() const { return _points; }

private:
    std::vector<Vec2> _points;
};

}
