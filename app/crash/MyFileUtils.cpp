#include "app/crash/MyFileUtils.h"

#include "engine/base/Log.h"
#include "engine/file/Json.h"
#include "platform/Platform.h"

#include <rapidjson/writer.h>

#include <algorithm>
#include <cstring>
#include <filesystem>

namespace fs = std::filesystem;

namespace app {
namespace {

constexpr std::pair<const char*, Entries MyPostEntity::*> dictionaries[]{{"ParamDictionary", &MyPostEntity::params},
    {"BasicInfoDictionary", &MyPostEntity::basicInfo}, {"UserdescDictionary", &MyPostEntity::userDesc}};

using Writer = rapidjson::Writer<rapidjson::StringBuffer>;

void write(Writer& json, const Entries& entries)
{
    json.StartObject();
    for (auto& [key, value] : entries) {
        json.Key(key.data(), key.size());
        json.String(value.data(), value.size());
    }
    json.EndObject();
}

/// The members of an object whose values are texts.
Entries readEntries(cc::Json object)
{
    Entries entries;
    for (cc::Json value : object.members())
        if (value.isText()) entries[value.name()] = value.asText();
    return entries;
}

/// "a.2.cfg" for the second "a.cfg".
std::string numbered(const std::string& name, int number)
{
    if (number == 1) return name;
    const std::size_t dot = std::min(name.rfind('.'), name.size());
    return name.substr(0, dot) + '.' + std::to_string(number) + name.substr(dot);
}

/// The files that a configuration lists are uploaded and deleted, so their names must not lead to other folders.
bool isPlainName(const std::string& name)
{
    return std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == '/' || c == '"'; });
}

}

bool MyFileUtils::isFileExistAtDoc(const std::string& name) const
{
    std::error_code error;
    return fs::exists(getDocPath(name), error);
}

std::optional<std::string> MyFileUtils::readFileAtDoc(const std::string& name) const
{
    constexpr std::size_t largest = 16 << 20;
    return platform::readFile(getDocPath(name), largest);
}

bool MyFileUtils::saveFileAtDoc(const std::string& data, const std::string& name) const
{
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(data.data()), data.size());
    const bool isSaved = platform::writeFile(getDocPath(name), bytes, platform::Durability::survivesCrash);
    if (!isSaved) cc::log("Failed to write crash report: %s: %s", getDocPath(name).c_str(), std::strerror(errno));
    return isSaved;
}

bool MyFileUtils::deleteFileAtDoc(const std::string& name) const
{
    std::error_code error;
    return fs::remove(getDocPath(name), error);
}

bool MyFileUtils::renameFileAtDoc(const std::string& from, const std::string& to) const
{
    std::error_code error;
    fs::rename(getDocPath(from), getDocPath(to), error);
    return !error;
}

std::vector<std::string> MyFileUtils::getCrashPostConfigs() const
{
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::path& file : fs::directory_iterator(_docPath, error))
        if (file.native().ends_with(".cfg")) names.push_back(file.filename());
    std::ranges::sort(names);
    return names;
}

std::string MyFileUtils::saveReport(MyPostEntity& report) const
{
    std::lock_guard lock(_mutex);
    int number = 1;
    while (!isFree(report, number)) ++number;
    for (auto& [name, file] : std::exchange(report.files, {})) report.files[numbered(name, number)] = std::move(file);
    const std::string configName = numbered(report.configName(), number);
    entityToFile(report, configName);
    return configName;
}

void MyFileUtils::deleteReport(const std::string& configName) const
{
    std::lock_guard lock(_mutex);
    const auto report = getEntity(configName);
    if (!report) return;
    const auto remove = [&](const std::string& name) {
        if (deleteFileAtDoc(name)) cc::log("delete file %s", name.c_str());
    };
    for (auto& [name, file] : report->files) remove(name);
    remove(configName);
}

bool MyFileUtils::entityToFile(const MyPostEntity& report, const std::string& name) const
{
    bool isComplete = true;
    for (auto& [fileName, file] : report.files)
        if (!isFileExistAtDoc(fileName)) {
            isComplete = false;
            // An incomplete report must not replace a complete one.
            if (!saveFileAtDoc(file.data, fileName)) return false;
        }
    const std::string text = toJSON(report);
    // An error may repeat in every frame, so don't write the same configuration again. But after a new file, write it
    // in any case: it must not be older than its files, see getEntity.
    return (isComplete && readFileAtDoc(name) == text) || saveFileAtDoc(text, name);
}

std::optional<MyPostEntity> MyFileUtils::getEntity(const std::string& name) const
{
    const auto text = readFileAtDoc(name);
    auto report = text ? fromJSON(*text) : std::nullopt;
    if (!report || !report->params.contains("identify")) return std::nullopt;   // this is a file of the game
    std::error_code error;
    const auto written = fs::last_write_time(getDocPath(name), error);
    for (auto& [fileName, file] : std::exchange(report->files, {})) {
        if (fs::last_write_time(getDocPath(fileName), error) > written) continue;
        if (auto data = readFileAtDoc(fileName)) report->setFile(fileName, std::move(*data), file.uploadType);
    }
    return report;
}

std::string MyFileUtils::toJSON(const MyPostEntity& report)
{
    rapidjson::StringBuffer text;
    Writer json(text);
    json.StartArray();
    json.StartObject();
    for (auto [key, entries] : dictionaries) {
        if ((report.*entries).empty()) continue;
        json.Key(key);
        write(json, report.*entries);
    }
    if (!report.files.empty()) {
        json.Key("FileArray");
        json.StartArray();
        for (auto& [name, file] : report.files) write(json, {{"Name", name}, {"UploadType", file.uploadType}});
        json.EndArray();
    }
    json.EndObject();
    json.EndArray();
    return {text.GetString(), text.GetSize()};
}

std::optional<MyPostEntity> MyFileUtils::fromJSON(const std::string& text)
{
    const auto document = cc::parseJson(text, "An error happened while deserializing the JSON data");
    const cc::Json object = document.at(0);
    if (!object.isObject()) return std::nullopt;

    MyPostEntity report;
    for (auto [key, entries] : dictionaries) report.*entries = readEntries(object.at(key));
    for (cc::Json listed : object.list("FileArray")) {
        Entries file = readEntries(listed);
        if (isPlainName(file["Name"]) && file.contains("UploadType"))
            report.setFile(file["Name"], {}, file["UploadType"]);
    }
    return report;
}

/// Whether the report's files can have this number. They may replace only an older copy of the same report.
bool MyFileUtils::isFree(const MyPostEntity& report, int number) const
{
    const std::string configName = numbered(report.configName(), number);
    const auto saved = getEntity(configName);
    const bool isSame = saved && saved->isLike(report);
    const auto isTaken = [&](const std::string& name) {
        return isFileExistAtDoc(name) && !(isSame && (name == configName || saved->files.contains(name)));
    };
    return !isTaken(configName) &&
           std::ranges::none_of(report.files, [&](auto& file) { return isTaken(numbered(file.first, number)); });
}

}
