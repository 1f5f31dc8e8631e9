#pragma once

namespace ccaudio {

/// Interpolates between two numbers.
struct CDFloatInterpolator {
    enum class Type { linear, smooth, exponential };

    float interpolate(float progress) const;   // the progress is from 0 to 1

    Type interpolationType = Type::linear;
    float start = 0, end = 1;
};

}
