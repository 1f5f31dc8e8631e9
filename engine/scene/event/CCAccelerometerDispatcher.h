#pragma once

#include "engine/base/Permanent.h"

namespace cc {

/// Dispatches each sample of the accelerometer as an EventAcceleration while it is enabled. The axes are those of the
/// screen, however the device is held.
class CCAccelerometerDispatcher : public Permanent<CCAccelerometerDispatcher> {
public:
    static CCAccelerometerDispatcher* sharedAccelerometerDispather() { return getInstance(); }

    void setAccelerometerEnabled(bool enabled);
    void setAccelerometerInterval(float seconds);

private:
    bool _enabled = false;
    float _interval = 1 / 100.0f;
};

}
