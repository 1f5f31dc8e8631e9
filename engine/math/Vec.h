#pragma once

#include <cmath>

namespace cc {

inline constexpr float floatEpsilon = 1.1920929e-7f;
inline constexpr float lengthTolerance = 2e-37f;   // a length or determinant below this counts as zero
inline constexpr float degreesToRadians = 0.017453292f;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    constexpr void setPoint(float newX, float newY) { x = newX, y = newY; }
    constexpr void add(const Vec2& v) { x += v.x, y += v.y; }
    constexpr void subtract(const Vec2& v) { x -= v.x, y -= v.y; }
    constexpr void scale(float factor) { x *= factor, y *= factor; }
    constexpr void negate() { x = -x, y = -y; }
    constexpr float dot(const Vec2& v) const { return x * v.x + y * v.y; }
    float length() const { return std::sqrt(x * x + y * y); }
    float distance(const Vec2& v) const { return Vec2(x - v.x, y - v.y).length(); }
    float angle() const { return std::atan2(y, x); }
    void normalize();   // leaves a vector of length 0 as it is
    Vec2 getNormalized() const;
    bool equals(const Vec2& v) const { return std::fabs(x - v.x) < floatEpsilon && std::fabs(y - v.y) < floatEpsilon; }
    Vec2 rotateByAngle(const Vec2& pivot, float radians) const;   // counter-clockwise

    /// Finds the intersection of the lines through AB and CD, at A + S (B - A) and at C + T (D - C). False if they are
    /// parallel.
    static bool isLineIntersect(
        const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, float* S = nullptr, float* T = nullptr);

    constexpr Vec2& operator+=(const Vec2& v) { return add(v), *this; }
    constexpr Vec2& operator-=(const Vec2& v) { return subtract(v), *this; }
    constexpr Vec2& operator*=(float factor) { return scale(factor), *this; }
    friend constexpr Vec2 operator+(Vec2 a, const Vec2& b) { return a += b; }
    friend constexpr Vec2 operator-(Vec2 a, const Vec2& b) { return a -= b; }
    friend constexpr Vec2 operator*(Vec2 a, float factor) { return a *= factor; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    bool operator==(const Vec2&) const = default;

    static const Vec2 ZERO, ANCHOR_BOTTOM_LEFT, ANCHOR_MIDDLE, ANCHOR_TOP_LEFT;
};
inline constexpr Vec2 Vec2::ZERO{0, 0}, Vec2::ANCHOR_BOTTOM_LEFT{0, 0}, Vec2::ANCHOR_MIDDLE{0.5f, 0.5f},
    Vec2::ANCHOR_TOP_LEFT{0, 1};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}

    constexpr float dot(const Vec3& v) const { return x * v.x + y * v.y + z * v.z; }
    float length() const { return std::sqrt(dot(*this)); }
    void normalize();
    constexpr void scale(float factor) { x *= factor, y *= factor, z *= factor; }

    constexpr Vec3& operator+=(const Vec3& v) { return x += v.x, y += v.y, z += v.z, *this; }
    constexpr Vec3& operator-=(const Vec3& v) { return x -= v.x, y -= v.y, z -= v.z, *this; }
    constexpr Vec3& operator*=(float factor) { return scale(factor), *this; }
    friend constexpr Vec3 operator+(Vec3 a, const Vec3& b) { return a += b; }
    friend constexpr Vec3 operator-(Vec3 a, const Vec3& b) { return a -= b; }
    friend constexpr Vec3 operator*(Vec3 a, float factor) { return a *= factor; }
    bool operator==(const Vec3&) const = default;

    static constexpr float dot(const Vec3& a, const Vec3& b) { return a.dot(b); }
    static constexpr void cross(const Vec3& a, const Vec3& b, Vec3* dst)
    {
        *dst = {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    static constexpr void subtract(const Vec3& a, const Vec3& b, Vec3* dst) { *dst = a - b; }
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vec4() = default;
    constexpr Vec4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    constexpr void set(float newX, float newY, float newZ, float newW) { *this = {newX, newY, newZ, newW}; }
    bool operator==(const Vec4&) const = default;
};

/// A rotation, as returned by Mat4::decompose.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b)   // rotates by b first
    {
        return {a.y * b.z - a.z * b.y + a.w * b.x + a.x * b.w, a.z * b.x - a.x * b.z + a.w * b.y + a.y * b.w,
            a.x * b.y - a.y * b.x + a.w * b.z + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
};

}
