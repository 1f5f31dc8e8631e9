#include "app/Config.h"

#include "engine/base/Log.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>
#include <rapidjson/istreamwrapper.h>

#include <filesystem>
#include <fstream>

namespace app {
namespace {

constexpr int largestSide = 16384;

void read(const rapidjson::Value& value, const char* key, int& out)
{
    if (value.IsInt() && value.GetInt() > 0 && value.GetInt() <= largestSide) out = value.GetInt();
    else cc::log("config.json: \"%s\" is no number of pixels", key);
}

void read(const rapidjson::Value& value, const char* key, std::string& out)
{
    if (value.IsString()) out.assign(value.GetString(), value.GetStringLength());
    else cc::log("config.json: \"%s\" is no text", key);
}

void readInto(Config& config, const std::filesystem::path& file)
{
    std::ifstream stream(file);
    if (!stream) return cc::log("%s: no such file", file.c_str());
    rapidjson::IStreamWrapper json(stream);
    rapidjson::Document document;
    if (document.ParseStream(json).HasParseError())
        return cc::log("%s: %s", file.c_str(), rapidjson::GetParseError_En(document.GetParseError()));
    if (!document.IsObject()) return cc::log("%s: no object", file.c_str());

    auto readKey = [&](const char* key, auto& out) {
        if (auto value = document.FindMember(key); value != document.MemberEnd()) read(value->value, key, out);
    };
    readKey("width", config.width);
    readKey("height", config.height);
    readKey("name", config.name);
    readKey("orientation", config.orientation);
    readKey("entry", config.entry);
    readKey("key", config.key);
    readKey("sign", config.sign);
}

}

Config readConfig(const std::string& folder)
{
    Config config;
    const std::filesystem::path path = std::filesystem::absolute(folder).lexically_normal();
    config.name = (path / "").parent_path().filename();
    readInto(config, path / "config.json");
    const bool isUpright = config.height > config.width;
    if (config.orientation == (isUpright ? "landscape" : "portrait")) std::swap(config.width, config.height);
    return config;
}

}
