#pragma once

#include "engine/math/Vec.h"

namespace cc {

/// A limit for the number of segments. More would take memory, but make no curve rounder on any screen.
constexpr unsigned maxCurveSegments = 1 << 16;

// Points on curves, for t from 0 to 1.

constexpr Vec2 quadraticBezierAt(const Vec2& origin, const Vec2& control, const Vec2& destination, float t)
{
    const float s = 1 - t;
    return origin * (s * s) + control * (2 * s * t) + destination * (t * t);
}

constexpr Vec2 cubicBezierAt(
    const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination, float t)
{
    const float s = 1 - t;
    return origin * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) + destination * (t * t * t);
}

/// A point on the curve between p1 and p2. A tension of 0 makes the roundest curve, and 1 makes straight lines.
constexpr Vec2 ccCardinalSplineAt(
    const Vec2& p0, const Vec2& p1, const Vec2& p2, const Vec2& p3, float tension, float t)
{
    const float s = (1 - tension) / 2, t2 = t * t, t3 = t2 * t;
    return p0 * (s * (2 * t2 - t3 - t)) + p1 * (s * (t2 - t3) + 2 * t3 - 3 * t2 + 1) +
           p2 * (s * (t3 - 2 * t2 + t) + 3 * t2 - 2 * t3) + p3 * (s * (t3 - t2));
}

}
