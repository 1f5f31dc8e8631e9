// The vectors and matrices of the 2D engine, with additional functions for 3D. Angles are in radians.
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
Vec3f normalized(Vec3f v);   // a vector of length 0 stays as it is
Vec3f lowest(const Vec3f& a, const Vec3f& b);
Vec3f highest(const Vec3f& a, const Vec3f& b);
float* component(Vec3f& v, int index);   // null unless the index is 0, 1 or 2

Quaternion fromEulerAngles(const Vec3f& angles);   // rotates about z, then x, then y
Quaternion inverted(const Quaternion& q);
Quaternion nlerp(const Quaternion& from, const Quaternion& to, float t);   // takes the shorter rotation

/// Scales, then rotates, then translates.
Matrix4f compose(const Vec3f& translation, const Quaternion& rotation, const Vec3f& scale = {1, 1, 1});

/// A node's transformation, as files and scripts specify it.
struct Transform {
    Vec3f translation;
    Vec3f rotation;   // degrees
    Vec3f scale{1, 1, 1};

    static Transform of(const Matrix4f& matrix);   // a mirrored matrix gets a negative scale of x
    Matrix4f toMatrix() const { return compose(translation, fromEulerAngles(rotation * degreesToRadians), scale); }
};

inline Vec3f translationOf(const Matrix4f& matrix) { return {matrix.m[12], matrix.m[13], matrix.m[14]}; }

inline Vec3f operator*(const Matrix4f& matrix, Vec3f point)
{
    matrix.transformPoint(&point);
    return point;
}

/// The direction of the -z axis: that is where cameras look, lights shine and emitters throw particles.
inline Vec3f forwardOf(const Matrix4f& matrix) { return normalized({-matrix.m[8], -matrix.m[9], -matrix.m[10]}); }

/// The product of two affine matrices. Their last rows are ignored.
Matrix4f fastMult43(const Matrix4f& a, Matrix4f b);

/// Rounds to the nearest int, and halves to the even one. Values outside the range of int become its limits.
int roundToInt(float value);

}
