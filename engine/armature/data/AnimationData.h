// The animation data of armature files. Times are in frames of 1/60 second.
#pragma once

#include "engine/armature/data/ArmatureData.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/scene/action/tweenfunc.h"

namespace ccs {

using cc::tweenfunc::TweenType;

/// The easing of a keyframe without interpolation: the bone keeps its pose until the next keyframe.
inline constexpr TweenType NO_TWEEN = TweenType(10000);

/// Converts to a whole number of frames. Limits it to 2^24 frames (3 days), so that sums and differences can't
/// overflow.
int wholeFrames(float frames);

/// A keyframe of one bone.
class FrameData : public BaseData {
public:
    void copy(const BaseData* other) override;   // copies everything except frameIndex and the four names

    int frameIndex = 0;
    int duration = 1;                                // only in older files, instead of frameIndex
    TweenType tweenEasing = cc::tweenfunc::LINEAR;   // up to the next keyframe
    std::vector<float> easingParams;                 // the parameters of a custom easing
    bool isTween = true;    // false: the bone jumps to this pose and keeps it until the next keyframe
    int displayIndex = 0;   // below 0: nothing is shown
    cc::BlendFunc blendFunc = cc::BlendFunc::ALPHA_NON_PREMULTIPLIED;
    std::string eventName;
    std::string movementName;                 // the movement that the nested armature starts here
    std::string soundName, soundEffectName;   // only stored
};

/// A track: the keyframes of one bone in one movement.
class MovementBoneData : public cc::Ref {
public:
    void addFrameData(FrameData* frameData) { frameList.pushBack(frameData); }
    FrameData* getFrameData(int index) const { return elementAt(frameList, index); }

    std::string name;   // of the bone
    float delay = 0;    // the part of a loop by which it lags behind
    float scale = 1;    // factor for the duration of the track
    int duration = 0;
    cc::Vector<FrameData*> frameList;
};

/// A movement of an armature, such as "walk".
class MovementData : public cc::Ref {
public:
    void addMovementBoneData(MovementBoneData* track) { movementBoneDataMap.insert(track->name, track); }
    MovementBoneData* getMovementBoneData(const std::string& boneName) const
    {
        return movementBoneDataMap.at(boneName);
    }

    std::string name;
    int duration = 0;
    float scale = 1;         // speed factor
    int durationTo = 0;      // frames of the blend from the previous pose
    int durationTween = 0;   // duration when played, in frames; 0 stands for `duration`
    bool loop = true;
    TweenType tweenEasing = cc::tweenfunc::LINEAR;   // for keyframes without their own easing
    cc::Map<std::string, MovementBoneData*> movementBoneDataMap;
};

/// All movements of the armature that has this name.
class AnimationData : public cc::Ref {
public:
    void addMovement(MovementData* movement);
    MovementData* getMovement(const std::string& movementName) const { return movementDataMap.at(movementName); }
    std::ptrdiff_t getMovementCount() const { return movementDataMap.size(); }

    std::string name;
    cc::Map<std::string, MovementData*> movementDataMap;
    std::vector<std::string> movementNames;   // in the order in which they were added
};

}
