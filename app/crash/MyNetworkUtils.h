#pragma once

#include "app/crash/DeviceInfo.h"
#include "app/crash/MyFileUtils.h"
#include "engine/base/JobQueue.h"
#include "engine/network/HttpTransfer.h"

#include <set>

namespace app {

/// Uploads reports to the crash service, one at a time and away from the frames. A report is on disk from the moment
/// that it is posted until the service has it, so whatever fails in between, a later launch sends it.
class MyNetworkUtils {
public:
    /// Is called on the queue's thread after an upload, or at once where this run makes none.
    using Callback = std::function<void(bool isAccepted, const std::string& configFile, const MyPostEntity& report)>;

    /// Without a server, reports only stay on disk.
    MyNetworkUtils(
        const platform::System& system, const MyFileUtils& files, const DeviceInfo& deviceInfo, std::string server)
        : _system(system), _files(files), _deviceInfo(deviceInfo), _server(std::move(server))
    {}

    bool isNetworkAvailable() const;

    void post(MyPostEntity report, Callback callback = {});
    void postScriptError(MyPostEntity report);                 // unless the service got one of its identity in this run
    void postSavedReports(const std::string& clientVersion);   // for those that don't say theirs
    cc::JobQueue& getPostQueue() { return _postQueue; }

private:
    static constexpr std::size_t mostWaiting = 256;

    bool countUnsent(const MyPostEntity& report);
    /// Answers whether the service has replied at all.
    bool upload(
        const MyPostEntity& report, const std::string& configFile, std::stop_token stop, const Callback& callback = {});
    cc::network::HttpTransfer::Reply send(MyPostEntity report, std::stop_token stop) const;

    const platform::System& _system;
    const MyFileUtils& _files;
    const DeviceInfo& _deviceInfo;
    const std::string _server;

    std::mutex _mutex;                           // for the next three
    std::set<std::string> _postedEntities;       // their identities
    std::set<std::string> _unsent;               // what their configurations are called
    std::multiset<std::string> _waitingErrors;   // those of the script errors on their way
    cc::JobQueue _postQueue{"PostQueue"};        // last, since its thread uses the others
};

}
