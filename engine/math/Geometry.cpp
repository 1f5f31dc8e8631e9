#include "engine/math/Geometry.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>
#include <optional>

namespace cc {

bool Rect::containsPoint(const Vec2& point) const
{
    return point.x >= getMinX() && point.x <= getMaxX() && point.y >= getMinY() && point.y <= getMaxY();
}

bool Rect::intersectsRect(const Rect& other) const
{
    return !(getMaxX() < other.getMinX() || other.getMaxX() < getMinX() || getMaxY() < other.getMinY() ||
             other.getMaxY() < getMinY());
}

Vec2 __CCPointApplyAffineTransform(const Vec2& point, const AffineTransform& t)
{
    const double x = point.x, y = point.y;   // more precise than float: only the results are rounded
    return {float(t.a * x + t.c * y + t.tx), float(t.b * x + t.d * y + t.ty)};
}

Vec2 PointApplyTransform(const Vec2& point, const Mat4& m)
{
    Vec3 p(point.x, point.y, 0);
    m.transformPoint(&p);
    return {p.x, p.y};
}

namespace {

template<class Transform> Rect boxAroundCorners(const Rect& rect, Transform&& transform)
{
    const Vec2 corners[] = {
        transform({rect.getMinX(), rect.getMinY()}),
        transform({rect.getMaxX(), rect.getMinY()}),
        transform({rect.getMinX(), rect.getMaxY()}),
        transform({rect.getMaxX(), rect.getMaxY()}),
    };
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
    const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec2::y);
    return {left.x, bottom.y, right.x - left.x, top.y - bottom.y};
}

}

Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t)
{
    return boxAroundCorners(rect, [&](const Vec2& corner) { return __CCPointApplyAffineTransform(corner, t); });
}

Rect RectApplyTransform(const Rect& rect, const Mat4& m)
{
    return boxAroundCorners(rect, [&](const Vec2& corner) { return PointApplyTransform(corner, m); });
}

AffineTransform AffineTransformTranslate(const AffineTransform& t, float tx, float ty)
{
    return AffineTransformConcat({1, 0, 0, 1, tx, ty}, t);
}

AffineTransform AffineTransformRotate(const AffineTransform& t, float radians)
{
    const float s = std::sin(radians), c = std::cos(radians);
    return AffineTransformConcat({c, s, -s, c, 0, 0}, t);
}

AffineTransform AffineTransformConcat(const AffineTransform& t1, const AffineTransform& t2)
{
    return {t1.a * t2.a + t1.b * t2.c, t1.a * t2.b + t1.b * t2.d, t1.c * t2.a + t1.d * t2.c, t1.c * t2.b + t1.d * t2.d,
        t1.tx * t2.a + t1.ty * t2.c + t2.tx, t1.tx * t2.b + t1.ty * t2.d + t2.ty};
}

AffineTransform AffineTransformInvert(const AffineTransform& t)
{
    const float f = 1 / (t.a * t.d - t.b * t.c);
    return {f * t.d, -f * t.b, -f * t.c, f * t.a, f * (t.c * t.ty - t.d * t.tx), f * (t.b * t.tx - t.a * t.ty)};
}

Mat4 TransformConcat(const Mat4& t1, const Mat4& t2) { return t1 * t2; }

void CGAffineToGL(const AffineTransform& t, float* m)
{
    const Mat4 matrix(t.a, t.c, 0, t.tx, t.b, t.d, 0, t.ty, 0, 0, 1, 0, 0, 0, 0, 1);
    std::copy_n(matrix.m, 16, m);
}

void GLToCGAffine(const float* m, AffineTransform* t) { *t = {m[0], m[1], m[4], m[5], m[12], m[13]}; }

namespace {

/// The two numbers of "{1,2}". Text around the braces is ignored.
std::optional<Vec2> pairFromString(std::string_view text)
{
    const auto open = text.find('{'), close = text.find('}');
    if (open == text.npos || close == text.npos || close < open) return {};
    const std::string inner(text.substr(open + 1, close - open - 1));
    const auto comma = inner.find(',');
    if (inner.find('{') != inner.npos || comma == inner.npos || comma == 0 || comma + 1 == inner.size() ||
        inner.find(',', comma + 1) != inner.npos)
        return {};
    return Vec2(float(std::atof(inner.c_str())), float(std::atof(inner.c_str() + comma + 1)));
}

}

Vec2 PointFromString(const std::string& text) { return pairFromString(text).value_or(Vec2::ZERO); }

Size SizeFromString(const std::string& text)
{
    const Vec2 pair = PointFromString(text);
    return {pair.x, pair.y};
}

Rect RectFromString(const std::string& text)
{
    const auto open = text.find('{');
    auto close = text.find('}');
    const auto comma = text.find(',', close);
    for (int i = 0; i < 2 && close != text.npos; ++i) close = text.find('}', close + 1);
    if (open == text.npos || close == text.npos || comma == text.npos || close < comma || comma < open) return {};

    const auto inner = std::string_view(text).substr(0, close);
    const auto point = pairFromString(inner.substr(open + 1, comma - open - 1));
    const auto size = pairFromString(inner.substr(comma + 1));
    return point && size ? Rect(point->x, point->y, size->x, size->y) : Rect();
}

namespace {

Vec2 perpendicular(const Vec2& v) { return {-v.y, v.x}; }

/// The direction from the point at `i` to the edge of the strip.
Vec2 ribbonDirection(std::span<const Vec2> points, std::size_t i, std::size_t end)
{
    const Vec2 point = points[i];
    if (i == 0) return perpendicular((point - points[1]).getNormalized());
    if (i == end - 1) return perpendicular((points[i - 1] - point).getNormalized());

    const Vec2 next = (points[i + 1] - point).getNormalized(), previous = (points[i - 1] - point).getNormalized();
    // The dot product may exceed 1 by rounding, and acos would then be NaN.
    const float angle = std::acos(std::clamp(next.dot(previous), -1.0f, 1.0f));
    const Vec2 middle = ((next + previous) * 0.5f).getNormalized();
    if (angle < 70 * degreesToRadians) return perpendicular(middle);
    if (angle < 170 * degreesToRadians) return middle;
    return perpendicular((points[i + 1] - points[i - 1]).getNormalized());
}

}

void ccVertexLineToPolygon(
    std::span<const Vec2> points, float stroke, std::span<Vec2> vertices, std::size_t offset, std::size_t count)
{
    const std::size_t end = offset + count;
    if (end < 2) return;
    for (std::size_t i = offset; i < end; ++i) {
        const Vec2 edge = ribbonDirection(points, i, end) * (stroke * 0.5f);
        vertices[2 * i] = points[i] + edge;
        vertices[2 * i + 1] = points[i] - edge;
    }

    // If the diagonals of a segment don't intersect, the strip is twisted there. So swap its next two vertices.
    for (std::size_t i = offset == 0 ? 0 : offset - 1; i + 1 < end; ++i) {
        const Vec2 &p1 = vertices[2 * i], &p2 = vertices[2 * i + 1];
        Vec2 &p3 = vertices[2 * i + 2], &p4 = vertices[2 * i + 3];
        float where;
        if (!ccVertexLineIntersect(p1.x, p1.y, p4.x, p4.y, p2.x, p2.y, p3.x, p3.y, &where) || where < 0 || where > 1)
            std::swap(p3, p4);
    }
}

bool ccVertexLineIntersect(float Ax, float Ay, float Bx, float By, float Cx, float Cy, float Dx, float Dy, float* T)
{
    return Vec2::isLineIntersect({Ax, Ay}, {Bx, By}, {Cx, Cy}, {Dx, Dy}, T);
}

int ccNextPOT(int x) { return x < 1 ? 0 : int(std::bit_ceil(unsigned(x))); }

}
