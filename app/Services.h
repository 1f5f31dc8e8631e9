#pragma once

#include <memory>

namespace platform {
class Platform;
}

namespace app {

struct Config;

/// Crash reports, the store and sharing.
class Services {
public:
    Services(const Config& config, platform::Platform& platform);
    ~Services();

private:
    struct Members;
    std::unique_ptr<Members> _members;
};

/// Registers the script tables of these services, of sound events and of native methods.
void openServices();

}
