#pragma once

#include <algorithm>
#include <functional>
#include <limits>
#include <utility>

namespace cc {

/// Measures the time from one frame to the next.
class FrameClock {
public:
    using TimeSource = std::function<double()>;   // returns the seconds of a clock that never jumps

    explicit FrameClock(TimeSource now) : _now(std::move(now)) { start(); }

    /// Call this when frames start. The first step is 0, unless setNextStepZero(false) is called.
    void start()
    {
        _last = _now();
        setNextStepZero(true);
    }
    float step()
    {
        const double now = _now();
        const float passed = std::max(0.0f, float(now - _last));
        const float step = std::min(passed, _longestNext);
        _loading = _longestNext > 0 ? passed - step : 0;
        _last = now;
        _longestNext = unlimited;
        return step;
    }
    float getLoading() const { return _loading; }   // the time that the last step has left out
    /// Limits the next step, so that the time for loading a scene doesn't pass in the game.
    void limitNextStep(float seconds) { _longestNext = std::min(_longestNext, seconds); }
    bool isNextStepZero() const { return _longestNext == 0; }
    void setNextStepZero(bool zero) { _longestNext = zero ? 0 : unlimited; }

private:
    TimeSource _now;
    static constexpr float unlimited = std::numeric_limits<float>::infinity();

    double _last;
    float _longestNext;
    float _loading = 0;
};

}
