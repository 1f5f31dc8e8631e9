// Measures how long the frames of a benchmark take.
#pragma once

#include "bench/Allocations.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <chrono>
#include <vector>

inline double milliseconds()
{
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// The times and allocations of a series of frames.
class Times {
public:
    Times() { _frames.reserve(1000); }
    template<class Draw> void measure(Draw&& draw)
    {
        const std::size_t before = allocations;
        const double start = milliseconds();
        draw();
        glFinish();
        add(milliseconds() - start);
        _allocations += allocations - before;
    }
    void add(double time) { _frames.push_back(time); }
    /// The time that this share of the frames doesn't exceed: 0.5 results in the median.
    double part(double share)
    {
        std::ranges::sort(_frames);
        return _frames[std::size_t(share * (_frames.size() - 1))];
    }
    double getAllocations() const { return double(_allocations) / _frames.size(); }   // per frame

private:
    std::vector<double> _frames;
    std::size_t _allocations = 0;
};
