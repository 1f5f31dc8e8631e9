#include "app/Services.h"

#include "app/Alerts.h"
#include "app/NativeBridge.h"
#include "app/SoundModule.h"
#include "app/crash/IOSCrashHandler.h"
#include "app/crash/WreckWatchModule.h"
#include "app/sharing/Sharing.h"
#include "app/store/CIAPMgr.h"
#include "app/store/ZuvIzuzoModule.h"
#include "platform/Phone.h"

namespace app {
namespace {

/// Created at the first launch, and then always the same.
std::string deviceIdentifier(const MyFileUtils& documents)
{
    const std::string name = "device-id";
    if (auto kept = documents.readFileAtDoc(name); kept && !kept->empty()) return *kept;
    const std::string made = platform::makeUUID();
    documents.saveFileAtDoc(made, name);
    return made;
}

void start(IOSCrashHandler& crashes)
{
    crashes.setParam("project", "q27");
    crashes.setParam("uid", deviceIdentifier(crashes.getFileUtils()));
    crashes.setResVersion("app_store");
    crashes.setCrashCallBack(
        [&crashes](MyPostEntity& report) { report.setFile(crashes.getCrashIdentity() + ".stack", "Crash content"); });
    crashes.startCrashHandler();
}

}

struct Services::Members {
    Members(const Config& config, platform::Platform& platform)
        : runLoop(platform.runLoop()),
          phone(platform::Phone::create(platform)),
          crashes(phone->system(), platform.storage().documentsPath(), config.version, config.crashServer),
          purchases(phone->store(), phone->system(), platform.storage()),
          sharing(config, *phone)
    {}

    platform::RunLoop& runLoop;
    std::unique_ptr<platform::Phone> phone;
    IOSCrashHandler crashes;
    CIAPMgr purchases;
    Sharing sharing;
};

Services::Services(const Config& config, platform::Platform& platform)
    : _members(std::make_unique<Members>(config, platform))
{
    start(_members->crashes);
    Sharing::addNativeMethods();
    _members->phone->system().onAlert = [](auto&... texts) { Alerts::getInstance()->show(texts...); };
    _members->runLoop.onOpenURL = [this](const std::string& url) { _members->sharing.handleOpenURL(url); };
}

Services::~Services() { _members->runLoop.onOpenURL = nullptr; }

void openServices()
{
    script::open("_G", nativeBridge, "nativeBridge");
    init_fmod();
    init_wreck_watch();
    init_ZuvIzuzo();
}

}
