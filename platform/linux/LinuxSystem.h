#pragma once

#include "platform/System.h"

#include <filesystem>

namespace platform {

/// The screen is the game's window. Alerts are passed on to the application, which shows them.
class LinuxSystem : public System {
public:
    /// `batteries` is the folder in which the kernel lists the batteries.
    explicit LinuxSystem(Platform& platform, std::filesystem::path batteries = "/sys/class/power_supply");

    Identity identity() const override;
    std::optional<Disk> disk() const override;
    Screen screen() const override;
    Network network() const override;
    Battery battery() const override;

    void showAlert(const std::string& title, const std::string& message, const std::string& button) override;
    void keepScreenAwake() override;

private:
    Platform& _platform;
    std::filesystem::path _batteries;
};

}
