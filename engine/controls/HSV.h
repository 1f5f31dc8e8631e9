#pragma once

#include "engine/math/Color.h"

namespace cc::extension {

/// A colour as pickers show it.
struct HSV {
    double hue = 0;   // in degrees
    double saturation = 0, brightness = 0;

    Color3B toColor() const;
    /// Takes another colour. A grey has no hue of its own and leaves the one that was there.
    void set(const Color3B& color);
};

}
