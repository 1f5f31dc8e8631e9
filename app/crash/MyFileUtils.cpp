#include "app/crash/MyFileUtils.h"

#include "engine/base/Log.h"
#include "engine/file/Json.h"
#include "platform/Platform.h"

#include <rapidjson/writer.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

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

/// The members of an object that are texts.
Entries readEntries(cc::Json object)
{
    Entries entries;
    for (cc::Json value : object.members())
        if (value.isText()) entries[value.name()] = value.asText();
    return entries;
}

/// What a configuration lists is uploaded and deleted, so it must lie in the folder itself.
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
    constexpr std::uintmax_t largest = 16 << 20;
    std::error_code error;
    const std::uintmax_t size = fs::file_size(getDocPath(name), error);
    if (error || size > largest) return std::nullopt;
    std::string data(size, '\0');
    if (!std::ifstream(getDocPath(name), std::ios::binary).read(data.data(), size)) return std::nullopt;
    return data;
}

bool MyFileUtils::saveFileAtDoc(const std::string& data, const std::string& name) const
{
    const bool isSaved =
        platform::writeFile(getDocPath(name), {reinterpret_cast<const std::uint8_t*>(data.data()), data.size()});
    if (!isSaved) cc::log("Failed to write crash report");
    return isSaved;
}

bool MyFileUtils::deleteFileAtDoc(const std::string& name) const
{
    std::error_code error;
    return fs::remove(getDocPath(name), error);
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

std::string MyFileUtils::configNameOf(const MyPostEntity& report) const
{
    const std::string name = report.fileStem() + ".cfg";
    const auto there = readFileAtDoc(name);
    const bool isTheGames = there && !there->starts_with(R"([{"ParamDictionary")");
    return isTheGames ? report.fileStem() + ".report.cfg" : name;
}

bool MyFileUtils::entityToFile(const MyPostEntity& report, const std::string& name) const
{
    for (auto& [fileName, file] : report.files)
        if (!isFileExistAtDoc(fileName)) saveFileAtDoc(file.data, fileName);
    const std::string text = toJSON(report);
    return readFileAtDoc(name) == text || saveFileAtDoc(text, name);   // an error may come again in every frame
}

std::optional<MyPostEntity> MyFileUtils::getEntity(const std::string& name) const
{
    const auto text = readFileAtDoc(name);
    return text ? fromJSON(*text) : std::nullopt;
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

std::optional<MyPostEntity> MyFileUtils::fromJSON(const std::string& text) const
{
    const auto document = cc::parseJson(text, "An error happened while deserializing the JSON data");
    const cc::Json object = document.at(0);
    if (!object.isObject()) return std::nullopt;

    MyPostEntity report;
    for (auto [key, entries] : dictionaries) report.*entries = readEntries(object.at(key));
    for (cc::Json listed : object.list("FileArray")) {
        Entries file = readEntries(listed);
        if (!isPlainName(file["Name"]) || !file.contains("UploadType")) continue;
        if (auto data = readFileAtDoc(file["Name"])) report.setFile(file["Name"], std::move(*data), file["UploadType"]);
    }
    return report;
}

}
