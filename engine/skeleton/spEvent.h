#pragma once

#include <optional>
#include <string>

namespace sp {

/// A type of event, such as a footstep, with its default values.
struct spEventData {
    std::string name;
    int intValue = 0;
    float floatValue = 0;
    std::string stringValue;
};

/// An event in an animation. Its values are the defaults of its type unless the file has others.
struct spEvent {
    const std::string& stringValue() const { return ownString ? *ownString : data->stringValue; }

    const spEventData* data;
    int intValue;
    float floatValue;
    std::optional<std::string> ownString;
};

}
