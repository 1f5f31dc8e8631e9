#include "engine/3d/core/BoundingBox.h"

#include <algorithm>

namespace H3D {

static constexpr float Vec3f::*axes[] = {&Vec3f::x, &Vec3f::y, &Vec3f::z};

BoundingBox BoundingBox::around(std::span<const Vec3f> points)
{
    if (points.empty()) return {};
    BoundingBox box{points[0], points[0]};
    for (const Vec3f& point : points) box.include(point);
    return box;
}

void BoundingBox::makeUnion(const BoundingBox& other)
{
    if (isEmpty()) *this = other;
    else if (!other.isEmpty()) *this = {lowest(min, other.min), highest(max, other.max)};
}

BoundingBox BoundingBox::thickened() const
{
    BoundingBox box = *this;
    for (const auto axis : axes)
        if (min.*axis == max.*axis) box.max.*axis += epsilon;
    return box;
}

BoundingBox BoundingBox::transformed(const Matrix4f& matrix) const
{
    BoundingBox box{translationOf(matrix), translationOf(matrix)};
    const float* column = matrix.m;
    for (const auto axis : axes) {
        const Vec3f direction(column[0], column[1], column[2]), a = direction * min.*axis, b = direction * max.*axis;
        box.min += lowest(a, b);
        box.max += highest(a, b);
        column += 4;
    }
    return box;
}

bool BoundingBox::isEmpty() const
{
    return std::ranges::all_of(axes, [&](auto axis) { return std::fabs(max.*axis - min.*axis) < epsilon; });
}

float BoundingBox::distanceTo(const Vec3f& point) const
{
    return highest(highest(min - point, point - max), {}).length();
}

bool BoundingBox::intersectsSegment(const Vec3f& origin, const Vec3f& direction) const
{
    float enters = 0, leaves = 1;   // as fractions of the segment
    for (const auto axis : axes) {
        const float toMin = min.*axis - origin.*axis, toMax = max.*axis - origin.*axis;
        if (direction.*axis == 0) {
            if (toMin >= 0 || toMax <= 0) return false;
            continue;
        }
        const float a = toMin / direction.*axis, b = toMax / direction.*axis;
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    }
    return enters <= leaves;
}

}
