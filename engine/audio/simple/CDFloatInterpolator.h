#pragma once

namespace ccaudio {

/// A way from one number to another.
struct CDFloatInterpolator {
    enum class Type { linear, smooth, exponential };

    float interpolate(float progress) const;   // from 0 to 1

    Type interpolationType = Type::linear;
    float start = 0, end = 1;
};

}
