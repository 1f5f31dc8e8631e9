#pragma once

#include "engine/armature/Tween.h"
#include "engine/base/Callback.h"

#include <deque>

namespace ccs {

class Armature;

enum MovementEventType : int { START, COMPLETE, LOOP_COMPLETE };

/// Plays the movements of an armature and reports their events. Listeners are called at the end of an update: first for
/// frame events, then for movement events. They may call any function.
class ArmatureAnimation : public ProcessBase {
public:
    using MovementListener = cc::Callback<void(Armature*, MovementEventType, const std::string& movementID)>;
    using FrameListener =
        cc::Callback<void(Bone*, const std::string& eventName, int keyframeIndex, int currentFrameIndex)>;

    static ArmatureAnimation* create(Armature* armature);
    ArmatureAnimation();
    ~ArmatureAnimation() override;
    bool init(Armature* armature);

    void setAnimationData(AnimationData* data) { _animationData = data; }
    AnimationData* getAnimationData() const { return _animationData; }
    void setUserObject(cc::Ref* object) { _userObject = object; }   // any object of the game; the engine doesn't use it
    cc::Ref* getUserObject() const { return _userObject; }
    std::ptrdiff_t getMovementCount() const { return _animationData ? _animationData->getMovementCount() : 0; }

    /// `durationTo` is the duration of the blend from the current pose, in frames of 1/60 second. `loop` is 1 to repeat
    /// the movement, or 0 to play it once. -1 stands for the movement's own value. An unknown movement is logged, and
    /// nothing changes.
    void play(const std::string& name, int durationTo = -1, int loop = -1);
    void playWithIndex(int index, int durationTo = -1, int loop = -1);
    /// Plays each movement once. With `loop`, repeats the whole list.
    void playWithNames(std::vector<std::string> names, int durationTo = -1, bool loop = true);
    void playWithIndexes(const std::vector<int>& indexes, int durationTo = -1, bool loop = true);
    std::string getCurrentMovementID() const { return isComplete() ? "" : _movement->name; }

    void gotoAndPlay(int frameIndex);   // skips the events of the frames in between
    void gotoAndPause(int frameIndex);
    void pause() override;
    void resume() override;
    void stop() override;
    void setSpeedScale(float speedScale);
    float getSpeedScale() const { return _speedScale; }
    void update(float dt) override;

    void setMovementEventCallFunc(MovementListener listener) { _movementListener = std::move(listener); }
    void setFrameEventCallFunc(FrameListener listener) { _frameListener = std::move(listener); }
    /// Called by tweens.
    void frameEvent(Bone* bone, const std::string& name, int keyframeIndex, int currentFrameIndex);

private:
    struct FrameEvent {
        cc::RefPtr<Bone> bone;
        std::string name;
        int keyframeIndex, currentFrameIndex;
    };
    struct MovementEvent {
        MovementEventType type;
        std::string movementID;
    };
    struct MovementList {
        std::vector<std::string> names;
        int durationTo = -1;
        bool loop = false;
        std::size_t next = 0;
    };

    MovementData* findMovement(const std::string& name) const;
    const std::string* findName(int index) const;
    void playMovement(MovementData* movement, int durationTo, int loop);
    void playTrack(Bone& bone, int durationTo, int durationTween, int loop);
    void setSpeed(float speed);
    void updateMovementList();
    void updateHandler() override;
    void movementEvent(MovementEventType type);
    void deliverEvents();

    cc::WeakPtr<Armature> _armature;
    cc::RefPtr<AnimationData> _animationData;
    cc::RefPtr<cc::Ref> _userObject;
    cc::RefPtr<MovementData> _movement;
    unsigned _timesPlayed = 0;
    cc::Vector<Tween*> _tweens;   // of the bones that the movement animates
    float _speedScale = 1;
    bool _isSettingSpeed = false;

    MovementList _list;
    bool _isListDue = false;   // a movement has ended, and the next one of the list must start

    MovementListener _movementListener;
    FrameListener _frameListener;
    std::deque<MovementEvent> _movementEvents;
    std::deque<FrameEvent> _frameEvents;
    bool _ignoreFrameEvent = false;
};

}
