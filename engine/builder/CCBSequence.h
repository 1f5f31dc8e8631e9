// The timelines of a scene file. CCBAnimationManager plays them.
#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Value.h"
#include "engine/math/Color.h"

namespace ccb {

/// The value of a property at one time, and the easing up to the next keyframe.
struct CCBKeyframe {
    enum class EasingType {
        INSTANT,
        LINEAR,
        CUBIC_IN,
        CUBIC_OUT,
        CUBIC_IN_OUT,
        ELASTIC_IN,
        ELASTIC_OUT,
        ELASTIC_IN_OUT,
        BOUNCE_IN,
        BOUNCE_OUT,
        BOUNCE_IN_OUT,
        BACK_IN,
        BACK_OUT,
        BACK_IN_OUT
    };

    float time = 0;                 // in seconds from the start
    cc::Value value{};              // [x, y] for two numbers, {r, g, b} for a colour
    cc::RefPtr<cc::Ref> object{};   // instead of a value: a sprite frame
    EasingType easingType = EasingType::INSTANT;
    float easingOpt = 0;   // the rate of a cubic easing, the period of an elastic one
};

inline cc::Value toValue(const cc::Color3B& color)
{
    return cc::ValueMap{{"r", color.r}, {"g", color.g}, {"b", color.b}};
}

/// The keyframes of one property of a node, or those of a channel: [name, target] for callbacks, and
/// [file, pitch, pan, gain] for sounds.
struct CCBSequenceProperty : cc::Ref {
    std::vector<CCBKeyframe> keyframes;
};

/// A timeline. CCBAnimationManager stores the keyframes of each node.
struct CCBSequence : cc::Ref {
    static constexpr int none = -1;   // instead of an ID

    float duration = 0;
    std::string name;
    int sequenceId = 0;
    int chainedSequenceId = none;                                    // starts when this one ends
    cc::RefPtr<CCBSequenceProperty> callbackChannel, soundChannel;   // null without keyframes
};

}
