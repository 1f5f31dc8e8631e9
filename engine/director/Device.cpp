#include "engine/director/Device.h"

#include "engine/director/Director.h"
#include "engine/event/EventDispatcher.h"
#include "engine/text/FontDefinition.h"

#include <algorithm>

namespace cc {

namespace {

platform::Platform& machine() { return *platform::Platform::getInstance(); }

platform::Color channels(const Color3B& color) { return {color.r, color.g, color.b}; }

/// From the axes of the device held upright to those of the screen as it is held.
Acceleration turned(const platform::Acceleration& sample, platform::Orientation orientation)
{
    const auto [x, y, z, timestamp] = sample;
    switch (orientation) {
    case platform::Orientation::portrait: break;
    case platform::Orientation::portraitUpsideDown: return {-y, -x, z, timestamp};
    case platform::Orientation::landscapeRight: return {-y, x, z, timestamp};
    case platform::Orientation::landscapeLeft: return {y, -x, z, timestamp};
    }
    return {x, y, z, timestamp};
}

void dispatchSample(const platform::Acceleration& sample)
{
    const auto event =
        makeRef<EventAcceleration>(turned(sample, machine().device().orientation()));   // scripts may keep it
    Director::getInstance()->getEventDispatcher()->dispatchEvent(event);
}

int pixels(float length) { return length > 0 ? int(std::min(length, 1e6f)) : 0; }

platform::TextStyle toStyle(const FontDefinition& definition)
{
    using Style = platform::TextStyle;
    const auto& [enabled, color, size] = definition.stroke;
    return {
        .font = definition.fontName,
        .size = float(definition.fontSize),
        .width = pixels(definition.dimensions.width),
        .height = pixels(definition.dimensions.height),
        // They stand in the same order here and there; scripts may send any number.
        .horizontal = Style::Horizontal(std::min(unsigned(definition.horizontalAlignment), 2u)),
        .vertical = Style::Vertical(std::min(unsigned(definition.verticalAlignment), 2u)),
        .fill = channels(definition.fillColor),
        .stroke = channels(color),
        .strokeSize = enabled ? size : 0,
    };
}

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
    if (unsigned(definition.verticalAlignment) > 2) return {};
    return machine().textRenderer().draw(text, toStyle(definition));
}

std::vector<platform::CharacterBox> Device::locateText(const std::string& text, const FontDefinition& definition)
{
    return machine().textRenderer().locate(text, toStyle(definition));
}

CCAccelerometerDispatcher* CCAccelerometerDispatcher::sharedAccelerometerDispather()
{
    static CCAccelerometerDispatcher dispatcher;
    return &dispatcher;
}

void CCAccelerometerDispatcher::setAccelerometerEnabled(bool enabled)
{
    _enabled = enabled;
    if (enabled) machine().device().startAccelerometer(_interval, dispatchSample);
    else machine().device().stopAccelerometer();
}

void CCAccelerometerDispatcher::setAccelerometerInterval(float seconds)
{
    _interval = seconds;
    if (_enabled) setAccelerometerEnabled(true);
}

}
