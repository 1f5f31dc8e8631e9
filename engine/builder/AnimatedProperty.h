#pragma once

#include "engine/builder/CCBSequence.h"

namespace cc {
class ActionInterval;
class Node;
}

namespace ccb {

/// One property of one node, as a timeline changes it. It knows which properties there are and what their values mean.
/// For others it logs a line and does nothing.
class AnimatedProperty {
public:
    /// The base value of a position or a scale tells what the keyframes are relative to.
    AnimatedProperty(cc::Node& node, const std::string& name, const cc::Value& baseValue, const cc::Size& container);

    /// Gives the node the value of the keyframe: at once, or evenly within some seconds.
    void goTo(const CCBKeyframe& keyframe, float seconds) const;
    /// What leads from the first keyframe through all others, after a delay. Null where there is nothing to do.
    cc::ActionInterval* actionThrough(const std::vector<CCBKeyframe>& keyframes, float delay) const;

private:
    cc::ActionInterval* stepTo(const CCBKeyframe& keyframe, float seconds) const;

    cc::Node& _node;
    const std::string& _name;
    int _relativeTo;   // a PositionType or a ScaleType
    cc::Size _container;
};

/// One of a list, or a null value where there is no such.
const cc::Value& elementOf(const cc::Value& list, std::size_t index);

}
