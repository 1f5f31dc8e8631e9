#include "engine/math/Mat4.h"

#include <numbers>

namespace cc {

namespace {

/// The determinants of the 2 x 2 blocks, for computing the determinant and the inverse.
struct Minors {
    float a0, a1, a2, a3, a4, a5;   // of the left two columns
    float b0, b1, b2, b3, b4, b5;   // of the right two

    explicit Minors(const float* m)
        : a0(m[0] * m[5] - m[1] * m[4]),
          a1(m[0] * m[6] - m[2] * m[4]),
          a2(m[0] * m[7] - m[3] * m[4]),
          a3(m[1] * m[6] - m[2] * m[5]),
          a4(m[1] * m[7] - m[3] * m[5]),
          a5(m[2] * m[7] - m[3] * m[6]),
          b0(m[8] * m[13] - m[9] * m[12]),
          b1(m[8] * m[14] - m[10] * m[12]),
          b2(m[8] * m[15] - m[11] * m[12]),
          b3(m[9] * m[14] - m[10] * m[13]),
          b4(m[9] * m[15] - m[11] * m[13]),
          b5(m[10] * m[15] - m[11] * m[14])
    {}
    float determinant() const { return a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0; }
};

/// The rotation that turns the axes into the unit vectors x, y and z.
Quaternion rotationOf(const Vec3& x, const Vec3& y, const Vec3& z)
{
    // Divides by the largest of the four components: with a small one, rounding errors would grow.
    auto scaleFor = [](float trace) { return float(0.5 / std::sqrt(double(trace))); };
    if (const float trace = x.x + y.y + z.z + 1; trace > 1e-6f) {
        const float s = scaleFor(trace);
        return {s * (y.z - z.y), s * (z.x - x.z), s * (x.y - y.x), 0.25f / s};
    }
    if (x.x > y.y && x.x > z.z) {
        const float s = scaleFor(1 + x.x - y.y - z.z);
        return {0.25f / s, s * (y.x + x.y), s * (z.x + x.z), s * (y.z - z.y)};
    }
    if (y.y > z.z) {
        const float s = scaleFor(1 + y.y - x.x - z.z);
        return {s * (y.x + x.y), 0.25f / s, s * (z.y + y.z), s * (z.x - x.z)};
    }
    const float s = scaleFor(1 + z.z - x.x - y.y);
    return {s * (z.x + x.z), s * (z.y + y.z), 0.25f / s, s * (x.y - y.x)};
}

}

void Mat4::createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* dst)
{
    Vec3 x, y, z, upwards = up;
    upwards.normalize();
    Vec3::subtract(eye, target, &z);
    z.normalize();
    Vec3::cross(upwards, z, &x);
    x.normalize();
    Vec3::cross(z, x, &y);
    y.normalize();
    *dst = Mat4(x.x, x.y, x.z, -x.dot(eye), y.x, y.y, y.z, -y.dot(eye), z.x, z.y, z.z, -z.dot(eye), 0, 0, 0, 1);
}

void Mat4::createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ, float upX,
    float upY, float upZ, Mat4* dst)
{
    createLookAt({eyeX, eyeY, eyeZ}, {targetX, targetY, targetZ}, {upX, upY, upZ}, dst);
}

void Mat4::createPerspective(float fieldOfView, float aspectRatio, float zNearPlane, float zFarPlane, Mat4* dst)
{
    const double halfAngle = fieldOfView * degreesToRadians * 0.5f;
    const double rightAngle = std::numbers::pi_v<float> / 2;
    if (std::fabs(std::fmod(halfAngle, rightAngle)) < 1e-6f) return;

    const float depth = 1 / (zFarPlane - zNearPlane), zoom = 1 / float(std::tan(halfAngle));
    *dst = Mat4(zoom / aspectRatio, 0, 0, 0, 0, zoom, 0, 0, 0, 0, -(zNearPlane + zFarPlane) * depth,
        -2 * zFarPlane * zNearPlane * depth, 0, 0, -1, 0);
}

void Mat4::createOrthographicOffCenter(
    float left, float right, float bottom, float top, float zNearPlane, float zFarPlane, Mat4* dst)
{
    *dst = Mat4::IDENTITY;
    dst->m[0] = 2 / (right - left);
    dst->m[5] = 2 / (top - bottom);
    dst->m[10] = 2 / (zNearPlane - zFarPlane);
    dst->m[12] = (left + right) / (left - right);
    dst->m[13] = (bottom + top) / (bottom - top);
    dst->m[14] = (zNearPlane + zFarPlane) / (zNearPlane - zFarPlane);
}

void Mat4::createRotationX(float radians, Mat4* dst)
{
    const float c = std::cos(double(radians)), s = std::sin(double(radians));
    *dst = Mat4(1, 0, 0, 0, 0, c, -s, 0, 0, s, c, 0, 0, 0, 0, 1);
}

void Mat4::createRotationY(float radians, Mat4* dst)
{
    const float c = std::cos(double(radians)), s = std::sin(double(radians));
    *dst = Mat4(c, 0, s, 0, 0, 1, 0, 0, -s, 0, c, 0, 0, 0, 0, 1);
}

void Mat4::createTranslation(const Vec3& translation, Mat4* dst)
{
    createTranslation(translation.x, translation.y, translation.z, dst);
}

void Mat4::createTranslation(float x, float y, float z, Mat4* dst)
{
    *dst = Mat4(1, 0, 0, x, 0, 1, 0, y, 0, 0, 1, z, 0, 0, 0, 1);
}

bool Mat4::decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const
{
    if (translation) *translation = {m[12], m[13], m[14]};
    if (!scale && !rotation) return true;

    Vec3 x(m[0], m[1], m[2]), y(m[4], m[5], m[6]), z(m[8], m[9], m[10]);
    const Vec3 lengths(x.length(), y.length(), determinant() < 0 ? -z.length() : z.length());
    if (scale) *scale = lengths;
    if (!rotation) return true;

    if (lengths.x < lengthTolerance || lengths.y < lengthTolerance || std::fabs(lengths.z) < lengthTolerance)
        return false;
    x.scale(1 / lengths.x);
    y.scale(1 / lengths.y);
    z.scale(1 / lengths.z);
    *rotation = rotationOf(x, y, z);
    return true;
}

float Mat4::determinant() const { return Minors(m).determinant(); }

bool Mat4::inverse()
{
    const Minors n(m);
    const float determinant = n.determinant();
    if (std::fabs(determinant) <= lengthTolerance) return false;

    Mat4 adjugate;
    float* r = adjugate.m;
    r[0] = m[5] * n.b5 - m[6] * n.b4 + m[7] * n.b3;
    r[1] = -m[1] * n.b5 + m[2] * n.b4 - m[3] * n.b3;
    r[2] = m[13] * n.a5 - m[14] * n.a4 + m[15] * n.a3;
    r[3] = -m[9] * n.a5 + m[10] * n.a4 - m[11] * n.a3;
    r[4] = -m[4] * n.b5 + m[6] * n.b2 - m[7] * n.b1;
    r[5] = m[0] * n.b5 - m[2] * n.b2 + m[3] * n.b1;
    r[6] = -m[12] * n.a5 + m[14] * n.a2 - m[15] * n.a1;
    r[7] = m[8] * n.a5 - m[10] * n.a2 + m[11] * n.a1;
    r[8] = m[4] * n.b4 - m[5] * n.b2 + m[7] * n.b0;
    r[9] = -m[0] * n.b4 + m[1] * n.b2 - m[3] * n.b0;
    r[10] = m[12] * n.a4 - m[13] * n.a2 + m[15] * n.a0;
    r[11] = -m[8] * n.a4 + m[9] * n.a2 - m[11] * n.a0;
    r[12] = -m[4] * n.b3 + m[5] * n.b1 - m[6] * n.b0;
    r[13] = m[0] * n.b3 - m[1] * n.b1 + m[2] * n.b0;
    r[14] = -m[12] * n.a3 + m[13] * n.a1 - m[14] * n.a0;
    r[15] = m[8] * n.a3 - m[9] * n.a1 + m[10] * n.a0;
    multiply(adjugate, 1 / determinant, this);
    return true;
}

Mat4 Mat4::getInversed() const
{
    Mat4 inversed = *this;
    inversed.inverse();
    return inversed;
}

void Mat4::multiply(const Mat4& m, float scalar, Mat4* dst)
{
    for (int i = 0; i < 4; ++i) dst->column(i) = m.column(i) * scalar;
}

}
