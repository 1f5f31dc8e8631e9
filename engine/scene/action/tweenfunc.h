#pragma once

#include <span>

/// Easing functions. They map progress to eased progress. Both go from 0 to 1, but eased progress may leave this range
/// in between.
namespace cc::tweenfunc {

enum class Curve { sine, quadratic, cubic, quartic, quintic, exponential, circle, elastic, back, bounce };
enum class Mode { in, out, inOut };   // whether the curve shapes the start, the end, or both

/// The mode of the reverse curve.
constexpr Mode opposite(Mode mode) { return mode == Mode::in ? Mode::out : mode == Mode::out ? Mode::in : mode; }

/// A curve and a mode in one number, as editors write it: 1 is sine in, 2 sine out, ..., 30 bounce in-out. Other
/// numbers are linear.
enum TweenType : int { CUSTOM_EASING = -1, LINEAR = 0 };
constexpr TweenType tweenType(Curve curve, Mode mode) { return TweenType(3 * int(curve) + int(mode) + 1); }

inline constexpr float defaultPeriod = 0.3f;   // of elastic easings

float tween(float time, Curve curve, Mode mode, float period = defaultPeriod);

/// A custom easing has four parameters, the control values of a Bezier curve.
float tweenTo(float time, TweenType type, std::span<const float> easingParams = {});

float bezierAt(float a, float b, float c, float d, float time);

}
