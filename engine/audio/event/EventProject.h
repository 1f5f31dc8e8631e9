// A project file says what a game's sound events are. docs/sound.md describes it.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace ccaudio {

inline constexpr int mostEventChannels = 100;

struct EventDefinition {
    struct Range {
        float near, far;   // it is at its loudest up to the one, and gone at the other
    };

    std::string sound;
    std::string category = "general";
    std::string sustain;   // the parameter that keeps it looping until it is keyed off
    bool loop = false;
    float volume = 1;
    float fadeOut = 0;   // seconds
    int instances = 8;
    std::optional<Range> range;   // none: it sounds the same everywhere
};

using EventProject = std::map<std::string, EventDefinition>;   // by "project/group/event"

/// Whether it can name an event or a category: not empty, and short.
bool isName(const std::string& text);

/// What sound designers write, with backslashes and with a separator in front, as the path that they mean.
std::string normalised(std::string path);

/// All events of the file, or nothing and a line in the log.
std::optional<EventProject> readEventProject(std::string_view text, const std::string& file);

}
