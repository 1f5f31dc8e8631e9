#pragma once

#include "engine/math/Mat4.h"

#include <algorithm>
#include <array>

namespace cc {

/// The view frustum of a matrix that converts to clip space (projection times model-view). Use it to cull many boxes
/// with the same matrix. Renderer::checkVisibility is quicker for a single node.
class Sight {
public:
    explicit Sight(const Mat4& toClipSpace)
    {
        // In clip space, visible points have x, y and z between -w and w. That makes two planes for each axis.
        const auto& m = toClipSpace.m;
        auto plane = _planes.begin();
        for (const int axis : {0, 1, 2})
            for (const float sign : {-1, 1})
                *plane++ = {m[3] + sign * m[axis], m[7] + sign * m[4 + axis], m[11] + sign * m[8 + axis],
                    m[15] + sign * m[12 + axis]};
    }

    /// False if the box is completely outside of one of the planes.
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
