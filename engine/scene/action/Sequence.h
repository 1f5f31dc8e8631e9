#pragma once

#include "engine/base/Vector.h"
#include "engine/scene/action/CompositeAction.h"

namespace cc {

// Actions that consist of other actions. `create` returns null if an action is missing, and `reverse` if an action
// can't be reversed.

/// Runs actions one after the other.
class Sequence : public CompositeAction {
public:
    static Sequence* create(const Vector<FiniteTimeAction*>& actions);
    template<std::derived_from<FiniteTimeAction>... More>
    static Sequence* create(FiniteTimeAction* first, More*... more)
    {
        return first && (more && ...) ? create(Vector<FiniteTimeAction*>{first, more...}) : nullptr;
    }
    static Sequence* createWithTwoActions(FiniteTimeAction* a, FiniteTimeAction* b) { return create(a, b); }

    explicit Sequence(const Vector<FiniteTimeAction*>& actions);
    Sequence* clone() const override { return autoreleased<Sequence>(*this); }
    Sequence* reverse() const override;
    void startWithTarget(Node* target) override;
    void update(float time) override;
    bool visitMovements(const MovementVisitor& visit) override
    {
        return _target ? _actions[_current]->visitMovements(visit) : CompositeAction::visitMovements(visit);
    }

private:
    float beginOf(std::size_t index) const { return index ? _ends[index - 1] : 0; }

    std::vector<float> _ends;   // end of each action, in seconds
    std::size_t _current = 0, _started = 0;
};

/// Runs actions at the same time.
class Spawn : public CompositeAction {
public:
    static Spawn* create(const Vector<FiniteTimeAction*>& actions);
    template<std::derived_from<FiniteTimeAction>... More> static Spawn* create(FiniteTimeAction* first, More*... more)
    {
        return first && (more && ...) ? create(Vector<FiniteTimeAction*>{first, more...}) : nullptr;
    }
    static Spawn* createWithTwoActions(FiniteTimeAction* a, FiniteTimeAction* b) { return create(a, b); }

    explicit Spawn(const Vector<FiniteTimeAction*>& actions);
    Spawn* clone() const override { return autoreleased<Spawn>(*this); }
    Spawn* reverse() const override;
    void update(float time) override;
};

/// Runs an action several times.
class Repeat : public CompositeAction {
public:
    static Repeat* create(FiniteTimeAction* action, unsigned times);
    Repeat(FiniteTimeAction* action, unsigned times);
    Repeat* clone() const override { return autoreleased<Repeat>(*this); }
    Repeat* reverse() const override { return create(getInnerAction()->reverse(), _times); }
    void startWithTarget(Node* target) override;
    void update(float time) override;

    FiniteTimeAction* getInnerAction() const { return _actions.front(); }
    void setInnerAction(FiniteTimeAction* action) { setInner(action); }

private:
    unsigned _times, _cycle = 0;
};

/// Repeats an action until it is stopped. Within another action, it runs only once.
class RepeatForever : public CompositeAction {
public:
    static RepeatForever* create(ActionInterval* action);
    explicit RepeatForever(ActionInterval* action);
    RepeatForever* clone() const override { return autoreleased<RepeatForever>(*this); }
    RepeatForever* reverse() const override { return create(getInnerAction()->reverse()); }
    bool isDone() const override { return false; }
    void step(float dt) override;
    void update(float time) override { updateInner(*_actions.front(), time); }

    ActionInterval* getInnerAction() const { return static_cast<ActionInterval*>(_actions.front().get()); }
    void setInnerAction(ActionInterval* action) { setInner(action); }
};

/// Runs an action on another node.
class TargetedAction : public CompositeAction {
public:
    static TargetedAction* create(Node* target, FiniteTimeAction* action);
    TargetedAction(Node* target, FiniteTimeAction* action);
    ~TargetedAction() override;
    TargetedAction* clone() const override;
    TargetedAction* reverse() const override { return create(_forcedTarget, _actions.front()->reverse()); }
    void startWithTarget(Node* target) override;
    void update(float time) override { updateInner(*_actions.front(), time); }
    /// Hidden until it starts, because ActionManager would compare its destination with the position of the wrong node.
    bool visitMovements(const MovementVisitor& visit) override
    {
        return _target && CompositeAction::visitMovements(visit);
    }

    Node* getForcedTarget() const { return _forcedTarget; }
    void setForcedTarget(Node* target);   // applies from the next start

protected:
    Node* getInnerTarget() const override { return _innerTarget; }

private:
    RefPtr<Node> _forcedTarget, _innerTarget;   // _innerTarget is the forced target at the last start
};

/// Waits for some seconds, for example between two actions of a Sequence.
class DelayTime : public ActionInterval {
public:
    static DelayTime* create(float duration) { return autoreleased<DelayTime>(duration); }
    explicit DelayTime(float duration) { initWithDuration(duration); }
    DelayTime* clone() const override { return autoreleased<DelayTime>(*this); }
    DelayTime* reverse() const override { return clone(); }
};

}
