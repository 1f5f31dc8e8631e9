#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"

#include <functional>

namespace cc {

class MotionAction;
class Node;

// An action that moves its node has to use Shake3D::setOwnPosition, or the node would end elsewhere if it also shakes.
// If it moves the node over several frames, it also has to call ActionManager::hasMoved, or a Follow on this node would
// be one frame late.
/// Something that a node does over time, such as moving or fading. An ActionManager starts the action, advances it in
/// each frame, and stops it when it is done.
class Action : public Ref {
public:
    static constexpr int INVALID_TAG = -1;

    Action();
    ~Action() override;
    virtual Action* clone() const = 0;                    // a copy that isn't running and has no tag
    virtual Action* reverse() const { return nullptr; }   // the opposite action; null if there is none

    virtual void startWithTarget(Node* target);
    virtual void stop();   // also called if the action is removed before its end
    virtual bool isDone() const { return true; }
    virtual void step(float dt) = 0;         // advances the action by `dt` seconds
    virtual void update(float /*time*/) {}   // sets the progress: 0 is the start, 1 the end
    using MovementVisitor = std::function<bool(MotionAction&)>;
    /// Calls `visit` for this action if it moves a node, or for each of its parts that does, until `visit` returns
    /// true. Returns whether that happened. A running Sequence includes only its current part.
    virtual bool visitMovements(const MovementVisitor& /*visit*/) { return false; }

    // For callers that don't know whether the action is still running, because scripts may stop any action at any time.
    void stepIfRunning(float dt)
    {
        if (_target) step(dt);
    }
    void updateIfRunning(float time)
    {
        if (_target) update(time);
    }

    Node* getTarget() const { return _target; }   // null while the action isn't running
    void setTarget(Node* target);
    Node* getOriginalTarget() const { return _originalTarget; }   // the node on which the action was started
    void setOriginalTarget(Node* target);
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }

protected:
    Action(const Action& other);

    RefPtr<Node> _target;

private:
    friend class ActionManager;

    RefPtr<Node> _originalTarget;
    /// The node under which the manager lists the action, whatever targets a script has set.
    const Node* _listedUnder = nullptr;
    int _tag = INVALID_TAG;
};

/// An action within another one. A copy of the outer action gets a copy of the inner one.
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
    /// Replaces the inner action. If the outer action is running, the new one starts on `target`. The old one stays
    /// alive until the end of the frame, because it may be the caller.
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
    /// Whether `action` is this action or a part of it.
    virtual bool contains(const Action* action) const { return action == this; }

    float getDuration() const { return _duration; }   // in seconds
    void setDuration(float duration) { _duration = duration; }

protected:
    float _duration = 0;
};

/// An action with a duration. Each step calls `update` with the progress, first with 0 and last with 1.
class ActionInterval : public FiniteTimeAction {
public:
    ActionInterval() = default;
    ActionInterval* clone() const override = 0;
    ActionInterval* reverse() const override { return nullptr; }
    bool initWithDuration(float duration);   // 0 becomes the shortest possible duration

    void startWithTarget(Node* target) override;
    bool isDone() const override { return _elapsed >= _duration; }
    void step(float dt) override;

    float getElapsed() const { return _elapsed; }
    void setAmplitudeRate(float /*rate*/) {}   // has no effect, because only some grid effects have an amplitude
    float getAmplitudeRate() const { return 0; }

protected:
    ActionInterval(const ActionInterval& other) : FiniteTimeAction(other) {}

    float _elapsed = 0;
    bool _firstTick = true;
};

}
