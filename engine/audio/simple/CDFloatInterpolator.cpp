#include "engine/audio/simple/CDFloatInterpolator.h"

#include <cmath>

namespace ccaudio {

float CDFloatInterpolator::interpolate(float t) const
{
    if (!(t < 1)) return end;
    const float way = end - start;
    switch (interpolationType) {
    case Type::linear: return start + way * t;
    case Type::smooth: return start + float(t * t * (3.0 - 2.0 * t) * way);
    case Type::exponential:   // slow near the softer end, where the ear is keener
        if (way <= 0) return start + way * (1 - std::exp2(-10 * t));
        return t == 0 ? start : start + way * (std::exp2(10 * (t - 1)) - 0.001f);
    }
    return 0;
}

}
