#pragma once

#include "app/crash/IOSCrashHandler.h"
#include "app/sharing/Sharing.h"
#include "app/store/CIAPMgr.h"
#include "platform/Phone.h"

#include <memory>

namespace app {

/// Crash reports, the store and sharing.
class Services {
public:
    Services(const Config& config, platform::Platform& platform);
    ~Services();

private:
    platform::RunLoop& _runLoop;
    std::unique_ptr<platform::Phone> _phone;
    IOSCrashHandler _crashes;
    CIAPMgr _purchases;
    Sharing _sharing;
};

/// Registers the script tables of these services, of sound events and of native methods.
void openServices();

}
