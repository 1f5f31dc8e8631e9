#pragma once

#include <algorithm>
#include <cmath>

namespace cc::extension {

/// The values that a control can have. A limit that passes the other one pushes it along.
template<class T> struct Range {
    T min = 0, max = 1;

    // False for what is no number: it changes nothing.
    bool setMin(T limit)
    {
        if (!std::isfinite(limit)) return false;
        min = limit;
        if (max <= min) max = min + 1;
        return true;
    }
    bool setMax(T limit)
    {
        if (!std::isfinite(limit)) return false;
        max = limit;
        if (min >= max) min = max - 1;
        return true;
    }

    T clamp(T value) const { return std::max(min, std::min(value, max)); }
    T part(T value) const { return max > min ? (value - min) / (max - min) : 0; }   // 0 at its start, 1 at its end
    T at(T part) const { return min + part * (max - min); }
};

}
