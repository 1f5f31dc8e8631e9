#pragma once

#include "app/crash/MyPostEntity.h"
#include "platform/System.h"

namespace app {

/// Information about the device for a report, with the keys that the crash service uses.
class DeviceInfo {
public:
    explicit DeviceInfo(const platform::System& system);   // the current values
    explicit DeviceInfo(Entries gathered) : _infos(std::move(gathered)) {}

    const Entries& getDeviceInfos() const { return _infos; }
    void setMemoryInfo(const platform::Memory& memory);
    std::string text(std::time_t time) const;   // a line for each entry, and one for the time

private:
    void getHardwareInfo(const platform::System::Identity& identity);
    void getDiskInfo(const std::optional<platform::System::Disk>& disk);
    void getscreenInfo(const platform::System::Screen& screen);
    void getNetworkInfo(const platform::System::Network& network);
    void getBatteryInfo(const platform::System::Battery& battery);

    Entries _infos;
};

}
