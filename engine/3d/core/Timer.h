#pragma once

#include <chrono>

namespace H3D {

/// A stopwatch.
class Timer {
public:
    explicit Timer(bool enabled = false) { setEnabled(enabled); }

    void setEnabled(bool enabled)
    {
        if (enabled == _enabled) return;
        if (enabled) _start = Clock::now();
        else _elapsed += Clock::now() - _start;
        _enabled = enabled;
    }
    void reset() { *this = Timer(_enabled); }
    double getElapsedTimeMS() const
    {
        return (_elapsed + (_enabled ? Clock::now() - _start : Clock::duration())).count();
    }

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point _start;
    std::chrono::duration<double, std::milli> _elapsed{};   // until the last start
    bool _enabled = false;
};

}
