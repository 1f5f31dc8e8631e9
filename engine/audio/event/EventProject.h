// Reads project files, which define the sound events of a game. docs/sound.md describes their format.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace ccaudio {

inline constexpr int maxEventChannels = 100;

struct EventDefinition {
    struct Range {
        float near, far;   // up to the distance `near`, the sound has its full volume; from `far` on, it is silent
    };

    std::string sound;
    std::string category = "general";
    std::string sustain;   // if set, the sound loops until `SoundEvent::keyOff` is called with this name
    bool loop = false;
    float volume = 1;
    float fadeOut = 0;            // seconds
    int instances = 8;            // the largest number of instances at the same time
    std::optional<Range> range;   // without it, the position makes no difference
};

using EventProject = std::map<std::string, EventDefinition>;   // the keys are paths: "project/group/event"

/// Whether the text can be the name of an event or a category: it must not be empty, nor longer than 255 bytes.
bool isName(const std::string& text);

/// Turns a path with backslashes, or with a separator in front, into a relative path with slashes.
std::string normalised(std::string path);

/// Returns all events of the file. If there is a mistake in it, this logs the reason and returns nothing.
std::optional<EventProject> readEventProject(std::string_view text, const std::string& file);

}
