#pragma once

#include <memory>

namespace platform {
class Platform;
}

namespace app {

struct Config;

/// Crash reports, the store and sharing: starts them, and registers what scripts see of them.
class Services {
public:
    Services(const Config& config, platform::Platform& platform);
    ~Services();

private:
    struct Members;
    std::unique_ptr<Members> _members;
};

}
