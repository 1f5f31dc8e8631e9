#pragma once

#include <algorithm>
#include <functional>
#include <utility>

namespace cc {

/// Measures the time from one frame to the next.
class FrameClock {
public:
    using TimeSource = std::function<double()>;   // seconds, on a clock that is never set; asked once a frame

    explicit FrameClock(TimeSource now) : _now(std::move(now)) {}

    float step()
    {
        double now = _now(), last = std::exchange(_last, now);
        return std::exchange(_nextStepZero, false) ? 0 : std::max(0.0f, float(now - last));
    }
    bool isNextStepZero() const { return _nextStepZero; }
    void setNextStepZero(bool zero) { _nextStepZero = zero; }

private:
    TimeSource _now;
    double _last = 0;
    bool _nextStepZero = true;   // there is no frame before the first
};

}
