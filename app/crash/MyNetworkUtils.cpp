#include "app/crash/MyNetworkUtils.h"

#include "engine/base/Log.h"
#include "engine/network/HttpTransfer.h"

namespace app {

bool MyNetworkUtils::isNetworkAvailable() const
{
    return _system.network().route != platform::System::Network::Route::none;
}

void MyNetworkUtils::post(MyPostEntity report)
{
    const std::string configFile = _files.configNameOf(report);
    _files.entityToFile(report, configFile);
    if (_server.empty() || _postQueue.size() >= mostWaiting) return;   // a later launch sends it
    _postQueue.run([this, report = std::move(report), configFile](auto stop) { upload(report, configFile, stop); });
}

void MyNetworkUtils::postScriptError(MyPostEntity report)
{
    if (isPosted(report.identity())) return;
    if (!_deviceInfo) _deviceInfo.emplace(_system);
    report.params["error_type"] = "SCRIPT_ERROR";
    report.setFile(report.fileStem() + ".di", _deviceInfo->text(std::time(nullptr)));
    post(std::move(report));
}

void MyNetworkUtils::postSavedReports(const std::string& clientVersion)
{
    if (_server.empty() || !isNetworkAvailable()) return;
    _postQueue.run([this, clientVersion, names = _files.getCrashPostConfigs()](std::stop_token stop) {
        for (auto& name : names) {
            if (stop.stop_requested()) return;
            auto report = _files.getEntity(name);
            if (!report || !report->params.contains("identify")) continue;   // a file of the game's own
            report->params.try_emplace("client_v", clientVersion);
            upload(*report, name, stop);
        }
    });
}

void MyNetworkUtils::upload(const MyPostEntity& report, const std::string& configFile, std::stop_token stop)
{
    if (!send(report, stop)) {
        // The success of an earlier report of this identity may have taken the files away.
        if (!_files.isFileExistAtDoc(configFile)) _files.entityToFile(report, configFile);
        return;
    }
    const auto remove = [&](const std::string& name) {
        if (_files.deleteFileAtDoc(name)) cc::log("delete file %s", name.c_str());
    };
    for (auto& [name, file] : report.files) remove(name);
    remove(configFile);
    std::lock_guard lock(_mutex);
    _postedEntities.insert(report.identity());
}

bool MyNetworkUtils::send(MyPostEntity report, std::stop_token stop) const
{
    if (!report.userDesc.empty()) report.params["userdesc"] = joinEntries(report.userDesc, " : ", "\n");
    if (!report.basicInfo.empty()) report.params["basicinfo"] = joinEntries(report.basicInfo, ":", ",");

    const cc::network::HttpTransfer transfer{.method = "POST",
        .url = _server + "/upload",
        .headers = {std::string("Content-Type: multipart/form-data; boundary=") + MyPostEntity::boundary},
        .body = report.multipartBody(),
        .timeout = std::chrono::seconds(10)};
    const auto reply = transfer.perform(stop);
    if (reply.succeeded()) cc::log("statusCode %ld", reply.status);
    else cc::log("error %s", reply.error.c_str());
    return reply.succeeded() && reply.status == 200;
}

bool MyNetworkUtils::isPosted(const std::string& identity)
{
    std::lock_guard lock(_mutex);
    return _postedEntities.contains(identity);
}

}
