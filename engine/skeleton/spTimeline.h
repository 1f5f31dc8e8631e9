#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vec.h"

#include <optional>
#include <string>
#include <variant>
#include <vector>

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

class spSkeleton;

/// The interpolation from one key to the next.
struct Curve {
    enum Kind { LINEAR, STEPPED, BEZIER };

    /// Maps progress in time to progress of the value.
    float getCurvePercent(float percent) const;

    Kind kind = LINEAR;
    cc::Vec2 control1{}, control2{};   // the end points are (0, 0) and (1, 1)
};

template<class Value> struct Key {
    float time;
    Value value;
    Curve curve{};
};

/// Sorted by time.
template<class Value> using Keys = std::vector<Key<Value>>;

/// The part of an animation that one update plays.
struct Step {
    double lastTime, time;                           // lastTime is greater than time if a loop has started again
    float alpha = 1;                                 // 0 keeps the skeleton's pose, 1 sets that of the keys
    std::vector<const spEvent*>* events = nullptr;   // gets the events of this step; may be null
};

// A timeline animates one property of a skeleton. It does nothing before its first key, and keeps the value of the
// last.

struct spRotateTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<float> frames;   // in degrees, added to the setup angle; always the shorter rotation
    int boneIndex;
};

struct spTranslateTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<cc::Vec2> frames;   // added to the setup position
    int boneIndex;
};

struct spScaleTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<cc::Vec2> frames;   // the setup scale changes by this value minus 1
    int boneIndex;
};

struct spColorTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<cc::Color4F> frames;
    int slotIndex;
};

struct spAttachmentTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<std::optional<std::string>> frames;   // the key of an attachment, or none to hide it
    int slotIndex;
};

struct spEventTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<spEvent> frames;
};

struct spDrawOrderTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<std::vector<int>> frames;   // the indices of all slots from back to front; empty for the setup order
};

using spTimeline = std::variant<spScaleTimeline, spRotateTimeline, spTranslateTimeline, spColorTimeline,
    spAttachmentTimeline, spEventTimeline, spDrawOrderTimeline>;

}
