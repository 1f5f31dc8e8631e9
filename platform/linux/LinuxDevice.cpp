#include "platform/linux/LinuxDevice.h"

#include "platform/desktop/DesktopRunLoop.h"
#include "platform/desktop/Native.h"

#include <cstdlib>
#include <fstream>

namespace fs = std::filesystem;

namespace platform {

namespace {

std::optional<double> readNumber(const fs::path& path)
{
    double number;
    return std::ifstream(path) >> number ? std::optional(number) : std::nullopt;
}

}

LinuxDevice::LinuxDevice(const Surface& surface, bool isTablet, fs::path sensors)
    : _surface(surface), _isTablet(isTablet), _sensors(std::move(sensors))
{}

std::string LinuxDevice::language() const
{
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* locale = std::getenv(variable);
        if (!locale || !*locale) continue;
        const std::string_view code =
            std::string_view(locale).substr(0, std::string_view(locale).find_first_of("_.@-"));
        return code == "C" || code == "POSIX" ? "en" : std::string(code);
    }
    return "en";
}

Orientation LinuxDevice::orientation() const
{
    return _surface.width() > _surface.height() ? Orientation::landscapeRight : Orientation::portrait;
}

bool LinuxDevice::startAccelerometer(double seconds, std::function<void(const Acceleration&)> onSample)
{
    stopAccelerometer();
    std::error_code none;
    for (const auto& sensor : fs::directory_iterator(_sensors, none)) {
        const auto scale = readNumber(sensor.path() / "in_accel_scale");
        if (!scale) continue;
        _accelerometer = sensor.path();
        _gravities = -*scale / 9.80665;   // the sensor's vector points up, but the game expects it to point down
        _interval = seconds;
        _nextSample = 0;
        _onSample = std::move(onSample);
        return true;
    }
    return false;
}

void LinuxDevice::pollAccelerometer()
{
    const double now = monotonicSeconds();
    if (!_onSample || now < _nextSample) return;
    _nextSample = now + _interval;

    const auto x = readNumber(_accelerometer / "in_accel_x_raw");
    const auto y = readNumber(_accelerometer / "in_accel_y_raw");
    const auto z = readNumber(_accelerometer / "in_accel_z_raw");
    const auto onSample = _onSample;   // a copy, because the function may stop the accelerometer
    if (x && y && z) onSample({*x * _gravities, *y * _gravities, *z * _gravities, now});
}

std::unique_ptr<Device> makeDevice(const Surface& surface, bool isTablet, DesktopRunLoop& runLoop)
{
    auto device = std::make_unique<LinuxDevice>(surface, isTablet);
    runLoop.atEveryRefresh([&device = *device] { device.pollAccelerometer(); });
    return device;
}

}
