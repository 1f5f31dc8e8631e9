#pragma once

#include "app/crash/DeviceInfo.h"
#include "app/crash/MyFileUtils.h"
#include "engine/base/JobQueue.h"
#include "engine/network/HttpTransfer.h"

#include <set>

namespace app {

/// Uploads reports to the crash service, one after the other on a thread of its own. A report is on disk until the
/// service has received it. So if the upload fails, a later launch repeats it.
class MyNetworkUtils {
public:
    /// Is called on the queue's thread after an upload, or at once if the report isn't uploaded in this run.
    using Callback = std::function<void(bool isAccepted, const std::string& configFile, const MyPostEntity& report)>;

    /// If `server` is empty, reports are only saved to disk.
    MyNetworkUtils(
        const platform::System& system, const MyFileUtils& files, const DeviceInfo& deviceInfo, std::string server)
        : _system(system), _files(files), _deviceInfo(deviceInfo), _server(std::move(server))
    {}

    bool isNetworkAvailable() const;

    void post(MyPostEntity report, Callback callback = {});
    /// Ignores an error if the service has received one with the same identity in this run.
    void postScriptError(MyPostEntity report);
    /// `clientVersion` is for reports that don't contain a version.
    void postSavedReports(const std::string& clientVersion);
    cc::JobQueue& getPostQueue() { return _postQueue; }

private:
    static constexpr std::size_t maxWaiting = 256;

    bool countUnsent(const MyPostEntity& report);
    /// Returns whether the service has replied, even if it has refused the report.
    bool upload(
        const MyPostEntity& report, const std::string& configFile, std::stop_token stop, const Callback& callback = {});
    cc::network::HttpTransfer::Reply send(MyPostEntity report, std::stop_token stop) const;

    const platform::System& _system;
    const MyFileUtils& _files;
    const DeviceInfo& _deviceInfo;
    const std::string _server;

    std::mutex _mutex;                           // guards _postedEntities, _unsent and _waitingErrors
    std::set<std::string> _postedEntities;       // identities of the reports that the service has received
    std::set<std::string> _unsent;               // configuration names of the reports that it hasn't received yet
    std::multiset<std::string> _waitingErrors;   // identities of the script errors that are being sent
    cc::JobQueue _postQueue{"PostQueue"};        // the last member, because its thread uses the others
};

}
