#include "engine/audio/event/EventProject.h"

#include "engine/base/Log.h"
#include "engine/file/Json.h"

#include <algorithm>
#include <filesystem>

namespace ccaudio {
namespace {

using cc::Json;

constexpr std::size_t longestName = 255;   // in bytes; this also limits the nesting depth of groups and categories
constexpr float longestFade = 3600, farthest = 1e9;

bool readName(Json value, std::string& out)
{
    out = value.asText();
    return isName(out);
}

bool readFlag(Json value, bool& out)
{
    out = value.asFlag();
    return value.isFlag();
}

template<class T> bool readNumber(Json value, T& out, T min, T max)
{
    const float number = value.asNumber();
    if (!value.isNumber() || number < min || number > max) return false;
    out = T(number);
    return true;
}

bool readRange(Json value, EventDefinition::Range& out)
{
    return value.elements().size() == 2 && readNumber(value.at(0), out.near, 0.0f, farthest) &&
           readNumber(value.at(1), out.far, 0.0f, farthest) && out.near < out.far;
}

bool readSetting(std::string_view key, Json value, EventDefinition& event)
{
    if (key == "sound") return readName(value, event.sound);
    if (key == "category") return readName(value, event.category) && event.category != "master";
    if (key == "sustain") return readName(value, event.sustain);
    if (key == "loop") return readFlag(value, event.loop);
    if (key == "volume") return readNumber(value, event.volume, 0.0f, 1.0f);
    if (key == "fadeOut") return readNumber(value, event.fadeOut, 0.0f, longestFade);
    if (key == "instances") return readNumber(value, event.instances, 1, maxEventChannels);
    if (key == "range") return readRange(value, event.range.emplace());
    return false;
}

/// Returns the first key that is wrong or missing, or null if there is none.
const char* readEvent(Json settings, EventDefinition& event)
{
    for (Json setting : settings.members())
        if (!readSetting(setting.name(), setting, event)) return setting.name();
    return event.sound.empty() ? "sound" : nullptr;
}

}

bool isName(const std::string& text) { return !text.empty() && text.size() <= longestName; }

std::string normalised(std::string path)
{
    std::ranges::replace(path, '\\', '/');
    return path.starts_with('/') ? path.substr(1) : path;
}

std::optional<EventProject> readEventProject(std::string_view text, const std::string& file)
{
    auto refuse = [&](const std::string& reason) {
        cc::log("%s: %s", file.c_str(), reason.c_str());
        return std::nullopt;
    };
    if (text.empty()) return refuse("the sound project is missing or can't be read");
    const auto document = cc::parseJson(text, file);
    if (!document) return std::nullopt;
    if (!document.isObject()) return refuse("no object");

    const std::filesystem::path path = file;
    EventProject project;
    for (Json settings : document.members()) {
        const std::string name = settings.name();
        EventDefinition event;
        if (!isName(name)) return refuse("the name of an event is empty or too long");
        if (const char* wrong = readEvent(settings, event)) return refuse(name + " has no valid \"" + wrong + '"');
        event.sound = (path.parent_path() / normalised(event.sound)).lexically_normal();
        project[path.stem().string() + '/' + name] = std::move(event);
    }
    return project;
}

}
