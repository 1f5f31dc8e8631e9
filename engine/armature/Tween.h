#pragma once

#include "engine/armature/ProcessBase.h"
#include "engine/base/WeakPtr.h"

namespace ccs {

class ArmatureAnimation;
class Bone;

/// Leads one bone along its track: it eases the bone's pose from keyframe to keyframe, and at each of them changes what
/// the bone shows and raises its event.
class Tween : public ProcessBase {
public:
    static Tween* create(Bone* bone);
    bool init(Bone* bone);

    /// `tweenEasing` is for keyframes that have none. A track without keyframes changes nothing.
    void play(MovementBoneData* track, int durationTo, int durationTween, int loop, TweenType tweenEasing);
    void gotoAndPlay(int frameIndex);
    void gotoAndPause(int frameIndex);
    void update(float dt) override;

    void setAnimation(ArmatureAnimation* animation);   // gets the frame events
    ArmatureAnimation* getAnimation() const;

private:
    /// The part of the track that the bone is in.
    struct Stretch {
        int start = 0, length = 0;   // in frames
        int toIndex = 0;             // of the keyframe at its end
        float frame = 0;             // where the last step was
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
    FrameData _from;   // a copy of the keyframe at its start
    Pose _between;     // the way from there to its end
    TweenType _frameEasing = cc::tweenfunc::LINEAR, _movementEasing = cc::tweenfunc::LINEAR;
    bool _isStartingMovement = false;
};

}
