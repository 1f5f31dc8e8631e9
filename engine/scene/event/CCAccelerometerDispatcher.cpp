#include "engine/scene/event/CCAccelerometerDispatcher.h"

#include "engine/base/Complaint.h"
#include "engine/scene/event/EventDispatcher.h"
#include "platform/Platform.h"

namespace cc {

namespace {

platform::Device& device() { return platform::Platform::getInstance()->device(); }

/// Converts from the axes of an upright device to those of the screen in its present orientation.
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
    const auto event = makeRef<EventAcceleration>(turned(sample, device().orientation()));   // scripts may keep it
    EventDispatcher::getInstance()->dispatchEvent(event);
}

}

void CCAccelerometerDispatcher::setAccelerometerEnabled(bool enabled)
{
    _enabled = enabled;
    if (!enabled) device().stopAccelerometer();
    else if (!device().startAccelerometer(_interval, dispatchSample))
        complain("this device has no accelerometer, so its listeners get no events");
}

void CCAccelerometerDispatcher::setAccelerometerInterval(float seconds)
{
    _interval = seconds;
    if (_enabled) device().startAccelerometer(_interval, dispatchSample);
}

}
