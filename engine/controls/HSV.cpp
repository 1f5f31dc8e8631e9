#include "engine/controls/HSV.h"

#include <algorithm>
#include <cmath>

namespace cc::extension {

Color3B HSV::toColor() const
{
    // Each channel is at its maximum along a third of the colour circle, and falls off on both sides.
    const auto channel = [&](double peak) {
        const double distance = std::fabs(std::remainder(hue - peak, 360)) / 60;
        const double fullness = std::clamp(2 - distance, 0.0, 1.0);
        constexpr double rounding = 1e-6;   // or 200 comes back as 199
        return std::uint8_t(255 * brightness * (1 - saturation * (1 - fullness)) + rounding);
    };
    return {channel(0), channel(120), channel(240)};
}

void HSV::set(const Color3B& color)
{
    const double r = color.r / 255.0, g = color.g / 255.0, b = color.b / 255.0;
    const double max = std::max({r, g, b}), span = max - std::min({r, g, b});
    brightness = max;
    saturation = max > 0 ? span / max : 0;
    if (span == 0) return;
    if (r == max) hue = 60 * (g - b) / span;
    else if (g == max) hue = 60 * (2 + (b - r) / span);
    else hue = 60 * (4 + (r - g) / span);
    if (hue < 0) hue += 360;
}

}
