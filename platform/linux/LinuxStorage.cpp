#include "platform/linux/LinuxStorage.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <array>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include <fcntl.h>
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

std::string makeFolder(const fs::path& folder)
{
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) std::fprintf(stderr, "%s: %s\n", folder.c_str(), error.message().c_str());
    return (fs::absolute(folder).lexically_normal() / "").string();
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
    _bundlePath = (fs::absolute(game).lexically_normal() / "").string();

    const std::string name = fs::path(options.name).filename().string();   // a name must not lead out of the folder
    const fs::path own = name.empty() || name.starts_with('.') ? "game" : name;
    const fs::path data = options.data;
    _documentsPath = makeFolder(data.empty() ? userFolder("XDG_DATA_HOME", ".local/share") / own : data / "documents");
    _cachesPath = makeFolder(data.empty() ? userFolder("XDG_CACHE_HOME", ".cache") / own : data / "caches");
    _settingsPath = makeFolder(data.empty() ? userFolder("XDG_CONFIG_HOME", ".config") / own : data) + "settings.json";
    _settings = read(_settingsPath);
}

LinuxStorage::~LinuxStorage()
{
    _saver = {};   // stops and waits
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
    std::string text;
    {
        std::lock_guard lock(_mutex);
        if (!std::exchange(_unsaved, false)) return true;
        text = write(_settings);
    }
    const bool written = writeFile(_settingsPath, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
    if (!written && !_failing) std::fprintf(stderr, "%s: cannot be written\n", _settingsPath.c_str());
    _failing = !written;

    std::lock_guard lock(_mutex);
    _unsaved |= _failing;
    return written;
}

/// {"volume": {"float": 0.5}, ...}: numbers keep their type. What is none of this is left out.
LinuxStorage::Settings LinuxStorage::read(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file || fs::is_directory(path)) return {};
    const std::string text(std::istreambuf_iterator<char>(file), {});

    // Numbers stay text at first: the library's own reading of a double may be off in the last digit.
    constexpr unsigned flags =
        rapidjson::kParseIterativeFlag | rapidjson::kParseNanAndInfFlag | rapidjson::kParseNumbersAsStringsFlag;
    rapidjson::Document document;
    document.Parse<flags>(text.data(), text.size());
    if (!document.IsObject()) {
        std::fprintf(stderr, "%s: damaged\n", path.c_str());
        return {};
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

bool writeFile(const std::string& path, std::span<const std::uint8_t> bytes, Outlasts end)
{
    std::error_code error;
    const fs::file_type old = fs::status(path, error).type();
    if (old != fs::file_type::regular && old != fs::file_type::not_found) return false;

    static std::atomic<unsigned> count = 0;
    const std::string part = ".part-" + std::to_string(getpid()) + "-" + std::to_string(count++);
    const fs::path beside = fs::path(path).replace_filename(part);
    const int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0) return false;
    const bool written = writeAll(file, bytes) && (end == Outlasts::process || fsync(file) == 0);
    if (close(file) == 0 && written && rename(beside.c_str(), path.c_str()) == 0) return true;
    unlink(beside.c_str());
    return false;
}

}
