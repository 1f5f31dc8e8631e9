#pragma once

#include <span>

/// Bends time, so that what moves by it starts gently, swings or bounces. Time goes from 0 to 1, and so does what it
/// becomes: only between them it may leave that range.
namespace cc::tweenfunc {

enum class Curve { sine, quadratic, cubic, quartic, quintic, exponential, circle, elastic, back, bounce };
enum class Mode { in, out, inOut };   // where the curve shows: at the start, at the end, or half of it at both

/// The mode that leads back.
constexpr Mode opposite(Mode mode) { return mode == Mode::in ? Mode::out : mode == Mode::out ? Mode::in : mode; }

/// A curve and a mode in one number, as the editors write it: 1 is sine in, 2 sine out, ..., 30 bounce in-out. What is
/// none of them leaves time as it is.
enum TweenType : int { CUSTOM_EASING = -1, LINEAR = 0 };
constexpr TweenType tweenType(Curve curve, Mode mode) { return TweenType(3 * int(curve) + int(mode) + 1); }

inline constexpr float defaultPeriod = 0.3f;   // of an elastic swing

float tween(float time, Curve curve, Mode mode, float period = defaultPeriod);

/// A custom easing has four parameters, the control values of a Bezier curve.
float tweenTo(float time, TweenType type, std::span<const float> easingParams = {});

float bezierAt(float a, float b, float c, float d, float time);

}
