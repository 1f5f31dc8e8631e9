#pragma once

#include <algorithm>
#include <cmath>

namespace cc::extension {

/// The values that a slider or a knob can have. A limit that passes the other one pushes it along.
struct Range {
    float min = 0, max = 1;

    // False for what is no number: it changes nothing.
    bool setMin(float limit)
    {
        if (!std::isfinite(limit)) return false;
        min = limit;
        if (max <= min) max = min + 1;
        return true;
    }
    bool setMax(float limit)
    {
        if (!std::isfinite(limit)) return false;
        max = limit;
        if (min >= max) min = max - 1;
        return true;
    }

    float clamp(float value) const { return std::max(min, std::min(value, max)); }
    /// 0 at its start, 1 at its end.
    float part(float value) const { return max > min ? (value - min) / (max - min) : 0; }
    float at(float part) const { return min + part * (max - min); }
};

}
