#include "app/crash/DeviceInfo.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"

#include <algorithm>
#include <array>

using cc::StringUtils::format;
using platform::System;

namespace app {
namespace {

std::string megabytes(std::uint64_t bytes) { return format("%.2lfMB", bytes / 1048576.0); }
std::string gigabytes(std::uint64_t bytes) { return format("%.2fGB", bytes / 1073741824.0); }

/// The network generation, as the crash service classifies it. It has no generation after 3G.
const char* generationOf(const std::string& radio)
{
    constexpr std::array second{"GPRS", "Edge", "WCDMA"};
    constexpr std::array third{
        "HSDPA", "HSUPA", "eHRPD", "LTE", "CDMA1x", "CDMAEVDORev0", "CDMAEVDORevA", "CDMAEVDORevB"};
    const auto isUsed = [&](const char* name) { return radio == std::string("CTRadioAccessTechnology") + name; };
    return std::ranges::any_of(second, isUsed) ? "2G" : std::ranges::any_of(third, isUsed) ? "3G" : "radio";
}

}

DeviceInfo::DeviceInfo(const System& system)
{
    setMemoryInfo(platform::Memory::now());
    getHardwareInfo(system.identity());
    getDiskInfo(system.disk());
    getscreenInfo(system.screen());
    getNetworkInfo(system.network());
    getBatteryInfo(system.battery());
}

void DeviceInfo::setMemoryInfo(const platform::Memory& memory)
{
    const bool isKnown = memory.used > 0;
    if (!isKnown) cc::log("Failed to fetch vm statistics");
    _infos["avl_mem"] = isKnown ? megabytes(memory.free) : "unknown";
    _infos["used_mem"] = isKnown ? megabytes(memory.used) : "unknown";
    _infos["total_mem"] = isKnown ? megabytes(memory.free + memory.used) : "unknown";
    _infos["app_mem"] = megabytes(memory.resident);
}

std::string DeviceInfo::text(std::time_t time) const
{
    Entries infos = _infos;
    infos["time"] = platform::describeTime(time);
    return joinEntries(infos, "=", "\n");
}

void DeviceInfo::getHardwareInfo(const System::Identity& identity)
{
    _infos["device_name"] = identity.deviceName;
    _infos["system_name"] = identity.systemName;
    _infos["system_version"] = identity.systemVersion;
    _infos["model"] = identity.model;
    _infos["localizedModel"] = identity.localizedModel;
    _infos["is_jail_break"] = identity.isModified ? "true" : "false";
}

void DeviceInfo::getDiskInfo(const std::optional<System::Disk>& disk)
{
    _infos["total_size"] = disk ? gigabytes(disk->size) : "unknown";
    _infos["avl_size"] = disk ? gigabytes(disk->free) : "unknown";
}

void DeviceInfo::getscreenInfo(const System::Screen& screen)
{
    // In the order of Orientation. If the device is rotated to the right, the image is rotated to the left.
    constexpr std::array turns{"Portrait", "PortraitUpsideDown", "LandscapeRight", "LandscapeLeft"};
    _infos["ori"] = std::string("UIDeviceOrientation") + turns[int(screen.orientation)];
    _infos["screen_height"] = format("%.0f", screen.height);
    _infos["screen_width"] = format("%.0f", screen.width);
}

void DeviceInfo::getNetworkInfo(const System::Network& network)
{
    using enum System::Network::Route;
    _infos["net_type"] = network.route == none   ? "NotReachable"
                         : network.route == wifi ? "WIFI"
                                                 : generationOf(network.radio);
    if (network.route == cellular && !network.radio.empty()) _infos["net_pto"] = network.radio;
}

void DeviceInfo::getBatteryInfo(const System::Battery& battery)
{
    constexpr std::array states{"Unknown", "Unplugged", "Charging", "Full"};
    _infos["battery_state"] = std::string("UIDeviceBatteryState") + states[int(battery.state)];
    _infos["battery_level"] = format("%f", battery.level);
}

}
