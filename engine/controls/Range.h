#pragma once

#include <algorithm>
#include <cmath>

namespace cc::extension {

/// The range of values of a slider or a knob. If one limit is set beyond the other, the other is moved to stay 1 apart.
struct Range {
    float min = 0, max = 1;

    // These return false for infinity and NaN, which change nothing.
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
    /// Converts a value to its position in the range: 0 for the minimum, 1 for the maximum.
    float part(float value) const { return max > min ? (value - min) / (max - min) : 0; }
    float at(float part) const { return min + part * (max - min); }
};

}
