#pragma once

#include <optional>
#include <string>

namespace sp {

/// A kind of event, such as a footstep, with the values that each has unless it brings its own.
struct spEventData {
    std::string name;
    int intValue = 0;
    float floatValue = 0;
    std::string stringValue;
};

/// A moment of an animation that the game wants to hear of.
struct spEvent {
    const std::string& stringValue() const { return ownString ? *ownString : data->stringValue; }

    const spEventData* data;
    int intValue;
    float floatValue;
    std::optional<std::string> ownString;
};

}
