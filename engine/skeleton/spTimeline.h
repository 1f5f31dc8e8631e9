#pragma once

#include "engine/math/Color.h"
#include "engine/skeleton/spEvent.h"

#include <optional>
#include <variant>
#include <vector>

namespace sp {

class spSkeleton;

/// How a value gets from one key to the next.
struct Curve {
    enum Kind { LINEAR, STEPPED, BEZIER };

    float getCurvePercent(float percent) const;   // how much of the way is done when so much of the time has passed

    Kind kind = LINEAR;
    cc::Vec2 control1{}, control2{};   // between (0, 0) and (1, 1)
};

template<class Value> struct Key {
    float time;
    Value value;
    Curve curve{};
};

/// In the order of their times.
template<class Value> using Keys = std::vector<Key<Value>>;

/// A step through an animation.
struct Step {
    float lastTime, time;                            // with lastTime > time, it went around the end of a loop
    float alpha = 1;                                 // how far the skeleton is moved from its pose to the keyed one
    std::vector<const spEvent*>* events = nullptr;   // gets those that are passed
};

// A timeline changes one thing of a skeleton. Before its first key it does nothing; after the last, it holds that.

struct spRotateTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<float> frames;   // added to the setup angle; a bone always turns the short way
    int boneIndex;
};

struct spTranslateTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<cc::Vec2> frames;   // added to the setup place
    int boneIndex;
};

struct spScaleTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<cc::Vec2> frames;   // what they have above 1 is added to the setup scale
    int boneIndex;
};

struct spColorTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<cc::Color4F> frames;
    int slotIndex;
};

struct spAttachmentTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<std::optional<std::string>> frames;   // a key of the skins, or nothing to show
    int slotIndex;
};

struct spEventTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<spEvent> frames;
};

struct spDrawOrderTimeline {
    void apply(spSkeleton& skeleton, const Step& step) const;
    Keys<std::vector<int>> frames;   // the indices of all slots from back to front; none for the setup order
};

using spTimeline = std::variant<spScaleTimeline, spRotateTimeline, spTranslateTimeline, spColorTimeline,
    spAttachmentTimeline, spEventTimeline, spDrawOrderTimeline>;

}
