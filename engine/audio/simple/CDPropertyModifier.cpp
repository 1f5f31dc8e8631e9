#include "engine/audio/simple/CDPropertyModifier.h"

#include <cmath>

namespace ccaudio {

float CDFloatInterpolator::interpolate(float t) const
{
    if (!(t < 1)) return end;
    const float change = end - start;
    switch (interpolationType) {
    case Type::linear: return start + change * t;
    case Type::smooth: return start + float(t * t * (3.0 - 2.0 * t) * change);
    case Type::exponential:   // slower at low volumes, where changes are easier to hear
        if (change <= 0) return start + change * (1 - std::exp2(-10 * t));
        return t == 0 ? start : start + change * (std::exp2(10 * (t - 1)) - 0.001f);
    }
    return 0;
}

}
