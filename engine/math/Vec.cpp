#include "engine/math/Vec.h"

namespace cc {

namespace {

template<class V> void normalizeVector(V& v)
{
    const float square = v.dot(v);
    if (square == 1) return;   // rounding must not change a vector that is normalized already
    const float length = std::sqrt(square);
    if (length >= lengthTolerance) v.scale(1 / length);
}

}

void Vec2::normalize() { normalizeVector(*this); }

Vec2 Vec2::getNormalized() const
{
    Vec2 v = *this;
    v.normalize();
    return v;
}

Vec2 Vec2::rotateByAngle(const Vec2& pivot, float radians) const
{
    const Vec2 d = *this - pivot;
    const float c = std::cos(radians), s = std::sin(radians);
    return {pivot.x + d.x * c - d.y * s, pivot.y + d.y * c + d.x * s};
}

bool Vec2::isLineIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, float* S, float* T)
{
    if (A == B || C == D) return false;
    const Vec2 ab = B - A, cd = D - C, ca = A - C;
    const float denominator = cd.y * ab.x - cd.x * ab.y;
    if (denominator == 0) return false;
    if (S) *S = (cd.x * ca.y - cd.y * ca.x) / denominator;
    if (T) *T = (ab.x * ca.y - ab.y * ca.x) / denominator;
    return true;
}

void Vec3::normalize() { normalizeVector(*this); }

}
