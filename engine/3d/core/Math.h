// The engine's vectors and matrices, with what three dimensions need beyond them. Angles are radians.
#pragma once

#include "engine/math/Mat4.h"

#include <limits>

namespace H3D {

using Vec3f = cc::Vec3;
using Vec4f = cc::Vec4;
using Matrix4f = cc::Mat4;
using cc::degreesToRadians;
using cc::Quaternion;

inline constexpr float maxFloat = std::numeric_limits<float>::max();
inline constexpr float epsilon = 1e-6f;

constexpr Vec3f lerp(const Vec3f& from, const Vec3f& to, float t) { return from + (to - from) * t; }
Vec3f cross(const Vec3f& a, const Vec3f& b);
Vec3f normalized(Vec3f v);   // a vector without length stays as it is
Vec3f lowest(const Vec3f& a, const Vec3f& b);
Vec3f highest(const Vec3f& a, const Vec3f& b);
float* component(Vec3f& v, int index);   // null unless the index is 0, 1 or 2

Quaternion fromEulerAngles(const Vec3f& angles);   // about z, then x, then y
Quaternion inverted(const Quaternion& q);
Quaternion nlerp(const Quaternion& from, const Quaternion& to, float t);   // the shorter way round

/// Scales, then turns, then moves.
Matrix4f compose(const Vec3f& translation, const Quaternion& rotation, const Vec3f& scale = {1, 1, 1});

/// The place of a node as files and scripts say it.
struct Transform {
    Vec3f translation;
    Vec3f rotation;   // degrees
    Vec3f scale{1, 1, 1};

    static Transform of(const Matrix4f& matrix);   // a mirror shows as a negative scale of x
    Matrix4f toMatrix() const { return compose(translation, fromEulerAngles(rotation * degreesToRadians), scale); }
};

inline Vec3f translationOf(const Matrix4f& matrix) { return {matrix.m[12], matrix.m[13], matrix.m[14]}; }

inline Vec3f operator*(const Matrix4f& matrix, Vec3f point)
{
    matrix.transformPoint(&point);
    return point;
}

/// Where the -z axis points: cameras look, lights shine and emitters throw that way.
inline Vec3f forwardOf(const Matrix4f& matrix) { return normalized({-matrix.m[8], -matrix.m[9], -matrix.m[10]}); }

/// The product of two matrices that don't project, whatever their last rows hold.
Matrix4f fastMult43(const Matrix4f& a, Matrix4f b);

/// To the nearest, a half to the even one. What no int can hold stops at its limits.
int roundToInt(float value);

}
