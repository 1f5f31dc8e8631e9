#include "engine/network/AssetsManager.h"

#include "engine/base/JobQueue.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Shared.h"
#include "engine/file/FileUtils.h"
#include "engine/file/UserDefault.h"
#include "engine/network/HttpTransfer.h"
#include "engine/network/Package.h"
#include "platform/Platform.h"

#include <fstream>
#include <optional>

namespace cc::extension {
namespace {

namespace fs = std::filesystem;
using network::HttpTransfer;

/// One for all updaters, so that those of one folder never meet in its temporary files.
class Installer : public JobQueue, public Shared<Installer> {
public:
    Installer() : JobQueue("Installer") {}
};

constexpr const char* archiveName = "update-temp-package.zip";

// Under these keys the settings hold the versions of a package, the game it is for, and whose archive is in a folder.
std::string hashOf(const std::string& text) { return std::to_string(std::hash<std::string>()(text)); }
std::string installedKey(const std::string& packageUrl) { return "current-version-code" + hashOf(packageUrl); }
std::string downloadedKey(const std::string& packageUrl) { return "downloaded-version-code" + hashOf(packageUrl); }
std::string gameKey(const std::string& packageUrl) { return "updated-game" + hashOf(packageUrl); }
std::string ownerKey(const fs::path& folder)
{
    std::error_code ignored;
    return "downloaded-package" + hashOf(fs::canonical(folder, ignored));
}

// The installer keeps its notes by itself: the main thread would wait for the disk, and might write them too late.
platform::Storage& settings() { return platform::Platform::getInstance()->storage(); }

std::optional<std::string> noted(const std::string& key)
{
    const auto value = settings().get(key);
    const auto* text = value ? std::get_if<std::string>(&*value) : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

/// Nothing removes a note. False when the disk doesn't take them.
bool note(std::initializer_list<std::pair<std::string, std::optional<std::string>>> notes)
{
    for (const auto& [key, text] : notes) text ? settings().set(key, *text) : settings().remove(key);
    return settings().flush();
}

/// Another one for each version of the game itself, whose files a player may have replaced.
std::string markOfGame()
{
    const std::string game = platform::Platform::getInstance()->storage().bundlePath();
    std::size_t sum = 0;
    std::error_code none;
    for (fs::recursive_directory_iterator file(game, none), end; file != end; file.increment(none)) {
        if (!file->is_regular_file(none)) continue;
        const auto time = file->last_write_time(none).time_since_epoch().count();
        sum += std::hash<std::string>()(file->path().native().substr(game.size()) + '/' +
                                        std::to_string(file->file_size(none)) + '/' + std::to_string(time));
    }
    return std::to_string(sum);
}

/// Empty for none, also where its folder is gone: only the settings may have come to a new machine. One that is empty is
/// as the game has left it.
std::string installedVersion(const std::string& packageUrl, const fs::path& folder)
{
    std::error_code none;
    return folder.empty() || fs::exists(folder, none) ? noted(installedKey(packageUrl)).value_or("") : "";
}

/// All files of the archive in this folder are in their places. The game may end at any moment, and tell it again.
void noteInstalled(const fs::path& folder)
{
    const std::string package = noted(ownerKey(folder)).value_or("");
    if (const auto version = noted(downloadedKey(package)))
        note({{installedKey(package), version}, {gameKey(package), markOfGame()},
            {downloadedKey(package), std::nullopt}});
    std::error_code ignored;
    fs::remove(folder / archiveName, ignored);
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

/// The part of an update that runs on the installer's thread, with the addresses that held when it began. A step that
/// answers false has said why.
struct AssetsManager::Update {
    void run(std::stop_token stop);
    bool findNewVersion(std::stop_token stop = {});
    bool claimFolder();
    bool download(std::stop_token stop);
    bool install(std::stop_token stop);
    void reportProgress(std::int64_t received, std::int64_t total);
    bool fail(ErrorCode code, const std::string& reason);
    void compareGame();

    JobQueue& installer;
    const RefPtr<AssetsManager> updater;
    const std::string packageUrl, versionFileUrl, folder;
    const unsigned connectionTimeout;

    const std::string archive = folder + archiveName;
    std::string version = {};
    int percent = 0;
    bool isInstalled = false;
    bool isUsable = false;                     // what is installed comes before the game's own files
    ErrorCode error = ErrorCode::UNCOMPRESS;   // if it is not installed
    std::string problem = {};                  // for the log
};

void AssetsManager::Update::run(std::stop_token stop)
{
    if (!findNewVersion(stop) || !claimFolder()) return;
    isInstalled = download(stop) && install(stop);
    std::error_code ignored;
    if (!isInstalled && !stop.stop_requested()) fs::remove(archive, ignored);   // it may be what fills the disk
}

bool AssetsManager::Update::findNewVersion(std::stop_token stop)
{
    HttpTransfer transfer = transferFrom(versionFileUrl, connectionTimeout);
    transfer.timeout = std::chrono::seconds(30);
    transfer.longestBody = 16 << 10;   // the settings keep it
    const auto reply = transfer.perform(stop);
    if (const std::string reason = problemOf(reply); !reason.empty())
        return fail(ErrorCode::NETWORK, "The version file can't be fetched: " + reason);
    version = reply.body.c_str();   // the settings keep no zero bytes
    return version != installedVersion(packageUrl, folder) || fail(ErrorCode::NO_NEW_VERSION, "");
}

/// Packages may share a folder: an archive in it is only for the one that has fetched it.
bool AssetsManager::Update::claimFolder()
{
    if (!folder.starts_with('/'))
        return fail(ErrorCode::CREATE_FILE, "The storage path '" + folder + "' is no full path");
    if (const std::string reason = network::finishUnpacking(noteInstalled); !reason.empty())
        return fail(ErrorCode::UNCOMPRESS, "The update before can't be finished: " + reason);
    note({{installedKey(packageUrl), installedVersion(packageUrl, folder)}});   // lost files stay so in a new folder
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    const bool isOwner = noted(ownerKey(folder)).value_or(packageUrl) == packageUrl;   // older games didn't note it
    const bool isDownloaded = isOwner && noted(downloadedKey(packageUrl)) == version && fs::exists(archive, ignored);
    if (!isDownloaded) {
        settings().remove(downloadedKey(packageUrl));
        fs::remove(archive, ignored);   // it may be another user's
    }
    return note({{ownerKey(folder), packageUrl}}) || fail(ErrorCode::CREATE_FILE, "The settings can't be saved");
}

bool AssetsManager::Update::download(std::stop_token stop)
{
    if (noted(downloadedKey(packageUrl))) return true;   // it is still there, or there would be no such note
    std::ofstream file(archive, std::ios::binary);
    std::string reason;
    if (file) {
        HttpTransfer transfer = transferFrom(packageUrl, connectionTimeout);
        transfer.onBody = [&](std::string_view piece) { return bool(file << piece); };
        transfer.onProgress = std::bind_front(&Update::reportProgress, this);
        reason = problemOf(transfer.perform(stop));
    }
    if (!file.flush()) return fail(ErrorCode::CREATE_FILE, "'" + archive + "' can't be written");
    if (!reason.empty()) return fail(ErrorCode::NETWORK, "The package can't be fetched: " + reason);
    network::sync(folder);   // the note must not outlast what it speaks of
    note({{downloadedKey(packageUrl), version}});
    return true;
}

bool AssetsManager::Update::install(std::stop_token stop)
{
    const std::string reason = network::unpack(archive, folder, stop, noteInstalled);
    return reason.empty() || fail(ErrorCode::UNCOMPRESS, "The package can't be installed: " + reason);
}

void AssetsManager::Update::reportProgress(std::int64_t received, std::int64_t total)
{
    if (total <= 0 || received * 100 / total == percent) return;
    percent = received * 100 / total;
    installer.post([this, percent = percent] {
        if (updater->_delegate) updater->_delegate->onProgress(percent);
    });
}

bool AssetsManager::Update::fail(ErrorCode code, const std::string& reason)
{
    error = code;
    problem = reason;
    return false;
}

/// While no server calls the installed files the latest, a newer game may have come over the one that they are for.
void AssetsManager::Update::compareGame()
{
    isUsable = isInstalled || error == ErrorCode::NO_NEW_VERSION ||
               (!installedVersion(packageUrl, folder).empty() && noted(gameKey(packageUrl)) == markOfGame());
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
    takeOldNotes();
    return installedVersion(_packageUrl, _storagePath);
}

void AssetsManager::deleteVersion()
{
    UserDefault::getInstance()->setStringForKey(installedKey(_packageUrl), "");
    UserDefault::getInstance()->flush();
}

bool AssetsManager::checkUpdate()
{
    if (_versionFileUrl.empty()) return false;
    const auto update = makeUpdate();
    const bool isNew = update->findNewVersion();
    update->compareGame();
    if (update->isUsable) searchFirstIn(update->folder);
    if (!isNew) Scheduler::getInstance()->performFunctionInMainThread([=, this] { report(*update); });
    return isNew;
}

void AssetsManager::update()
{
    if (_isUpdating) return;
    if (_versionFileUrl.empty() || _packageUrl.find(".zip") == _packageUrl.npos)
        return log("An update needs the URLs of a version file and of a .zip package");
    _isUpdating = true;
    const auto update = makeUpdate();
    const auto finish = [=, this] {
        _isUpdating = false;
        if (update->isUsable) searchFirstIn(update->folder);
        report(*update);
    };
    const auto work = [=](std::stop_token stop) {
        update->run(stop);
        update->compareGame();
    };
    update->installer.run(work, finish, Scheduler::getInstance());
}

void AssetsManager::finishInterrupted()
{
    const std::string problem = network::finishUnpacking(noteInstalled);
    if (!problem.empty()) log("An update can't be finished: %s", problem.c_str());
}

/// Out of the file that older games kept.
void AssetsManager::takeOldNotes() const
{
    for (const auto& key : {installedKey(_packageUrl), downloadedKey(_packageUrl)})
        UserDefault::getInstance()->getStringForKey(key);
}

std::shared_ptr<AssetsManager::Update> AssetsManager::makeUpdate()
{
    takeOldNotes();
    return std::make_shared<Update>(
        *Installer::getInstance(), this, _packageUrl, _versionFileUrl, _storagePath, _connectionTimeout);
}

void AssetsManager::report(const Update& update)
{
    if (!update.problem.empty()) log("%s", update.problem.c_str());
    if (!_delegate) return;
    if (update.isInstalled) _delegate->onSuccess();
    else _delegate->onError(update.error);
}

}
