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

#include <algorithm>
#include <fstream>
#include <optional>

namespace cc::extension {
namespace {

namespace fs = std::filesystem;
using network::HttpTransfer;

/// Runs the updates of all updaters one after the other, because two of them may use the same folder for temporary
/// files.
class Installer : public JobQueue, public Shared<Installer> {
public:
    Installer() : JobQueue("Installer") {}
};

constexpr const char* archiveName = "update-temp-package.zip";

// Keys of the settings: the installed and the downloaded version of a package, the version of the game for which it is
// the latest, and the URL of the package whose archive is in a folder.
std::string hashOf(const std::string& text) { return std::to_string(std::hash<std::string>()(text)); }
std::string installedKey(const std::string& packageUrl) { return "current-version-code" + hashOf(packageUrl); }
std::string downloadedKey(const std::string& packageUrl) { return "downloaded-version-code" + hashOf(packageUrl); }
std::string gameKey(const std::string& packageUrl) { return "updated-game" + hashOf(packageUrl); }
std::string ownerKey(const fs::path& folder)
{
    std::error_code ignored;
    return "downloaded-package" + hashOf(fs::canonical(folder, ignored));
}

// The installer's thread writes the settings itself. The main thread would have to wait for the disk, and the game
// might end before it has written them.
platform::Storage& settings() { return platform::Platform::getInstance()->storage(); }

std::optional<std::string> noted(const std::string& key)
{
    const auto value = settings().get(key);
    const auto* text = value ? std::get_if<std::string>(&*value) : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

/// Writes these settings, and removes those without a value. False if they can't be saved.
bool note(std::initializer_list<std::pair<std::string, std::optional<std::string>>> notes)
{
    for (const auto& [key, text] : notes) {
        if (text) settings().set(key, *text);
        else settings().remove(key);
    }
    return settings().flush();
}

/// A hash of the names, sizes and times of the game's own files. It changes when a player installs another version of
/// the game, but not when the game saves files, even if their folders are in the game's folder.
std::string markOfGame()
{
    const std::string game = settings().bundlePath();
    const std::string ofPlayer[] = {settings().settingsPath(), settings().documentsPath(), settings().cachesPath()};
    std::size_t sum = 0;
    std::error_code none;
    for (fs::recursive_directory_iterator file(game, none), end; file != end; file.increment(none)) {
        const auto isHere = [&](const std::string& folder) { return fs::equivalent(folder, file->path(), none); };
        if (file->is_directory(none) && std::ranges::any_of(ofPlayer, isHere)) file.disable_recursion_pending();
        if (!file->is_regular_file(none)) continue;
        const auto time = file->last_write_time(none).time_since_epoch().count();
        sum += std::hash<std::string>()(file->path().native().substr(game.size()) + '/' +
                                        std::to_string(file->file_size(none)) + '/' + std::to_string(time));
    }
    return std::to_string(sum);
}

/// Records that the installed files are the latest for this game, so that it also uses them without a network.
void noteConfirmed(const std::string& packageUrl)
{
    const std::string key = gameKey(packageUrl), game = markOfGame();
    if (noted(key) != game) note({{key, game}});
}

/// The installed version, or an empty text if there is none. There is also none if the folder is missing: the settings
/// may have been copied to a new machine without the files. But an empty folder may have been emptied by the game
/// itself.
std::string installedVersion(const std::string& packageUrl, const fs::path& folder)
{
    std::error_code none;
    return folder.empty() || fs::exists(folder, none) ? noted(installedKey(packageUrl)).value_or("") : "";
}

/// Records that all files of the archive have been moved into the folder. If the game ends before this is done, it is
/// called again at the next start, so a second call must do no harm.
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

/// Returns the reason why the reply doesn't contain the file, or an empty text. With an error status, the body is only
/// an error page.
std::string problemOf(const HttpTransfer::Reply& reply)
{
    if (!reply.succeeded() || reply.status / 100 == 2) return reply.error;
    return "the server replied with the status " + std::to_string(reply.status);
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

/// The part of an update that runs on the installer's thread. It has copies of the updater's URLs and folder, which may
/// change meanwhile. A step that returns false has set `error` and `problem`.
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
    bool isUsable = false;                     // the folder may come first in the search paths
    ErrorCode error = ErrorCode::UNCOMPRESS;   // the reason if `isInstalled` is false
    std::string problem = {};                  // the same reason for the log; may be empty
};

void AssetsManager::Update::run(std::stop_token stop)
{
    if (!findNewVersion(stop) || !claimFolder()) return;
    isInstalled = download(stop) && install(stop);
    std::error_code ignored;
    // After a failure, remove the archive, because it may be damaged or fill the disk. But keep it if only the game has
    // ended, so that the next update doesn't download it again.
    if (!isInstalled && !stop.stop_requested()) fs::remove(archive, ignored);
}

bool AssetsManager::Update::findNewVersion(std::stop_token stop)
{
    HttpTransfer transfer = transferFrom(versionFileUrl, connectionTimeout);
    transfer.timeout = std::chrono::seconds(30);
    transfer.longestBody = 16 << 10;   // because the text is kept in the settings
    const auto reply = transfer.perform(stop);
    if (const std::string reason = problemOf(reply); !reason.empty())
        return fail(ErrorCode::NETWORK, "The version file can't be fetched: " + reason);
    version = reply.body.c_str();   // up to the first zero byte, because the settings can't store any
    return version != installedVersion(packageUrl, folder) || fail(ErrorCode::NO_NEW_VERSION, "");
}

/// Prepares the folder for this package. Several packages may share a folder, so an archive that is already there is
/// used only if it belongs to this package and version.
bool AssetsManager::Update::claimFolder()
{
    if (!folder.starts_with('/'))
        return fail(ErrorCode::CREATE_FILE, "The storage path '" + folder + "' isn't an absolute path");
    if (const std::string reason = network::finishUnpacking(noteInstalled); !reason.empty())
        return fail(ErrorCode::UNCOMPRESS, "An interrupted update can't be completed: " + reason);
    // If the folder is missing, no version is installed. Record this before the folder is created again.
    note({{installedKey(packageUrl), installedVersion(packageUrl, folder)}});
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    const bool isOwner = noted(ownerKey(folder)).value_or(packageUrl) == packageUrl;   // older games didn't record it
    const bool isDownloaded = isOwner && noted(downloadedKey(packageUrl)) == version && fs::exists(archive, ignored);
    if (!isDownloaded) {
        settings().remove(downloadedKey(packageUrl));
        fs::remove(archive, ignored);   // another user's file can be removed here, but not overwritten
    }
    return note({{ownerKey(folder), packageUrl}}) || fail(ErrorCode::CREATE_FILE, "The settings can't be saved");
}

bool AssetsManager::Update::download(std::stop_token stop)
{
    if (noted(downloadedKey(packageUrl))) return true;   // `claimFolder` removes this key unless the archive is there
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
    network::sync(folder);   // a power cut must not leave the key below without the archive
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

/// Decides whether the installed files may replace those of the game. If the server hasn't confirmed that they are the
/// latest, they may be older than the game: players can install a new version of it over the old one.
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
    if (!problem.empty()) log("An interrupted update can't be completed: %s", problem.c_str());
}

/// Moves the versions into the settings from the file in which older games kept them. `UserDefault` does this when a
/// key is read.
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
    if (!update.isInstalled && update.error == ErrorCode::NO_NEW_VERSION)
        Installer::getInstance()->run([package = update.packageUrl](std::stop_token) { noteConfirmed(package); });
    if (!_delegate) return;
    if (update.isInstalled) _delegate->onSuccess();
    else _delegate->onError(update.error);
}

}
