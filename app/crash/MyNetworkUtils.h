#pragma once

#include "app/crash/DeviceInfo.h"
#include "app/crash/MyFileUtils.h"
#include "engine/base/JobQueue.h"

#include <set>

namespace app {

/// Uploads reports to the crash service, one at a time and away from the frames. A report is on disk from the moment
/// that it is posted until the service has it, so whatever fails in between, a later launch sends it.
class MyNetworkUtils {
public:
    /// Without a server, reports only stay on disk.
    MyNetworkUtils(const platform::System& system, const MyFileUtils& files, std::string server)
        : _system(system), _files(files), _server(std::move(server))
    {}

    bool isNetworkAvailable() const;

    void post(MyPostEntity report);
    void postScriptError(MyPostEntity report);                 // unless the service got one of its identity in this run
    void postSavedReports(const std::string& clientVersion);   // for those that don't say theirs
    void waitUntilIdle() { _postQueue.waitUntilIdle(); }

private:
    static constexpr std::size_t mostWaiting = 256;

    void upload(const MyPostEntity& report, const std::string& configFile, std::stop_token stop);
    bool send(MyPostEntity report, std::stop_token stop) const;
    bool isPosted(const std::string& identity);

    const platform::System& _system;
    const MyFileUtils& _files;
    const std::string _server;
    std::optional<DeviceInfo> _deviceInfo;   // as it was at the first script error

    std::mutex _mutex;
    std::set<std::string> _postedEntities;   // their identities
    cc::JobQueue _postQueue{"PostQueue"};    // last, since its thread uses the others
};

}
