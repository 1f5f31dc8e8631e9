#pragma once

#include "platform/Platform.h"

#include <filesystem>

namespace platform {

class LinuxDevice : public Device {
public:
    /// `sensors` is the folder in which the kernel lists the sensors.
    LinuxDevice(const Surface& surface, bool isTablet, std::filesystem::path sensors = "/sys/bus/iio/devices");

    std::string language() const override;
    bool isTablet() const override { return _isTablet; }
    Orientation orientation() const override;
    bool startAccelerometer(double seconds, std::function<void(const Acceleration&)> onSample) override;
    void stopAccelerometer() override { _onSample = nullptr; }

    void pollAccelerometer();   // to be called at every refresh

private:
    const Surface& _surface;
    bool _isTablet;
    std::filesystem::path _sensors;

    std::function<void(const Acceleration&)> _onSample;
    std::filesystem::path _accelerometer;
    double _gravities = 0;   // converts a value of the sensor into units of gravity
    double _interval = 0, _nextSample = 0;
};

}
