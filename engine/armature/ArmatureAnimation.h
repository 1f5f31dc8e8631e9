#pragma once

#include "engine/armature/Tween.h"

#include <deque>
#include <functional>

namespace ccs {

class Armature;

enum MovementEventType : int { START, COMPLETE, LOOP_COMPLETE };

/// Plays the movements of one armature, and tells listeners what happens in them. They are told at the end of an
/// update, of frame events first, and may do whatever they like.
class ArmatureAnimation : public ProcessBase {
public:
    using MovementListener = std::function<void(Armature*, MovementEventType, const std::string& movementID)>;
    using FrameListener =
        std::function<void(Bone*, const std::string& eventName, int keyframeIndex, int currentFrameIndex)>;

    static ArmatureAnimation* create(Armature* armature);
    ArmatureAnimation();
    ~ArmatureAnimation() override;
    bool init(Armature* armature);

    void setAnimationData(AnimationData* data) { _animationData = data; }
    AnimationData* getAnimationData() const { return _animationData; }
    void setUserObject(cc::Ref* object) { _userObject = object; }   // whatever an extension wants to find here
    cc::Ref* getUserObject() const { return _userObject; }
    std::ptrdiff_t getMovementCount() const { return _animationData ? _animationData->getMovementCount() : 0; }

    // `durationTo` is the frames of the blend from the present pose. For it and for `loop`, -1 means what the movement
    // says. A movement that doesn't exist is a line in the log and changes nothing.
    void play(const std::string& name, int durationTo = -1, int loop = -1);
    void playWithIndex(int index, int durationTo = -1, int loop = -1);
    // Each once, and with `loop` the whole list again and again.
    void playWithNames(std::vector<std::string> names, int durationTo = -1, bool loop = true);
    void playWithIndexes(const std::vector<int>& indexes, int durationTo = -1, bool loop = true);
    std::string getCurrentMovementID() const { return isComplete() ? "" : _movement->name; }

    void gotoAndPlay(int frameIndex);   // without the events of the frames between
    void gotoAndPause(int frameIndex);
    void pause() override;
    void resume() override;
    void stop() override;
    void setSpeedScale(float speedScale);
    float getSpeedScale() const { return _speedScale; }
    void update(float dt) override;

    void setMovementEventCallFunc(MovementListener listener) { _movementListener = std::move(listener); }
    void setFrameEventCallFunc(FrameListener listener) { _frameListener = std::move(listener); }
    void frameEvent(Bone* bone, const std::string& name, int keyframeIndex, int currentFrameIndex);   // for tweens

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
    cc::Vector<Tween*> _tweens;   // of the bones that take part
    float _speedScale = 1;
    bool _isSettingSpeed = false;

    MovementList _list;
    bool _isListDue = false;   // a movement is over, and the next one of the list not started yet

    MovementListener _movementListener;
    FrameListener _frameListener;
    std::deque<MovementEvent> _movementEvents;
    std::deque<FrameEvent> _frameEvents;
    bool _ignoreFrameEvent = false;
};

}
