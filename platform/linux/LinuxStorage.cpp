#include "platform/linux/LinuxStorage.h"

#include "platform/desktop/Native.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <array>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace platform {

namespace {

/// A folder of the user: where `variable` says, or at its usual place.
fs::path userFolder(const char* variable, const char* usual)
{
    if (const char* folder = std::getenv(variable); folder && fs::path(folder).is_absolute()) return folder;
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / usual;
}

/// Stays relative where the folder that the process works in is gone.
std::string fullPath(const fs::path& folder)
{
    std::error_code error;
    const fs::path full = fs::absolute(folder, error);
    return ((error ? folder : full).lexically_normal() / "").string();
}

std::string makeFolder(const fs::path& folder)
{
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) std::fprintf(stderr, "%s: %s\n", folder.c_str(), error.message().c_str());
    return fullPath(folder);
}

constexpr const char* partPrefix = ".part-";   // of files that are being written

/// Of a client that was killed.
void removeParts(const std::string& folder)
{
    std::error_code ignored;
    for (const fs::path& file : fs::directory_iterator(folder, ignored))
        if (file.filename().native().starts_with(partPrefix)) fs::remove(file, ignored);
}

/// Makes a new file beside another, and puts its path into `name`. Negative when it fails.
int openPart(const fs::path& beside, fs::path& name)
{
    static std::atomic<unsigned> count = 0;
    int file;
    do {   // in a container, a client that was killed may have had the same process number
        name = beside.parent_path() / (partPrefix + std::to_string(getpid()) + "-" + std::to_string(count++));
        file = open(name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    } while (file < 0 && errno == EEXIST);
    return file;
}

bool writeAll(int file, std::span<const std::uint8_t> bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) bytes = bytes.subspan(written);
    }
    return true;
}

/// Nothing, with the reason in errno, where it can't be read to its end.
std::optional<std::string> readAll(const std::string& path)
{
    const std::unique_ptr<FILE, decltype(&fclose)> file(fopen(path.c_str(), "rbe"), fclose);
    if (!file) return std::nullopt;
    std::string text;
    char piece[4096];
    while (const std::size_t size = fread(piece, 1, sizeof piece, file.get())) text.append(piece, size);
    return ferror(file.get()) ? std::nullopt : std::optional(std::move(text));
}

constexpr std::array typeNames{"bool", "int", "float", "double", "string"};   // as they stand in Setting
static_assert(typeNames.size() == std::variant_size_v<Setting>);

template<class Number> std::optional<Setting> parseNumber(std::string_view text)
{
    Number number;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    if (error != std::errc() || end != text.end()) return {};
    return number;
}

std::optional<Setting> parse(std::string_view type, const rapidjson::Value& value)
{
    if (type == "bool" && value.IsBool()) return value.GetBool();
    if (!value.IsString()) return {};
    const std::string_view text(value.GetString(), value.GetStringLength());
    if (type == "int") return parseNumber<int>(text);
    if (type == "float") return parseNumber<float>(text);
    if (type == "double") return parseNumber<double>(text);
    if (type == "string") return std::string(text);
    return {};
}

}

LinuxStorage::LinuxStorage(const Options& options)
{
    std::error_code unknown;
    const fs::path game =
        options.game.empty() ? fs::read_symlink("/proc/self/exe", unknown).parent_path() : fs::path(options.game);
    _bundlePath = fullPath(game);

    const std::string name = fs::path(options.name).filename().string();   // a name must not lead out of the folder
    const fs::path own = name.empty() || name.starts_with('.') ? "game" : name;
    const fs::path data = options.data;
    _documentsPath = makeFolder(data.empty() ? userFolder("XDG_DATA_HOME", ".local/share") / own : data / "documents");
    _cachesPath = makeFolder(data.empty() ? userFolder("XDG_CACHE_HOME", ".cache") / own : data / "caches");
    _settingsFolder = makeFolder(data.empty() ? userFolder("XDG_CONFIG_HOME", ".config") / own : data);
    _settingsPath = _settingsFolder + "settings.json";

    _lock = open(_settingsFolder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    _isTaken = flock(_lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (_isTaken) return;
    for (const std::string& folder : {_documentsPath, _cachesPath, _settingsFolder}) removeParts(folder);
    if (auto settings = read(_settingsPath)) _settings = std::move(*settings);
    else _isUnread = true;
}

LinuxStorage::~LinuxStorage()
{
    _saver = {};   // stops and waits
    flush();
    close(_lock);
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
    std::string text;
    {
        std::lock_guard lock(_mutex);
        if (!std::exchange(_unsaved, false)) return true;
        text = write(_settings);
    }
    std::error_code ignored;   // the folders may have been deleted during the game
    for (const std::string& folder : {_documentsPath, _cachesPath, _settingsFolder})
        fs::create_directories(folder, ignored);
    if (std::exchange(_isUnread, false)) fs::rename(_settingsPath, _settingsPath + ".damaged", ignored);

    const bool written = writeFile(_settingsPath, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
    if (!written && !_failing) std::fprintf(stderr, "%s: %s\n", _settingsPath.c_str(), std::strerror(errno));
    _failing = !written;

    std::lock_guard lock(_mutex);
    _unsaved |= _failing;
    return written;
}

/// {"volume": {"float": 0.5}, ...}: numbers keep their type. What is none of this is left out.
std::optional<LinuxStorage::Settings> LinuxStorage::read(const std::string& path)
{
    const auto text = readAll(path);
    if (!text && errno == ENOENT) return Settings();
    if (!text) {
        std::fprintf(stderr, "%s: %s\n", path.c_str(), std::strerror(errno));
        return std::nullopt;
    }

    // Numbers stay text at first: the library's own reading of a double may be off in the last digit.
    constexpr unsigned flags =
        rapidjson::kParseIterativeFlag | rapidjson::kParseNanAndInfFlag | rapidjson::kParseNumbersAsStringsFlag;
    rapidjson::Document document;
    document.Parse<flags>(text->data(), text->size());
    if (!document.IsObject()) {
        std::fprintf(stderr, "%s: damaged\n", path.c_str());
        return std::nullopt;
    }
    Settings settings;
    for (const auto& [key, typed] : document.GetObject()) {
        if (!typed.IsObject() || typed.MemberCount() != 1) continue;
        const auto& [type, value] = *typed.MemberBegin();
        if (auto setting = parse(type.GetString(), value))
            settings[{key.GetString(), key.GetStringLength()}] = std::move(*setting);
    }
    return settings;
}

std::string LinuxStorage::write(const Settings& settings)
{
    using Utf8 = rapidjson::UTF8<>;
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer, Utf8, Utf8, rapidjson::CrtAllocator, rapidjson::kWriteNanAndInfFlag>
        writer(text);

    struct {
        decltype(writer)& to;
        void operator()(bool value) { to.Bool(value); }
        void operator()(int value) { to.Int(value); }
        void operator()(double value) { to.Double(value); }
        void operator()(const std::string& value) { to.String(value.data(), value.size()); }
    } writeValue{writer};

    writer.StartObject();
    for (const auto& [key, setting] : settings) {
        writer.Key(key.data(), key.size());
        writer.StartObject();
        writer.Key(typeNames[setting.index()]);
        std::visit(writeValue, setting);
        writer.EndObject();
    }
    writer.EndObject();
    return {text.GetString(), text.GetSize()};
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
            _change.wait_for(lock, stop, std::chrono::seconds(1), [] { return false; });   // more may follow
        }
        if (!stop.stop_requested()) flush();
    }
}

std::unique_ptr<Storage> openStorage(const Options& options)
{
    auto storage = std::make_unique<LinuxStorage>(options);
    if (!storage->isTaken()) return storage;
    std::fprintf(stderr, "The game is already running, with its files in '%s'.\n", storage->documentsPath().c_str());
    return nullptr;
}

bool writeFile(const std::string& path, std::span<const std::uint8_t> bytes, Outlasts end)
{
    std::error_code error;
    const fs::file_type old = fs::status(path, error).type();
    if (old != fs::file_type::regular && old != fs::file_type::not_found) {
        errno = old == fs::file_type::directory ? EISDIR : error ? error.value() : EEXIST;
        return false;
    }
    fs::path part;
    const int file = openPart(path, part);
    if (file < 0) return false;
    const bool written = writeAll(file, bytes) && (end == Outlasts::process || fsync(file) == 0);
    if (close(file) == 0 && written && rename(part.c_str(), path.c_str()) == 0) return true;
    const int reason = errno;
    unlink(part.c_str());
    errno = reason;
    return false;
}

}
