#pragma once

#include "engine/builder/CCBSequence.h"
#include "engine/math/Geometry.h"

namespace cc {
class ActionInterval;
class Node;
}

namespace ccb {

/// A property of a node that a timeline animates. The table in AnimatedProperty.cpp lists the supported properties. For
/// any other, the functions log an error and do nothing.
class AnimatedProperty {
public:
    /// The base value of a position or a scale also contains the unit of its keyframes, such as percent of the
    /// container.
    AnimatedProperty(cc::Node& node, const std::string& name, const cc::Value& baseValue, const cc::Size& container);

    /// Sets the property to the value of the keyframe: immediately, or evenly within `seconds` if that is above 0.
    void goTo(const CCBKeyframe& keyframe, float seconds) const;
    /// Creates an action that animates the property from the first keyframe to the last, after a delay. Null if there
    /// are fewer than two keyframes.
    cc::ActionInterval* actionThrough(const std::vector<CCBKeyframe>& keyframes, float delay) const;

private:
    cc::ActionInterval* stepTo(const CCBKeyframe& keyframe, float seconds) const;

    cc::Node& _node;
    const std::string& _name;
    int _relativeTo;   // a PositionType or a ScaleType
    cc::Size _container;
};

/// The element at this index of a list, or a null value if there is none.
const cc::Value& elementOf(const cc::Value& list, std::size_t index);

}
