#include "app/crash/MyNetworkUtils.h"

#include "engine/base/Log.h"

namespace app {

bool MyNetworkUtils::isNetworkAvailable() const
{
    return _system.network().route != platform::System::Network::Route::none;
}

void MyNetworkUtils::post(MyPostEntity report, Callback callback)
{
    const std::string configFile = countUnsent(report) ? _files.saveReport(report) : "";
    if (configFile.empty() || _server.empty() || _postQueue.size() >= maxWaiting) {   // a later launch sends it
        if (callback) callback(false, configFile, report);
        return;
    }
    _postQueue.run([this, report = std::move(report), configFile, callback = std::move(callback)](
                       auto stop) { upload(report, configFile, stop, callback); });
}

void MyNetworkUtils::postScriptError(MyPostEntity report)
{
    const std::string identity = report.identity();
    {
        std::lock_guard lock(_mutex);
        constexpr std::size_t maxCopies = 2;   // an error may repeat in every frame
        if (_postedEntities.contains(identity) || _waitingErrors.count(identity) >= maxCopies) return;
        _waitingErrors.insert(identity);
    }
    report.params["error_type"] = "SCRIPT_ERROR";
    report.setFile(report.fileStem() + ".di", _deviceInfo.text(std::time(nullptr)));
    post(std::move(report), [this, identity](auto&&...) {
        std::lock_guard lock(_mutex);
        _waitingErrors.erase(_waitingErrors.find(identity));
        if (_server.empty()) _postedEntities.insert(identity);   // one saved report is enough
    });
}

void MyNetworkUtils::postSavedReports(const std::string& clientVersion)
{
    if (_server.empty() || !isNetworkAvailable()) return;
    _postQueue.run([this, clientVersion, names = _files.getCrashPostConfigs()](std::stop_token stop) {
        for (auto& name : names) {
            auto report = _files.getEntity(name);
            if (!report) continue;
            report->params.try_emplace("client_v", clientVersion);
            // The other reports would also time out, and delay the reports of this run.
            if (!upload(*report, name, stop)) return;
        }
    });
}

/// Returns false if too many reports are waiting. If the text of an error contains a time or a position, each frame
/// creates a new report.
bool MyNetworkUtils::countUnsent(const MyPostEntity& report)
{
    constexpr std::size_t maxUnsent = 300;
    std::lock_guard lock(_mutex);
    if (_unsent.size() == maxUnsent) return _unsent.contains(report.configName());
    if (_unsent.insert(report.configName()).second && _unsent.size() == maxUnsent)
        cc::log("%zu reports are waiting to be sent, so this run saves no more", maxUnsent);
    return true;
}

bool MyNetworkUtils::upload(
    const MyPostEntity& report, const std::string& configFile, std::stop_token stop, const Callback& callback)
{
    const auto reply = send(report, stop);
    const bool isAccepted = reply.succeeded() && reply.status == 200;
    if (callback) callback(isAccepted, configFile, report);
    if (isAccepted) {
        _files.deleteReport(configFile);
        std::lock_guard lock(_mutex);
        _postedEntities.insert(report.identity());
        _unsent.erase(report.configName());
    } else if (!_files.isFileExistAtDoc(configFile)) {
        _files.entityToFile(report, configFile);   // the upload of an earlier copy has deleted the files
    }
    return reply.succeeded();
}

cc::network::HttpTransfer::Reply MyNetworkUtils::send(MyPostEntity report, std::stop_token stop) const
{
    if (!report.userDesc.empty()) report.params["userdesc"] = joinEntries(report.userDesc, " : ", "\n");
    if (!report.basicInfo.empty()) report.params["basicinfo"] = joinEntries(report.basicInfo, ":", ",");

    const cc::network::HttpTransfer transfer{.method = "POST",
        .url = _server + "/upload",
        .headers = {std::string("Content-Type: multipart/form-data; boundary=") + MyPostEntity::boundary},
        .body = report.multipartBody(),
        .timeout = std::chrono::seconds(10)};
    auto reply = transfer.perform(stop);
    if (reply.succeeded()) cc::log("statusCode %ld", reply.status);
    else cc::log("error %s", reply.error.c_str());
    return reply;
}

}
