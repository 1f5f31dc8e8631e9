#include "engine/network/AssetsManager.h"

#include "engine/base/JobQueue.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Shared.h"
#include "engine/file/FileUtils.h"
#include "engine/file/UserDefault.h"
#include "engine/network/HttpTransfer.h"
#include "engine/network/Package.h"

#include <fstream>

namespace cc::extension {
namespace {

namespace fs = std::filesystem;
using network::HttpTransfer;

/// One for all updaters, so that those of one folder never meet in its temporary files.
class Installer : public JobQueue, public Shared<Installer> {
public:
    Installer() : JobQueue("Installer") {}
};

// Under these keys the settings hold the versions of a package.
std::string hashOf(const std::string& url) { return std::to_string(std::hash<std::string>()(url)); }
std::string installedKey(const std::string& packageUrl) { return "current-version-code" + hashOf(packageUrl); }
std::string downloadedKey(const std::string& packageUrl) { return "downloaded-version-code" + hashOf(packageUrl); }

void record(const std::string& key, const std::string& version)
{
    UserDefault::getInstance()->setStringForKey(key, version);
    UserDefault::getInstance()->flush();
}

HttpTransfer transferFrom(const std::string& url, unsigned connectionTimeout)
{
    using std::chrono::seconds;
    return {.url = url, .connectTimeout = seconds(connectionTimeout), .stallTimeout = seconds(5)};
}

/// Empty when the reply holds the file that was asked for, and no page that regrets.
std::string problemOf(const HttpTransfer::Reply& reply)
{
    if (!reply.succeeded() || reply.status / 100 == 2) return reply.error;
    return "the server answers with the status " + std::to_string(reply.status);
}

void searchFirstIn(const std::string& folder)
{
    if (folder.empty()) return;
    auto paths = FileUtils::getInstance()->getSearchPaths();
    std::erase(paths, folder);
    paths.insert(paths.begin(), folder);
    FileUtils::getInstance()->setSearchPaths(paths);
}

struct Callbacks : AssetsManagerDelegateProtocol {
    void onError(AssetsManager::ErrorCode code) override
    {
        if (error) error(int(code));
    }
    void onProgress(int percent) override
    {
        if (progress) progress(percent);
    }
    void onSuccess() override
    {
        if (success) success();
    }

    std::function<void(int)> error, progress;
    std::function<void()> success;
};

}

/// The part of an update that runs on the installer's thread, with the settings that held when it began.
struct AssetsManager::Update {
    fs::path archive() const { return folder + "update-temp-package.zip"; }
    void run(bool isDownloaded, std::stop_token stop);
    void download(std::stop_token stop);
    void reportProgress(std::int64_t received, std::int64_t total);

    JobQueue& installer;
    RefPtr<AssetsManager> updater;
    std::string packageUrl, version, folder;
    unsigned connectionTimeout;

    int percent = 0;
    std::string problem = {};   // empty while all goes well
    ErrorCode error = {};
};

void AssetsManager::Update::run(bool isDownloaded, std::stop_token stop)
{
    std::error_code ignored;
    if (!folder.starts_with('/')) {
        problem = "the storage path '" + folder + "' is no full path";
        error = ErrorCode::CREATE_FILE;
        return;
    }
    if (!isDownloaded || !fs::exists(archive(), ignored)) download(stop);
    if (problem.empty()) {
        installer.post([this] { record(downloadedKey(packageUrl), version); });   // the game may end while it unpacks
        problem = network::unpack(archive(), folder, stop);
        error = ErrorCode::UNCOMPRESS;
        if (stop.stop_requested()) return;
    }
    fs::remove(archive(), ignored);
}

void AssetsManager::Update::download(std::stop_token stop)
{
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    std::ofstream file(archive(), std::ios::binary);
    if (file) {
        HttpTransfer transfer = transferFrom(packageUrl, connectionTimeout);
        transfer.onBody = [&](std::string_view piece) { return bool(file << piece); };
        transfer.onProgress = std::bind_front(&Update::reportProgress, this);
        problem = problemOf(transfer.perform(stop));
        error = ErrorCode::NETWORK;
    }
    if (!file.flush()) {
        problem = "'" + archive().string() + "' can't be written";
        error = ErrorCode::CREATE_FILE;
    }
}

void AssetsManager::Update::reportProgress(std::int64_t received, std::int64_t total)
{
    if (total <= 0 || received * 100 / total == percent) return;
    percent = received * 100 / total;
    installer.post([this, percent = percent] {
        if (updater->_delegate) updater->_delegate->onProgress(percent);
    });
}

AssetsManager::AssetsManager(
    const std::string& packageUrl, const std::string& versionFileUrl, const std::string& storagePath)
    : _packageUrl(packageUrl), _versionFileUrl(versionFileUrl)
{
    setStoragePath(storagePath);
}

AssetsManager::~AssetsManager() = default;

AssetsManager* AssetsManager::create(const std::string& packageUrl, const std::string& versionFileUrl,
    const std::string& storagePath, std::function<void(int)> onError, std::function<void(int)> onProgress,
    std::function<void()> onSuccess)
{
    auto callbacks = std::make_unique<Callbacks>();
    callbacks->error = std::move(onError);
    callbacks->progress = std::move(onProgress);
    callbacks->success = std::move(onSuccess);
    auto* updater = autoreleased<AssetsManager>(packageUrl, versionFileUrl, storagePath);
    updater->_delegate = callbacks.get();
    updater->_ownDelegate = std::move(callbacks);
    return updater;
}

void AssetsManager::setStoragePath(const std::string& path) { _storagePath = fs::path(path) / ""; }

std::string AssetsManager::getVersion() const
{
    return UserDefault::getInstance()->getStringForKey(installedKey(_packageUrl));
}

void AssetsManager::deleteVersion() { record(installedKey(_packageUrl), ""); }

bool AssetsManager::checkUpdate()
{
    if (_versionFileUrl.empty()) return false;
    const auto reply = transferFrom(_versionFileUrl, _connectionTimeout).perform();
    if (const std::string problem = problemOf(reply); !problem.empty()) {
        log("The version file can't be fetched: %s", problem.c_str());
        reportLater(ErrorCode::NETWORK);
        return false;
    }
    _serverVersion = reply.body.c_str();   // the settings keep no zero bytes
    if (_serverVersion != getVersion()) return true;
    reportLater(ErrorCode::NO_NEW_VERSION);
    searchFirstIn(_storagePath);
    return false;
}

void AssetsManager::update()
{
    if (_isUpdating) return;
    if (_versionFileUrl.empty() || _packageUrl.find(".zip") == _packageUrl.npos)
        return log("An update needs the URLs of a version file and of a .zip package");
    if (!checkUpdate()) return;
    _isUpdating = true;
    auto& installer = *Installer::getInstance();
    const auto update =
        std::make_shared<Update>(installer, this, _packageUrl, _serverVersion, _storagePath, _connectionTimeout);
    const std::string downloaded = UserDefault::getInstance()->getStringForKey(downloadedKey(_packageUrl));
    const bool isDownloaded = !downloaded.empty() && downloaded == _serverVersion;
    if (!isDownloaded) record(downloadedKey(_packageUrl), "");   // its file is about to be written over
    installer.run([=](std::stop_token stop) { update->run(isDownloaded, stop); }, [=, this] { finish(*update); },
        Scheduler::getInstance());
}

void AssetsManager::finish(const Update& update)
{
    _isUpdating = false;
    record(downloadedKey(update.packageUrl), "");   // also after a failure, or a damaged archive is tried for ever
    if (!update.problem.empty()) {
        log("The package can't be installed: %s", update.problem.c_str());
        if (_delegate) _delegate->onError(update.error);
        return;
    }
    record(installedKey(update.packageUrl), update.version);
    searchFirstIn(update.folder);
    if (_delegate) _delegate->onSuccess();
}

void AssetsManager::reportLater(ErrorCode error)
{
    Scheduler::getInstance()->performFunctionInMainThread([self = RefPtr(this), error] {
        if (self->_delegate) self->_delegate->onError(error);
    });
}

}
