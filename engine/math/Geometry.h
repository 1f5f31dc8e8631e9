#pragma once

#include "engine/math/Mat4.h"

#include <cstddef>
#include <span>
#include <string>

namespace cc {

struct Size {
    float width = 0, height = 0;

    constexpr Size() = default;
    constexpr Size(float width, float height) : width(width), height(height) {}
    constexpr void setSize(float newWidth, float newHeight) { width = newWidth, height = newHeight; }
    bool equals(const Size& s) const
    {
        return std::fabs(width - s.width) < floatEpsilon && std::fabs(height - s.height) < floatEpsilon;
    }
    friend constexpr Size operator+(const Size& a, const Size& b) { return {a.width + b.width, a.height + b.height}; }
    friend constexpr Size operator-(const Size& a, const Size& b) { return {a.width - b.width, a.height - b.height}; }
    friend constexpr Size operator*(const Size& a, float factor) { return {a.width * factor, a.height * factor}; }
    bool operator==(const Size&) const = default;

    static const Size ZERO;
};
inline constexpr Size Size::ZERO{0, 0};

struct Rect {
    Vec2 origin;
    Size size;

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}
    constexpr Rect(const Vec2& origin, const Size& size) : origin(origin), size(size) {}
    constexpr void setRect(float x, float y, float width, float height) { *this = {x, y, width, height}; }
    constexpr float getMinX() const { return origin.x; }
    constexpr float getMidX() const { return origin.x + size.width / 2; }
    constexpr float getMaxX() const { return origin.x + size.width; }
    constexpr float getMinY() const { return origin.y; }
    constexpr float getMidY() const { return origin.y + size.height / 2; }
    constexpr float getMaxY() const { return origin.y + size.height; }
    bool equals(const Rect& r) const { return origin.equals(r.origin) && size.equals(r.size); }
    bool containsPoint(const Vec2& point) const;    // edges included
    bool intersectsRect(const Rect& other) const;   // touching edges count
    bool operator==(const Rect&) const = default;

    static const Rect ZERO;
};
inline constexpr Rect Rect::ZERO{0, 0, 0, 0};

/// Maps (x, y) to (a x + c y + tx, b x + d y + ty).
struct AffineTransform {
    float a, b, c, d, tx, ty;
    bool operator==(const AffineTransform&) const = default;

    static const AffineTransform IDENTITY;
};
inline constexpr AffineTransform AffineTransform::IDENTITY{1, 0, 0, 1, 0, 0};

Vec2 __CCPointApplyAffineTransform(const Vec2& point, const AffineTransform& t);
inline Vec2 PointApplyAffineTransform(const Vec2& p, const AffineTransform& t)
{
    return __CCPointApplyAffineTransform(p, t);
}
Vec2 PointApplyTransform(const Vec2& point, const Mat4& m);
/// The bounding box of the transformed corners.
Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t);
Rect RectApplyTransform(const Rect& rect, const Mat4& m);
AffineTransform AffineTransformTranslate(const AffineTransform& t, float tx, float ty);
AffineTransform AffineTransformRotate(const AffineTransform& t, float radians);
AffineTransform AffineTransformConcat(const AffineTransform& t1, const AffineTransform& t2);   // applies t1 first
AffineTransform AffineTransformInvert(const AffineTransform& t);
Mat4 TransformConcat(const Mat4& t1, const Mat4& t2);   // applies t2 first
void CGAffineToGL(const AffineTransform& t, float* m);
void GLToCGAffine(const float* m, AffineTransform* t);

/// Read "{x,y}", "{width,height}" and "{{x,y},{width,height}}" from the files of editors. Any other text results in
/// zeros.
Vec2 PointFromString(const std::string& text);
Size SizeFromString(const std::string& text);
Rect RectFromString(const std::string& text);

/// Converts a line to a strip of triangles with the width `stroke`, with two vertices for each point. Starts at the
/// point `offset`.
void ccVertexLineToPolygon(
    std::span<const Vec2> points, float stroke, std::span<Vec2> vertices, std::size_t offset, std::size_t count);
bool ccVertexLineIntersect(float Ax, float Ay, float Bx, float By, float Cx, float Cy, float Dx, float Dy, float* T);

int ccNextPOT(int x);

inline constexpr std::ptrdiff_t CC_INVALID_INDEX = -1;

}
