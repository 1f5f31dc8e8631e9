#pragma once

#include "platform/Platform.h"

#include <cstdint>
#include <ctime>
#include <optional>
#include <string>

namespace platform {

/// Sizes in bytes, or 0 if they are unknown.
struct Memory {
    std::uint64_t free = 0, used = 0;   // of the machine
    std::uint64_t resident = 0;         // of this process

    static Memory now();   // may be called by a signal handler
};

/// Information about the device, and access to its alerts and its screen.
class System {
public:
    struct Identity {
        std::string deviceName, systemName, systemVersion, model, localizedModel;
        std::string machine;   // the kind of hardware
        bool isModified = false;
    };
    struct Disk {
        std::uint64_t size, free;   // in bytes
    };
    struct Screen {
        float width, height;   // in points
        float scale;           // pixels per point
        Orientation orientation;
    };
    struct Network {
        enum class Route { none, wifi, cellular } route = Route::none;
        std::string radio{};   // the technology of the cellular network, if it is known
    };
    struct Battery {
        enum class State { unknown, unplugged, charging, full } state = State::unknown;
        float level = -1;   // from 0 to 1, if it is known
    };

    virtual ~System() = default;

    virtual Identity identity() const = 0;
    virtual std::optional<Disk> disk() const = 0;   // the disk with the game's documents
    virtual Screen screen() const = 0;
    virtual Network network() const = 0;
    virtual Battery battery() const = 0;

    using Alert = void(const std::string& title, const std::string& message, const std::string& button);
    virtual Alert showAlert = 0;
    std::function<Alert> onAlert;   // is called by showAlert if the system itself can't show the alert
    virtual void keepScreenAwake() = 0;
};

/// Returns a random UUID, which has 36 characters, with the letters in upper case.
std::string makeUUID();

/// Formats a time in UTC, such as "2015-03-01 17:30:00 +0000".
std::string describeTime(std::time_t time);

}
