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
        return (_enabled ? _elapsed + Milliseconds(Clock::now() - _start) : _elapsed).count();
    }

private:
    using Clock = std::chrono::steady_clock;
    using Milliseconds = std::chrono::duration<double, std::milli>;

    Clock::time_point _start;
    Milliseconds _elapsed{};   // time before the last start
    bool _enabled = false;
};

}
