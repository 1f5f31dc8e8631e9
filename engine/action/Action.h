#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"

namespace cc {

class Node;

/// Something that a node does over time. An ActionManager starts it, steps it each frame and stops it when it is done.
class Action : public Ref {
public:
    static constexpr int INVALID_TAG = -1;

    Action();
    ~Action() override;
    virtual Action* clone() const = 0;                    // the same, not started and without a tag
    virtual Action* reverse() const { return nullptr; }   // what leads back; null where nothing does

    virtual void startWithTarget(Node* target);
    virtual void stop();   // also called when it is taken from its node before its end
    virtual bool isDone() const { return true; }
    virtual void step(float dt) = 0;         // brings it forward by seconds
    virtual void update(float /*time*/) {}   // brings it to a point of its way: 0 is the start, 1 the end

    // The same for callers who don't know whether it still runs: scripts may stop each action at any time.
    void stepIfRunning(float dt)
    {
        if (_target) step(dt);
    }
    void updateIfRunning(float time)
    {
        if (_target) update(time);
    }

    Node* getTarget() const { return _target; }   // null when it doesn't run
    void setTarget(Node* target);
    Node* getOriginalTarget() const { return _originalTarget; }   // what it was started with
    void setOriginalTarget(Node* target);
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }

protected:
    Action(const Action& other);

    RefPtr<Node> _target;

private:
    friend class ActionManager;

    RefPtr<Node> _originalTarget;
    const Node* _listedUnder = nullptr;   // in the manager, whatever scripts do to the targets
    int _tag = INVALID_TAG;
};

/// An action within another one: a copy of the outer one has a copy of it.
template<class T> class InnerAction : public RefPtr<T> {
public:
    InnerAction(T* action) : RefPtr<T>(action) {}
    InnerAction(const InnerAction& other) : RefPtr<T>(other ? other->clone() : nullptr) {}
    InnerAction(InnerAction&&) noexcept = default;
    InnerAction& operator=(InnerAction other) noexcept
    {
        RefPtr<T>::operator=(std::move(other));
        return *this;
    }
    /// Lets another one go on in its place, on the target of the outer action if that runs. The old one lives to the end
    /// of the frame, since it may be the caller.
    void replace(T* action, Node* target)
    {
        const RefPtr<T> old(*this);
        if (!action || action == old) return;
        old->retain();
        old->autorelease();
        old->stop();
        *this = action;
        if (target) action->startWithTarget(target);
    }
};

/// An action with an end.
class FiniteTimeAction : public Action {
public:
    FiniteTimeAction* clone() const override = 0;
    FiniteTimeAction* reverse() const override { return nullptr; }
    virtual bool contains(const Action* action) const { return action == this; }   // it is this one, or one within it

    float getDuration() const { return _duration; }   // in seconds
    void setDuration(float duration) { _duration = duration; }

protected:
    float _duration = 0;
};

/// An action that takes time: its `update` is called with 0 first, with 1 last, and with what lies between at each step.
class ActionInterval : public FiniteTimeAction {
public:
    ActionInterval() = default;
    ActionInterval* clone() const override = 0;
    ActionInterval* reverse() const override { return nullptr; }
    bool initWithDuration(float duration);   // no time at all becomes the shortest there is

    void startWithTarget(Node* target) override;
    bool isDone() const override { return _elapsed >= _duration; }
    void step(float dt) override;

    float getElapsed() const { return _elapsed; }
    void setAmplitudeRate(float) {}   // only some grid actions have an amplitude
    float getAmplitudeRate() const { return 0; }

protected:
    ActionInterval(const ActionInterval& other) : FiniteTimeAction(other) {}

    float _elapsed = 0;
    bool _firstTick = true;
};

}
