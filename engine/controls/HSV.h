#pragma once

#include "engine/math/Color.h"

namespace cc::extension {

/// A colour as hue, saturation and brightness.
struct HSV {
    double hue = 0;                          // in degrees
    double saturation = 0, brightness = 0;   // from 0 to 1

    Color3B toColor() const;
    /// Converts a colour. Greys have no hue, so they keep the present one.
    void set(const Color3B& color);
};

}
