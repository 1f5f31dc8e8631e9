#pragma once

#include "engine/armature/ProcessBase.h"
#include "engine/base/WeakPtr.h"

namespace ccs {

class ArmatureAnimation;
class Bone;

/// Animates one bone with its track of a movement. Interpolates the pose between keyframes. At each keyframe, it
/// changes the display of the bone and sends the keyframe's event.
class Tween : public ProcessBase {
public:
    static Tween* create(Bone* bone);
    bool init(Bone* bone);

    /// `tweenEasing` applies to keyframes without an easing of their own. Does nothing if the track has no keyframes.
    void play(MovementBoneData* track, int durationTo, int durationTween, int loop, TweenType tweenEasing);
    void gotoAndPlay(int frameIndex);
    void gotoAndPause(int frameIndex);
    void update(float dt) override;

    void setAnimation(ArmatureAnimation* animation);   // this object gets the frame events
    ArmatureAnimation* getAnimation() const;

private:
    /// The current part of the track, between two keyframes.
    struct Stretch {
        int start = 0, length = 0;   // in frames
        int toIndex = 0;             // index of the keyframe at its end
        float frame = 0;             // the position after the last update
        bool isLast = false;         // the last keyframe has been reached
    };

    void updateHandler() override;
    void endPhase();
    float updateFrameData(Bone& bone, float percent);
    void findStretch(Bone& bone, float frame);
    void setBetween(Bone& bone, const FrameData& from, const FrameData& to, bool limit = true);
    void arriveKeyFrame(Bone& bone, const FrameData& keyframe);
    void tweenNodeTo(float percent, Pose& pose) const;
    void poseBone(Bone& bone, float percent) const;

    cc::WeakPtr<Bone> _bone;
    cc::WeakPtr<ArmatureAnimation> _animation;
    cc::RefPtr<MovementBoneData> _track;
    Stretch _stretch;
    FrameData _from;   // a copy of the keyframe at the start of _stretch
    Pose _between;     // the difference from _from to the keyframe at the end
    TweenType _frameEasing = cc::tweenfunc::LINEAR, _movementEasing = cc::tweenfunc::LINEAR;
    bool _isStartingMovement = false;
};

}
