#include "platform/linux/LinuxStorage.h"

#include "platform/desktop/DesktopRunLoop.h"
#include "platform/desktop/Native.h"
#include "platform/linux/Files.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <utility>

namespace fs = std::filesystem;

namespace platform {

namespace {

const fs::path& makeFolder(const fs::path& folder)
{
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) std::fprintf(stderr, "%s: %s\n", folder.c_str(), error.message().c_str());
    return folder;
}

/// Returns nothing if the file exists but can't be read.
std::optional<Settings> readSettings(const std::string& path)
{
    const auto text = readFile(path);
    if (!text && errno == ENOENT) return Settings();
    auto settings = text ? parseSettings(*text) : std::nullopt;
    if (!settings) std::fprintf(stderr, "%s: %s\n", path.c_str(), text ? "damaged" : std::strerror(errno));
    return settings;
}

/// Renames a damaged file. The names of earlier ones aren't used again.
void putAside(const std::string& path)
{
    std::error_code error;
    std::string aside = path + ".damaged";
    for (int number = 2; fs::exists(fs::symlink_status(aside, error)); ++number)
        aside = path + ".damaged." + std::to_string(number);
    fs::rename(path, aside, error);
}

}

LinuxStorage::LinuxStorage(const Options& options) : _folders(options), _instance(makeFolder(_folders.settings))
{
    for (const fs::path& folder : {_folders.documents, _folders.caches}) makeFolder(folder);
    if (isTaken()) return;

    removeParts(_folders.settings, Folders::one);   // not its subfolders, which may belong to other programs
    for (const fs::path& folder : {_folders.documents, _folders.caches}) removeParts(folder, Folders::withAllBelow);
    if (auto settings = readSettings(_settingsPath)) _settings = std::move(*settings);
    else _isUnread = true;
}

LinuxStorage::~LinuxStorage()
{
    _saver = {};   // stops the thread and waits for its end
    flush();
}

std::optional<Setting> LinuxStorage::get(const std::string& key) const
{
    std::lock_guard lock(_mutex);
    const auto found = _settings.find(key);
    return found == _settings.end() ? std::nullopt : std::optional(found->second);
}

void LinuxStorage::set(const std::string& key, Setting value)
{
    std::lock_guard lock(_mutex);
    const auto [entry, isNew] = _settings.try_emplace(key);
    if (!isNew && entry->second == value) return;
    entry->second = std::move(value);
    changed();
}

void LinuxStorage::remove(const std::string& key)
{
    std::lock_guard lock(_mutex);
    if (_settings.erase(key)) changed();
}

bool LinuxStorage::flush()
{
    std::lock_guard writing(_writing);
    Settings settings;
    {
        std::lock_guard lock(_mutex);   // only for the copy, because the main thread may be waiting
        if (!_unsaved) return true;
        _unsaved = false;
        settings = _settings;
    }
    const std::string text = toText(settings);
    std::error_code ignored;   // the folders may have been deleted during the game
    for (const fs::path& folder : {_folders.documents, _folders.caches, _folders.settings})
        fs::create_directories(folder, ignored);
    if (_isUnread) putAside(_settingsPath);
    _isUnread = false;

    const bool written = writeFile(_settingsPath, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
    if (!written && !_failing) std::fprintf(stderr, "%s: %s\n", _settingsPath.c_str(), std::strerror(errno));
    _failing = !written;

    std::lock_guard lock(_mutex);
    _unsaved |= _failing;
    return written;
}

void LinuxStorage::changed()
{
    _unsaved = true;
    if (!_saver.joinable()) _saver = std::jthread([this](std::stop_token stop) { saveChanges(stop); });
    _change.notify_one();
}

void LinuxStorage::saveChanges(std::stop_token stop)
{
    while (!stop.stop_requested()) {
        {
            std::unique_lock lock(_mutex);
            _change.wait(lock, stop, [this] { return _unsaved; });
            _change.wait_for(lock, stop, std::chrono::seconds(1), [] { return false; });   // collects further changes
        }
        if (!stop.stop_requested()) flush();
    }
}

std::unique_ptr<Storage> openStorage(const Options& options, DesktopRunLoop& runLoop)
{
    auto storage = std::make_unique<LinuxStorage>(options);
    if (storage->isTaken()) {
        std::fprintf(
            stderr, "The game is already running, with its files in '%s'.\n", storage->documentsPath().c_str());
        return nullptr;
    }
    runLoop.atEveryRefresh([&runLoop, &instance = storage->instance()] {
        while (const auto link = instance.nextLink()) runLoop.beCalled(*link);
    });
    return storage;
}

bool callRunningClient(const Options& options, const std::string& link)
{
    return SingleInstance::sendLink(GameFolders(options).settings, link);
}

}
