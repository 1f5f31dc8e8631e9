#include "app/Services.h"

#include "app/Alerts.h"
#include "app/NativeBridge.h"
#include "app/SoundModule.h"
#include "app/crash/WreckWatchModule.h"
#include "app/store/ZuvIzuzoModule.h"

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
    crashes.setParam("project", "q27");   // the code of this project at the crash service, so it must stay
    crashes.setParam("uid", deviceIdentifier(crashes.getFileUtils()));
    crashes.setResVersion("app_store");
    crashes.setCrashCallBack(
        [&crashes](MyPostEntity& report) { report.setFile(crashes.getCrashIdentity() + ".stack", "Crash content"); });
    crashes.startCrashHandler();
}

}

Services::Services(const Config& config, platform::Platform& platform)
    : _runLoop(platform.runLoop()),
      _phone(platform::Phone::create(platform)),
      _crashes(_phone->system(), platform.storage().documentsPath(), config.version, config.crashServer),
      _purchases(_phone->store(), _phone->system(), platform.storage()),
      _sharing(config, *_phone)
{
    start(_crashes);
    Sharing::addNativeMethods();
    _phone->system().onAlert = [](auto&... texts) { Alerts::getInstance()->show(texts...); };
    _runLoop.onOpenURL = [this](const std::string& url) { _sharing.handleOpenURL(url); };
}

Services::~Services() { _runLoop.onOpenURL = nullptr; }

void openServices()
{
    script::open("_G", nativeBridge, "nativeBridge");
    init_fmod();
    init_wreck_watch();
    init_ZuvIzuzo();
}

}
