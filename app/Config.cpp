#include "app/Config.h"

#include "engine/base/Log.h"
#include "engine/file/Json.h"

#include <algorithm>
#include <filesystem>

namespace app {
namespace {

using cc::Json;

constexpr int largestSide = 16384;

void read(Json value, const char* key, int& out)
{
    const int pixels = value.asInteger();
    if (pixels > 0 && pixels <= largestSide && value.asNumber() == float(pixels)) out = pixels;
    else cc::log("config.json: \"%s\" must be a number of pixels from 1 to %d", key, largestSide);
}

void read(Json value, const char* key, std::string& out)
{
    if (value.isText()) out = value.asText();
    else cc::log("config.json: \"%s\" must be a text", key);
}

void read(Json value, const char* key, std::vector<std::string>& out)
{
    if (!value.isList()) return cc::log("config.json: \"%s\" must be a list of texts", key);
    for (Json element : value.elements()) read(element, key, out.emplace_back());
}

void read(Json value, const char* key, std::optional<std::array<std::uint32_t, 4>>& out)
{
    const std::string digits(value.asText());
    const bool isKey = digits.size() == 32 && digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos;
    if (!isKey) return cc::log("config.json: \"%s\" must have 32 hexadecimal digits", key);
    out.emplace();
    for (int i = 0; i < 4; ++i) (*out)[i] = std::uint32_t(std::stoul(digits.substr(8 * i, 8), nullptr, 16));
}

void checkServer(const char* key, std::string& address)
{
    while (address.ends_with('/')) address.pop_back();   // paths are appended to it
    if (address.empty() || address.starts_with("http://") || address.starts_with("https://")) return;
    cc::log("config.json: \"%s\" must begin with http:// or https://", key);
    address.clear();
}

void readInto(Config& config, const std::filesystem::path& file)
{
    std::error_code problem;                          // `readJson` reports it
    if (!exists(file, problem) && !problem) return;   // the file is optional
    const cc::JsonDocument json = cc::readJson(file);
    if (!json) return;
    if (!json.isObject()) return cc::log("%s must contain an object", file.c_str());

    std::vector<std::string_view> keys;
    auto readKey = [&](const char* key, auto& out) {
        keys.push_back(key);
        if (json.has(key)) read(json.at(key), key, out);
    };
    readKey("width", config.width);
    readKey("height", config.height);
    readKey("name", config.name);
    readKey("id", config.id);
    readKey("orientation", config.orientation);
    readKey("entry", config.entry);
    readKey("key", config.key);
    readKey("sign", config.sign);
    readKey("pictureKey", config.pictureKey);
    readKey("version", config.version);
    readKey("icons", config.icons);
    readKey("chatAppId", config.chatAppId);
    readKey("microblogAppKey", config.microblogAppKey);
    readKey("tesselAppId", config.tesselAppId);
    auto readServer = [&](const char* key, std::string& address) {
        readKey(key, address);
        checkServer(key, address);
    };
    readServer("crashServer", config.crashServer);
    readServer("feedbackServer", config.feedbackServer);
    readServer("microblogServer", config.microblogServer);
    for (const Json member : json.members())
        if (std::ranges::find(keys, member.name()) == keys.end())
            cc::log("config.json: there is no key \"%s\"", member.name());

    if (!config.orientation.empty() && config.orientation != "portrait" && config.orientation != "landscape")
        cc::log("config.json: \"orientation\" must be \"portrait\" or \"landscape\"");
    if (config.key.empty() != config.sign.empty())
        cc::log("config.json: encrypted files need both a \"key\" and a \"sign\"");
}

}

Config readConfig(const std::string& folder)
{
    Config config;
    const std::filesystem::path path = std::filesystem::absolute(folder).lexically_normal();
    readInto(config, path / "config.json");
    if (config.name.empty()) config.name = (path / "").parent_path().filename();
    if (config.id.empty()) config.id = config.name;
    const bool isUpright = config.height > config.width;
    if (config.orientation == (isUpright ? "landscape" : "portrait")) std::swap(config.width, config.height);
    return config;
}

}
