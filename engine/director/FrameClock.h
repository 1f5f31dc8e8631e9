#pragma once

#include <algorithm>
#include <functional>
#include <utility>

namespace cc {

/// Measures the time from one frame to the next.
class FrameClock {
public:
    using TimeSource = std::function<double()>;   // seconds, on a clock that is never set

    explicit FrameClock(TimeSource now) : _now(std::move(now)) { start(); }

    /// Frames begin to come: the first one shows no time, unless it is told to.
    void start()
    {
        _last = _now();
        _nextStepZero = true;
    }
    float step()
    {
        double now = _now(), last = std::exchange(_last, now);
        return std::exchange(_nextStepZero, false) ? 0 : std::max(0.0f, float(now - last));
    }
    bool isNextStepZero() const { return _nextStepZero; }
    void setNextStepZero(bool zero) { _nextStepZero = zero; }

private:
    TimeSource _now;
    double _last;
    bool _nextStepZero;
};

}
