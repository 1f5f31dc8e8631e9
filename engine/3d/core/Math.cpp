#include "engine/3d/core/Math.h"

#include <algorithm>

namespace H3D {

static float dot(const Quaternion& a, const Quaternion& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

Vec3f cross(const Vec3f& a, const Vec3f& b)
{
    Vec3f product;
    Vec3f::cross(a, b, &product);
    return product;
}

Vec3f normalized(Vec3f v)
{
    v.normalize();
    return v;
}

Vec3f lowest(const Vec3f& a, const Vec3f& b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }

Vec3f highest(const Vec3f& a, const Vec3f& b) { return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}; }

float* component(Vec3f& v, int index) { return index == 0 ? &v.x : index == 1 ? &v.y : index == 2 ? &v.z : nullptr; }

Quaternion fromEulerAngles(const Vec3f& angles)
{
    const auto [x, y, z] = angles * 0.5f;
    return Quaternion{0, std::sin(y), 0, std::cos(y)} * Quaternion{std::sin(x), 0, 0, std::cos(x)} *
           Quaternion{0, 0, std::sin(z), std::cos(z)};
}

Quaternion inverted(const Quaternion& q)
{
    const float square = dot(q, q);
    if (!(square > 0)) return {0, 0, 0, 0};
    return {-q.x / square, -q.y / square, -q.z / square, q.w / square};
}

Quaternion nlerp(const Quaternion& from, const Quaternion& to, float t)
{
    const float sign = dot(from, to) < 0 ? -1 : 1;
    const auto mix = [&](float a, float b) { return a + (b * sign - a) * t; };
    const Quaternion q{mix(from.x, to.x), mix(from.y, to.y), mix(from.z, to.z), mix(from.w, to.w)};
    const float length = std::sqrt(dot(q, q));
    if (!(length > 0)) return {};
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

Matrix4f compose(const Vec3f& translation, const Quaternion& rotation, const Vec3f& scale)
{
    const auto [x, y, z, w] = rotation;
    const Vec3f a = Vec3f(1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y)) * scale.x;
    const Vec3f b = Vec3f(2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x)) * scale.y;
    const Vec3f c = Vec3f(2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)) * scale.z;
    return {a.x, b.x, c.x, translation.x, a.y, b.y, c.y, translation.y, a.z, b.z, c.z, translation.z, 0, 0, 0, 1};
}

Transform Transform::of(const Matrix4f& matrix)
{
    const float* m = matrix.m;
    const Vec3f x(m[0], m[1], m[2]), y(m[4], m[5], m[6]), z(m[8], m[9], m[10]);
    Vec3f scale(x.length(), y.length(), z.length());
    if (scale.x == 0 || scale.y == 0 || scale.z == 0) return {translationOf(matrix), {}, scale};
    if (matrix.determinant() < 0) scale.x = -scale.x;

    const float sine = std::clamp(-z.y / scale.z, -1.0f, 1.0f);
    Vec3f angles(std::asin(sine), std::atan2(z.x, z.z), std::atan2(x.y / scale.x, y.y / scale.y));
    // If z points straight up or down, rotations about y and z are the same (gimbal lock), so only z is used.
    if (std::fabs(sine) > 0.999f) angles = {angles.x, 0, std::atan2(-y.x / scale.y, x.x / scale.x)};
    return {translationOf(matrix), angles * 57.29578f, scale};
}

Matrix4f fastMult43(const Matrix4f& a, Matrix4f b)
{
    const auto dropProjection = [](Matrix4f& matrix) {
        matrix.m[3] = matrix.m[7] = matrix.m[11] = 0;
        matrix.m[15] = 1;
    };
    dropProjection(b);
    Matrix4f product = a * b;
    dropProjection(product);
    return product;
}

int roundToInt(float value)
{
    using Limits = std::numeric_limits<int>;
    return std::isnan(value) ? 0 : int(std::clamp<double>(std::nearbyint(value), Limits::min(), Limits::max()));
}

}
