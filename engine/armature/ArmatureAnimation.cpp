#include "engine/armature/ArmatureAnimation.h"

#include "engine/armature/Armature.h"
#include "engine/base/Complaint.h"
#include "engine/base/ScopedFlag.h"

#include <cmath>

namespace ccs {

using cc::RefPtr;

static void complainOfMissing(const AnimationData* animation, const std::string& movement)
{
    cc::complain("armature " + (animation ? animation->name : "") + ": no movement " + movement);
}

ArmatureAnimation* ArmatureAnimation::create(Armature* armature)
{
    return cc::createWithInit<ArmatureAnimation>(armature);
}

ArmatureAnimation::ArmatureAnimation() = default;

ArmatureAnimation::~ArmatureAnimation() = default;

bool ArmatureAnimation::init(Armature* armature)
{
    _armature = armature;
    _tweens.clear();
    return true;
}

// ---- playing

void ArmatureAnimation::play(const std::string& name, int durationTo, int loop)
{
    auto* movement = findMovement(name);
    if (!movement) return;
    _list = {};
    playMovement(movement, durationTo, loop);
}

void ArmatureAnimation::playWithIndex(int index, int durationTo, int loop)
{
    if (auto* name = findName(index)) play(*name, durationTo, loop);
}

void ArmatureAnimation::playWithNames(std::vector<std::string> names, int durationTo, bool loop)
{
    std::erase_if(names, [this](const std::string& name) { return !findMovement(name); });
    _list = {.names = std::move(names), .durationTo = durationTo, .loop = loop};
    updateMovementList();
}

void ArmatureAnimation::playWithIndexes(const std::vector<int>& indexes, int durationTo, bool loop)
{
    std::vector<std::string> names;
    for (int index : indexes)
        if (auto* name = findName(index)) names.push_back(*name);
    playWithNames(std::move(names), durationTo, loop);
}

MovementData* ArmatureAnimation::findMovement(const std::string& name) const
{
    auto* movement = _animationData ? _animationData->getMovement(name) : nullptr;
    if (!movement) complainOfMissing(_animationData, name);
    return movement;
}

const std::string* ArmatureAnimation::findName(int index) const
{
    if (_animationData && index >= 0 && index < std::ssize(_animationData->movementNames))
        return &_animationData->movementNames[index];
    complainOfMissing(_animationData, "number " + std::to_string(index));
    return nullptr;
}

void ArmatureAnimation::playMovement(MovementData* movement, int durationTo, int loop)
{
    const RefPtr armature = _armature.get();
    if (!armature) return;
    const RefPtr keep(this);

    if (durationTo == -1) durationTo = movement->durationTo;
    if (loop < 0) loop = movement->loop;
    const int durationTween = movement->durationTween != 0 ? movement->durationTween : movement->duration;
    _movement = movement;
    _isListDue = false;
    setProcessScale(_speedScale * movement->scale);
    start(movement->duration, durationTo, durationTween, loop != 0);

    _tweens.clear();
    const unsigned turn = ++_timesPlayed;
    for (Bone* bone : cc::Vector(armature->getBones())) {
        playTrack(*bone, durationTo, durationTween, loop);
        if (turn != _timesPlayed) return;   // the listener of a nested armature has started another movement
    }
    armature->advance(0);
}

void ArmatureAnimation::playTrack(Bone& bone, int durationTo, int durationTween, int loop)
{
    MovementBoneData* track = _movement->getMovementBoneData(bone.getName());
    if (track && !track->frameList.empty()) {
        track->duration = _movement->duration;
        _tweens.pushBack(bone.getTween());
        bone.getTween()->play(track, durationTo, durationTween, loop, _movement->tweenEasing);
        bone.getTween()->setProcessScale(getProcessScale());
    } else if (!bone.isIgnoreMovementBoneData()) {
        bone.changeDisplayWithIndex(-1, false);
        bone.getTween()->stop();
    }
}

void ArmatureAnimation::updateMovementList()
{
    _isListDue = false;
    if (_list.loop && _list.next == _list.names.size()) _list.next = 0;
    if (_list.next == _list.names.size()) return;
    if (auto* movement = findMovement(_list.names[_list.next++])) playMovement(movement, _list.durationTo, 0);
}

// ---- control

void ArmatureAnimation::gotoAndPlay(int frameIndex)
{
    const RefPtr armature = _armature.get();
    if (!armature || !_movement || frameIndex < 0 || frameIndex >= _movement->duration) return;
    const RefPtr keep(this);
    const cc::ScopedFlag silence(_ignoreFrameEvent);
    gotoFrame(frameIndex);
    for (Tween* tween : _tweens) tween->gotoAndPlay(frameIndex);
    armature->advance(0);
}

void ArmatureAnimation::gotoAndPause(int frameIndex)
{
    const RefPtr keep(this);
    gotoAndPlay(frameIndex);
    pause();
}

void ArmatureAnimation::pause()
{
    for (Tween* tween : _tweens) tween->pause();
    ProcessBase::pause();
}

void ArmatureAnimation::resume()
{
    for (Tween* tween : _tweens) tween->resume();
    ProcessBase::resume();
}

void ArmatureAnimation::stop()
{
    for (Tween* tween : _tweens) tween->stop();
    _tweens.clear();
    _isListDue = false;
    ProcessBase::stop();
}

void ArmatureAnimation::setSpeedScale(float speedScale)
{
    if (speedScale == _speedScale) return;
    _speedScale = speedScale;
    setSpeed(speedScale);
}

/// Sets the speed of the current movement, also in nested armatures. Movements that start there later have their own
/// speed.
void ArmatureAnimation::setSpeed(float speed)
{
    const cc::ScopedFlag cycleGuard(_isSettingSpeed);
    const RefPtr armature = _armature.get();
    if (cycleGuard.wasSet() || !armature) return;
    setProcessScale(speed * (_movement ? _movement->scale : 1));
    for (Tween* tween : _tweens) tween->setProcessScale(getProcessScale());
    for (const Bone* bone : armature->getBones())
        if (auto* nested = bone->getNestedAnimation()) nested->setSpeed(speed * nested->_speedScale);
}

// ---- each frame

void ArmatureAnimation::update(float dt)
{
    const RefPtr keep(this);
    ProcessBase::update(dt);
    for (std::ptrdiff_t i = 0; i < _tweens.size(); ++i) _tweens[i]->update(dt);   // a listener may change the list
    if (_isListDue && !isPause()) updateMovementList();
    deliverEvents();
}

void ArmatureAnimation::updateHandler()
{
    if (_currentPercent < 1) return;
    switch (_phase) {
    case Phase::blendToOnce:
        if (enterOnce()) movementEvent(START);
        return;
    case Phase::blendToLoop:
        enterLoop();
        _currentPercent = std::fmod(_currentPercent, 1.0f);
        return movementEvent(START);
    case Phase::blendToPose:
    case Phase::once:
        complete();
        _isListDue = true;
        return movementEvent(COMPLETE);
    case Phase::loop: return movementEvent(LOOP_COMPLETE);
    }
}

// ---- events

void ArmatureAnimation::frameEvent(Bone* bone, const std::string& name, int keyframeIndex, int currentFrameIndex)
{
    if (_frameListener && !_ignoreFrameEvent) _frameEvents.push_back({bone, name, keyframeIndex, currentFrameIndex});
}

void ArmatureAnimation::movementEvent(MovementEventType type)
{
    if (_movementListener) _movementEvents.push_back({type, _movement->name});
}

/// Removes each event from its queue before the call, because a listener may call `update`, which continues with the
/// same queues.
void ArmatureAnimation::deliverEvents()
{
    while (!_frameEvents.empty()) {
        const FrameEvent event = std::move(_frameEvents.front());
        _frameEvents.pop_front();
        const cc::ScopedFlag silence(_ignoreFrameEvent);
        _frameListener(event.bone, event.name, event.keyframeIndex, event.currentFrameIndex);
    }
    while (!_movementEvents.empty()) {
        const MovementEvent event = std::move(_movementEvents.front());
        _movementEvents.pop_front();
        const RefPtr armature = _armature.get();
        _movementListener(armature, event.type, event.movementID);
    }
}

}
