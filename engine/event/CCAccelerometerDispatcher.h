#pragma once

namespace cc {

/// While it is enabled, it dispatches each sample of the accelerometer as an EventAcceleration, turned the way the screen
/// is held.
class CCAccelerometerDispatcher {
public:
    static CCAccelerometerDispatcher* sharedAccelerometerDispather();

    void setAccelerometerEnabled(bool enabled);
    void setAccelerometerInterval(float seconds);

private:
    bool _enabled = false;
    float _interval = 1 / 100.0f;
};

}
