#pragma once

#include "engine/3d/core/Math.h"

#include <optional>
#include <span>

namespace H3D {

/// A pulsating colour, which the shaders of one model can read as "customInstData[0]".
class BreathEffect {
public:
    /// `data` contains red, green, blue, the frequency and the base level. Returns nothing, with an error in the log,
    /// for any other number of values.
    static std::optional<BreathEffect> create(std::span<const float> data);

    Vec4f getValue() const;   // at the current time of the scene
    Vec4f getValueAt(double milliseconds) const;

private:
    Vec3f _color;
    float _frequency = 1, _base = 0;
    double _start = 0;   // in seconds
};

}
