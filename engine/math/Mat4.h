#pragma once

#include "engine/math/Vec.h"

#include <cstring>

namespace cc {

/// A 4 x 4 matrix in column-major order, for column vectors: m[12], m[13] and m[14] are the translation.
struct alignas(16) Mat4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    constexpr Mat4() = default;
    /// Takes the values row by row, as they are written on paper.
    constexpr Mat4(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24, float m31,
        float m32, float m33, float m34, float m41, float m42, float m43, float m44)
        : m{m11, m21, m31, m41, m12, m22, m32, m42, m13, m23, m33, m43, m14, m24, m34, m44}
    {}
    void set(const float* src) { std::memcpy(m, src, sizeof m); }

    using Column = float __attribute__((vector_size(16), may_alias));
    /// Writes whole columns. After writing single numbers, a multiplication, which reads whole columns, would have to
    /// wait until they are in the cache.
    void set(Column a, Column b, Column c, Column d) { column(0) = a, column(1) = b, column(2) = c, column(3) = d; }

    static void createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* dst);
    static void createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ, float upX,
        float upY, float upZ, Mat4* dst);
    /// The field of view is in degrees. Leaves dst as it is if that is a multiple of 180.
    static void createPerspective(float fieldOfView, float aspectRatio, float zNearPlane, float zFarPlane, Mat4* dst);
    static void createOrthographicOffCenter(
        float left, float right, float bottom, float top, float zNearPlane, float zFarPlane, Mat4* dst);
    static void createRotationX(float radians, Mat4* dst);
    static void createRotationY(float radians, Mat4* dst);
    static void createTranslation(const Vec3& translation, Mat4* dst);
    static void createTranslation(float x, float y, float z, Mat4* dst);

    bool decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const;
    float determinant() const;
    bool inverse();   // false, without any change, if there is no inverse
    Mat4 getInversed() const;

    static void multiply(const Mat4& m, float scalar, Mat4* dst);
    /// Applies m2 first. dst may be one of the factors.
    static void multiply(const Mat4& m1, const Mat4& m2, Mat4* dst);
    void multiply(const Mat4& mat) { multiply(*this, mat, this); }

    void transformVector(float x, float y, float z, float w, Vec3* dst) const;
    void transformVector(Vec4* v) const { transformVector(*v, v); }
    void transformVector(const Vec4& v, Vec4* dst) const;
    void transformPoint(Vec3* point) const { transformPoint(*point, point); }
    void transformPoint(const Vec3& point, Vec3* dst) const { transformVector(point.x, point.y, point.z, 1, dst); }

    friend Mat4 operator*(const Mat4& a, const Mat4& b)
    {
        Mat4 product;
        multiply(a, b, &product);
        return product;
    }
    bool operator==(const Mat4&) const = default;

    static const Mat4 IDENTITY;

private:
    const Column& column(int i) const { return reinterpret_cast<const Column*>(m)[i]; }
    Column& column(int i) { return reinterpret_cast<Column*>(m)[i]; }
};
inline constexpr Mat4 Mat4::IDENTITY;

inline void Mat4::multiply(const Mat4& m1, const Mat4& m2, Mat4* dst)
{
    const Column a = m1.column(0), b = m1.column(1), c = m1.column(2), d = m1.column(3);
    for (int i = 0; i < 4; ++i) {
        const Column r = m2.column(i);
        dst->column(i) = a * r[0] + b * r[1] + c * r[2] + d * r[3];
    }
}

inline void Mat4::transformVector(const Vec4& v, Vec4* dst) const
{
    const Column result = column(0) * v.x + column(1) * v.y + column(2) * v.z + column(3) * v.w;
    *dst = {result[0], result[1], result[2], result[3]};
}

inline void Mat4::transformVector(float x, float y, float z, float w, Vec3* dst) const
{
    const Column result = column(0) * x + column(1) * y + column(2) * z + column(3) * w;
    *dst = {result[0], result[1], result[2]};
}

}
