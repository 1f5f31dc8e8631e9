#pragma once

#include "engine/math/Mat4.h"

#include <algorithm>
#include <array>

namespace cc {

/// What can be seen through a matrix that leads to clip space: that of the projection times that of a node. For whoever
/// draws many things at once; Renderer::checkVisibility is quicker for a single one.
class Sight {
public:
    explicit Sight(const Mat4& toClipSpace)
    {
        // What can be seen has x, y and z between -w and w: two planes for each of them.
        const auto& m = toClipSpace.m;
        auto plane = _planes.begin();
        for (const int axis : {0, 1, 2})
            for (const float sign : {-1, 1})
                *plane++ = {m[3] + sign * m[axis], m[7] + sign * m[4 + axis], m[11] + sign * m[8 + axis],
                    m[15] + sign * m[12 + axis]};
    }

    /// False for a box that lies wholly beyond one of the planes.
    bool reaches(const Vec3& low, const Vec3& high) const
    {
        return std::ranges::all_of(_planes, [&](const Vec4& plane) {
            const auto innermost = [](float factor, float a, float b) { return std::max(factor * a, factor * b); };
            return innermost(plane.x, low.x, high.x) + innermost(plane.y, low.y, high.y) +
                       innermost(plane.z, low.z, high.z) + plane.w >=
                   0;
        });
    }

private:
    std::array<Vec4, 6> _planes;
};

}
