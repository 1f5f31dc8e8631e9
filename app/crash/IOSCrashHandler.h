#pragma once

#include "app/crash/MyNetworkUtils.h"
#include "engine/base/Current.h"
#include "platform/CrashCapture.h"

namespace app {

/// The client of the crash service. It has the data that all reports share, such as the player's name. At each launch,
/// it creates a report if the previous run has crashed.
class IOSCrashHandler : public cc::Current<IOSCrashHandler> {
public:
    IOSCrashHandler(const platform::System& system, std::string docPath, std::string engineVersion, std::string server);

    const MyFileUtils& getFileUtils() const { return _fileUtils; }
    MyNetworkUtils& getNetworkUtils() { return _networkUtils; }
    const MyPostEntity& getDefaultPostEntity() const { return _defaultEntity; }   // the data that all reports share
    void setParam(const std::string& key, std::string value);   // sets a parameter of all later reports
    void setEngineVersion(std::string version);
    void setResVersion(std::string version);

    /// The callback may add to the report of a crash before it is saved.
    void setCrashCallBack(std::function<void(MyPostEntity&)> callback) { _crashCallback = std::move(callback); }
    const std::string& getCrashIdentity() const { return _crashID; }   // the UUID of the previous run's crash

    void startCrashHandler();

    /// A hash that is equal for crashes with the same cause and the same stack.
    static std::string getCrashMD5(const platform::CrashReport& crash);

private:
    void handlePendingCrash(const char* file, bool namesFrames);
    bool saveReportOf(const platform::CrashReport& crash);
    void updateNotes();

    const MyFileUtils _fileUtils;
    const DeviceInfo _deviceInfo;   // as it was at the launch
    MyNetworkUtils _networkUtils;
    platform::CrashCapture _capture;

    MyPostEntity _defaultEntity;
    std::string _engineVersion, _resVersion = "unknown";
    std::function<void(MyPostEntity&)> _crashCallback;
    std::string _crashID = "default";
};

}
