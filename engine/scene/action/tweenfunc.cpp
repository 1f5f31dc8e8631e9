#include "engine/scene/action/tweenfunc.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace cc::tweenfunc {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

template<int exponent> float power(float t, float)
{
    float result = t;
    for (int i = 1; i < exponent; ++i) result *= t;
    return result;
}

float sine(float t, float) { return 1 - std::cos(t * pi / 2); }
float exponential(float t, float) { return std::exp2(10 * (t - 1)); }
float circle(float t, float) { return 1 - std::sqrt(1 - t * t); }
float elastic(float t, float period) { return std::exp2(10 * (t - 1)) * std::cos(2 * pi * (1 - t) / period); }
float back(float t, float) { return t * t * (2.70158f * t - 1.70158f); }   // overshoots by a tenth

float bounce(float t, float)
{
    static constexpr struct {
        float middle, end, height;
    } hops[] = {{0, 1, 0}, {1.5f, 2, 0.75f}, {2.25f, 2.5f, 0.9375f}, {2.625f, 2.75f, 0.984375f}};
    const float time = 2.75f * (1 - t);
    const auto* hop = hops;
    while (time > hop->end) ++hop;
    return 1 - hop->height - (time - hop->middle) * (time - hop->middle);
}

using Start = float (*)(float time, float period);

/// The function for the start of a curve; the other modes mirror it. Null for an unknown curve.
Start startOf(Curve curve)
{
    switch (curve) {
    case Curve::sine: return sine;
    case Curve::quadratic: return power<2>;
    case Curve::cubic: return power<3>;
    case Curve::quartic: return power<4>;
    case Curve::quintic: return power<5>;
    case Curve::exponential: return exponential;
    case Curve::circle: return circle;
    case Curve::elastic: return elastic;
    case Curve::back: return back;
    case Curve::bounce: return bounce;
    }
    return nullptr;
}

}

float tween(float time, Curve curve, Mode mode, float period)
{
    const Start start = startOf(curve);
    if (!start) return time;
    if (time <= 0 || time >= 1) return time > 0;   // exact ends for all curves
    const auto in = [=](float t) { return start(t, period > 0 ? period : defaultPeriod); };
    switch (mode) {
    case Mode::in: return in(time);
    case Mode::out: return 1 - in(1 - time);
    case Mode::inOut: return time < 0.5f ? in(2 * time) / 2 : 1 - in(2 - 2 * time) / 2;
    }
    return time;
}

float tweenTo(float time, TweenType type, std::span<const float> easingParams)
{
    if (type == CUSTOM_EASING && easingParams.size() >= 4)
        return bezierAt(easingParams[0], easingParams[1], easingParams[2], easingParams[3], time);
    if (type <= 0) return time;
    return tween(time, Curve((type - 1) / 3), Mode((type - 1) % 3));
}

float bezierAt(float a, float b, float c, float d, float t)
{
    const float s = 1 - t;
    return a * s * s * s + 3 * b * s * s * t + 3 * c * s * t * t + d * t * t * t;
}

}
