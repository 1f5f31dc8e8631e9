#include "engine/armature/Tween.h"

#include "engine/armature/Armature.h"
#include "engine/base/ScopedFlag.h"

#include <cmath>
#include <numbers>

namespace ccs {

using cc::RefPtr;
using cc::tweenfunc::LINEAR;

Tween* Tween::create(Bone* bone) { return cc::createWithInit<Tween>(bone); }

bool Tween::init(Bone* bone)
{
    _bone = bone;
    _from = {};
    _between = {.scaleX = 0, .scaleY = 0};
    bone->getTweenData()->displayIndex = -1;
    _animation = bone->getArmature() ? bone->getArmature()->getAnimation() : nullptr;
    return true;
}

void Tween::play(MovementBoneData* track, int durationTo, int durationTween, int loop, TweenType tweenEasing)
{
    const RefPtr bone = _bone.get();
    if (!bone || track->frameList.empty()) return;
    const RefPtr keep(this);   // at a keyframe, scripts may run

    start(track->duration, durationTo, wholeFrames(durationTween * track->scale), loop != 0);
    const bool isSameTrack = track == _track;
    _track = track;
    _stretch = {};
    _movementEasing = tweenEasing;
    _frameEasing = LINEAR;

    const RefPtr first = track->frameList.front();
    const RefPtr present = bone->getTweenData();
    present->displayIndex = first->displayIndex;
    if (_phase == Phase::blendToLoop && track->delay != 0) {
        FrameData entry;   // the pose at which the loop begins
        tweenNodeTo(updateFrameData(*bone, 1 - track->delay), entry);
        setBetween(*bone, *present, entry);
    } else {
        const bool blends = durationTo != 0 && (!isSameTrack || _phase == Phase::blendToPose);
        setBetween(*bone, blends ? *present : *first, *first);
    }
    poseBone(*bone, 0);
}

void Tween::gotoAndPlay(int frameIndex)
{
    if (!_track) return;
    gotoFrame(frameIndex);
    _stretch = {};
}

void Tween::gotoAndPause(int frameIndex)
{
    gotoAndPlay(frameIndex);
    pause();
}

void Tween::update(float dt)
{
    const RefPtr keep(this);
    ProcessBase::update(dt);
}

void Tween::setAnimation(ArmatureAnimation* animation) { _animation = animation; }

ArmatureAnimation* Tween::getAnimation() const { return _animation.get(); }

void Tween::updateHandler()
{
    const RefPtr bone = _bone.get();
    if (!bone) return;
    if (_currentPercent >= 1) endPhase();
    const float percent = isBlending() ? std::sin(_currentPercent * std::numbers::pi / 2)   // a blend eases out
                                       : updateFrameData(*bone, _currentPercent);
    if (_frameEasing != NO_TWEEN) poseBone(*bone, percent);
}

void Tween::endPhase()
{
    switch (_phase) {
    case Phase::blendToPose:
    case Phase::once: return complete();
    case Phase::blendToOnce:
        if (!enterOnce()) complete();
        _stretch = {};
        return;
    case Phase::blendToLoop:
        enterLoop();
        _currentPercent = _track->delay != 0 ? 1 - _track->delay : 0;
        _currentFrame = _currentPercent * _phaseDuration;
        _stretch = {};
        return;
    case Phase::loop: return;
    }
}

/// Moves to a position in the track, where 1 is its end. Returns the eased progress between the two keyframes there.
float Tween::updateFrameData(Bone& bone, float percent)
{
    if (percent > 1 && _track->delay != 0) percent = std::fmod(percent, 1.0f);
    const float frame = frameAt(percent);

    // A loop that starts again passes its keyframes again, even if the bone is back between the same two.
    const bool cameRound = frame < _stretch.frame && getProcessScale() > 0;
    _stretch.frame = frame;
    if (cameRound) _stretch.isLast = false;
    if (cameRound || frame < _stretch.start || frame >= _stretch.start + _stretch.length) {
        const RefPtr first = _track->frameList.front(), last = _track->frameList.back();
        const bool isEarly = frame < first->frameIndex, isLate = frame >= last->frameIndex;
        if (isEarly || (isLate && _stretch.isLast)) {
            const FrameData& held = isEarly ? *first : *last;
            _stretch.length = 0;
            setBetween(bone, held, held);
            return 0;
        }
        _stretch.isLast = isLate;
        findStretch(bone, frame);
    }

    if (_stretch.length <= 0) return 0;
    const TweenType easing = _frameEasing != LINEAR ? _frameEasing : _movementEasing;
    return cc::tweenfunc::tweenTo((frame - _stretch.start) / _stretch.length, easing, _from.easingParams);
}

/// Finds the keyframes before and after this frame. Searches forward from the current keyframe, also across the end of
/// a loop, and sends the event of each keyframe that it passes.
void Tween::findStretch(Bone& bone, float frame)
{
    const auto& keyframes = _track->frameList;
    auto* animation = getAnimation();
    RefPtr<FrameData> from, to;
    bool isFound = false;
    for (auto left = keyframes.size(); left > 0 && !isFound; --left) {
        from = keyframes[_stretch.toIndex];
        _stretch.toIndex = (_stretch.toIndex + 1) % keyframes.size();
        to = keyframes[_stretch.toIndex];
        if (animation && !from->eventName.empty())
            animation->frameEvent(&bone, from->eventName, from->frameIndex, wholeFrames(frame));
        isFound = _stretch.isLast ? _stretch.toIndex == 0 : from->frameIndex <= frame && frame < to->frameIndex;
    }
    _stretch.start = from->frameIndex;
    _stretch.length = to->frameIndex - from->frameIndex;
    _frameEasing = from->tweenEasing;
    setBetween(bone, *from, *to, false);
}

void Tween::setBetween(Bone& bone, const FrameData& from, const FrameData& to, bool limit)
{
    // When a display appears or vanishes, the bone keeps the pose of the keyframe that shows the display.
    const bool appears = from.displayIndex < 0 && to.displayIndex >= 0;
    const bool vanishes = from.displayIndex >= 0 && to.displayIndex < 0;
    _from.copy(appears ? &to : &from);
    _between.subtract(appears || vanishes ? to : from, to, limit);

    if (!from.isTween) {
        bone.getTweenData()->copy(&from);
        bone.getTweenData()->isTween = true;
        bone.setTransformDirty(true);
    }
    arriveKeyFrame(bone, from);
}

void Tween::arriveKeyFrame(Bone& bone, const FrameData& keyframe)
{
    if (!bone.getDisplayManager()->isForceChangeDisplay()) bone.changeDisplayWithIndex(keyframe.displayIndex, false);
    bone.getTweenData()->zOrder = keyframe.zOrder;
    bone.updateZOrder();
    bone.setBlendFunc(keyframe.blendFunc);

    auto* nested = bone.getNestedAnimation();
    if (!nested || keyframe.movementName.empty()) return;
    const cc::ScopedFlag cycleGuard(_isStartingMovement);
    if (!cycleGuard.wasSet()) nested->play(keyframe.movementName);
}

void Tween::tweenNodeTo(float percent, Pose& pose) const
{
    if (!_from.isTween) percent = 0;
    for (auto field : {&Pose::x, &Pose::y, &Pose::skewX, &Pose::skewY, &Pose::scaleX, &Pose::scaleY})
        pose.*field = _from.*field + percent * _between.*field;
    if (!_between.colorUsed) return;
    for (auto channel : {&Pose::a, &Pose::r, &Pose::g, &Pose::b}) {
        const float value = _from.*channel + percent * _between.*channel;
        pose.*channel = value > 0 ? int(std::min(value, 255.0f)) : 0;   // some easings overshoot
    }
}

void Tween::poseBone(Bone& bone, float percent) const
{
    tweenNodeTo(percent, *bone.getTweenData());
    bone.setTransformDirty(true);
    if (_between.colorUsed) bone.updateColor();
}

}
