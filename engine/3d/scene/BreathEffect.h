#pragma once

#include "engine/3d/core/Math.h"

#include <optional>
#include <span>

namespace H3D {

/// A colour that swells and fades by itself, for the shaders of one model to read as "customInstData[0]".
class BreathEffect {
public:
    /// From red, green, blue, the frequency and the base level. Nothing, with an error in the log, for other data.
    static std::optional<BreathEffect> create(std::span<const float> data);

    Vec4f getValue() const;   // now, in the time of the scene
    Vec4f getValueAt(double milliseconds) const;

private:
    Vec3f _color;
    float _frequency = 1, _base = 0;
    double _start = 0;   // in seconds
};

}
