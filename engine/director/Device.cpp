#include "engine/director/Device.h"

#include "engine/director/CCAccelerometerDispatcher.h"
#include "engine/text/FontDefinition.h"

#include <algorithm>

namespace cc {

namespace {

platform::Platform& machine() { return *platform::Platform::getInstance(); }

platform::Color channels(const Color3B& color) { return {color.r, color.g, color.b}; }

int pixels(float length) { return length > 0 ? int(std::min(length, 1e6f)) : 0; }

}

int Device::getDPI() { return machine().surface().scale() * (machine().device().isTablet() ? 132 : 163); }

void Device::setAccelerometerEnabled(bool enabled)
{
    CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerEnabled(enabled);
}

void Device::setAccelerometerInterval(float seconds)
{
    CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerInterval(seconds);
}

std::optional<platform::Bitmap> Device::getTextureDataForText(const std::string& text, const FontDefinition& definition)
{
    using Style = platform::TextStyle;
    // They stand in the same order here and there; scripts may send any number.
    const unsigned horizontal = std::min(unsigned(definition.horizontalAlignment), 2u);
    const unsigned vertical = unsigned(definition.verticalAlignment);
    if (vertical > 2) return {};

    const auto& [enabled, color, size] = definition.stroke;
    const Style style{
        .font = definition.fontName,
        .size = float(definition.fontSize),
        .width = pixels(definition.dimensions.width),
        .height = pixels(definition.dimensions.height),
        .horizontal = Style::Horizontal(horizontal),
        .vertical = Style::Vertical(vertical),
        .fill = channels(definition.fillColor),
        .stroke = channels(color),
        .strokeSize = enabled ? size : 0,
    };
    return machine().textRenderer().draw(text, style);
}

std::vector<float> Device::measureText(const std::string& text, const std::string& fontName, float fontSize)
{
    return machine().textRenderer().measure(text, {.font = fontName, .size = fontSize});
}

}
