// How an armature moves, as its file says. Time counts in frames of 1/60 second.
#pragma once

#include "engine/action/tweenfunc.h"
#include "engine/armature/data/ArmatureData.h"

namespace ccs {

using cc::tweenfunc::TweenType;

/// The easing of a keyframe after which the bone stays as it is until the next one.
inline constexpr TweenType NO_TWEEN = TweenType(10000);

/// A number of frames, without its fraction and small enough for sums and differences: three days at most.
int wholeFrames(float frames);

/// A keyframe of one bone.
class FrameData : public BaseData {
public:
    void copy(const BaseData* other) override;   // all but its place in time and its four names

    int frameIndex = 0;
    int duration = 1;                                // only older files have it, instead of the index
    TweenType tweenEasing = cc::tweenfunc::LINEAR;   // of the way to the next keyframe
    std::vector<float> easingParams;                 // of a custom easing
    bool isTween = true;                             // false: the bone jumps here and waits for the next keyframe
    int displayIndex = 0;                            // below 0: nothing is shown
    cc::BlendFunc blendFunc = cc::BlendFunc::ALPHA_NON_PREMULTIPLIED;
    std::string eventName;
    std::string movementName;                 // for the armature that the bone shows
    std::string soundName, soundEffectName;   // only kept
};

/// A track: the keyframes of one bone in one movement.
class MovementBoneData : public cc::Ref {
public:
    void addFrameData(FrameData* frameData) { frameList.pushBack(frameData); }
    FrameData* getFrameData(int index) const { return elementAt(frameList, index); }

    std::string name;   // of the bone
    float delay = 0;    // the part of a loop by which it lags behind
    float scale = 1;    // of the time that it takes
    int duration = 0;
    cc::Vector<FrameData*> frameList;
};

/// One thing that an armature can do, such as "walk".
class MovementData : public cc::Ref {
public:
    void addMovementBoneData(MovementBoneData* track) { movementBoneDataMap.insert(track->name, track); }
    MovementBoneData* getMovementBoneData(const std::string& boneName) const
    {
        return movementBoneDataMap.at(boneName);
    }

    std::string name;
    int duration = 0;
    float scale = 1;         // of its speed
    int durationTo = 0;      // of the blend from the pose before
    int durationTween = 0;   // over which its keyframes are spread; 0 for its own duration
    bool loop = true;
    TweenType tweenEasing = cc::tweenfunc::LINEAR;   // for keyframes that have none
    cc::Map<std::string, MovementBoneData*> movementBoneDataMap;
};

/// All movements of the armature of this name.
class AnimationData : public cc::Ref {
public:
    void addMovement(MovementData* movement);
    MovementData* getMovement(const std::string& movementName) const { return movementDataMap.at(movementName); }
    std::ptrdiff_t getMovementCount() const { return movementDataMap.size(); }

    std::string name;
    cc::Map<std::string, MovementData*> movementDataMap;
    std::vector<std::string> movementNames;   // as they were added
};

}
