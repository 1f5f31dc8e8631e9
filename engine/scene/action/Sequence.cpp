#include "engine/scene/action/Sequence.h"

#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/node/Node.h"

#include <algorithm>
#include <cmath>

namespace cc {

namespace {

/// The reverse of each action, in the same order. Empty if an action can't be reversed.
template<class Actions> Vector<FiniteTimeAction*> reversed(const Actions& actions)
{
    Vector<FiniteTimeAction*> result;
    for (FiniteTimeAction* action : actions) {
        FiniteTimeAction* back = action->reverse();
        if (!back) return {};
        result.pushBack(back);
    }
    return result;
}

}

Sequence* Sequence::create(const Vector<FiniteTimeAction*>& actions)
{
    return actions.empty() ? nullptr : autoreleased<Sequence>(actions);
}

Sequence::Sequence(const Vector<FiniteTimeAction*>& actions)
{
    float end = 0;
    for (FiniteTimeAction* action : actions) {
        _actions.emplace_back(action);
        end += action->getDuration();
        _ends.push_back(end);
    }
    initWithDuration(end);
}

Sequence* Sequence::reverse() const
{
    auto actions = reversed(_actions);
    actions.reorder([](auto& list) { std::ranges::reverse(list); });
    return create(actions);
}

void Sequence::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);   // each action starts later, when its time has come
    _current = _started = 0;
}

void Sequence::update(float time)
{
    const float now = time * _ends.back();
    // An elastic easing may go back to an earlier action, which then runs backwards.
    while (_target && beginOf(_current) > 0 && now < beginOf(_current)) {
        FiniteTimeAction& action = *_actions[_current];
        --_current;   // first, because the action may restart the sequence
        updateInner(action, 0);
    }

    for (; _target; ++_current) {   // an action may stop the whole sequence
        FiniteTimeAction& action = *_actions[_current];
        if (_current == _started) {
            ++_started;
            action.startWithTarget(_target);
        }
        const float begin = beginOf(_current), end = _ends[_current];
        if (now < end || _current + 1 == _actions.size())
            return updateInner(action, end > begin ? (now - begin) / (end - begin) : 1);
        const std::size_t index = _current;
        updateInner(action, 1);
        if (!_started || _current != index) return;   // the action has restarted the sequence, or advanced it
    }
}

Spawn* Spawn::create(const Vector<FiniteTimeAction*>& actions)
{
    return actions.empty() ? nullptr : autoreleased<Spawn>(actions);
}

Spawn::Spawn(const Vector<FiniteTimeAction*>& actions)
{
    float duration = 0;
    for (FiniteTimeAction* action : actions) duration = std::max(duration, action->getDuration());
    for (FiniteTimeAction* action : actions) {
        const float rest = duration - action->getDuration();
        _actions.emplace_back(rest > 0 ? Sequence::create(action, DelayTime::create(rest)) : action);
    }
    initWithDuration(duration);
}

Spawn* Spawn::reverse() const { return create(reversed(_actions)); }

void Spawn::update(float time)
{
    for (auto& action : _actions)
        if (_target) updateInner(*action, time);   // an action may stop them all
}

Repeat* Repeat::create(FiniteTimeAction* action, unsigned times)
{
    return action ? autoreleased<Repeat>(action, times) : nullptr;
}

Repeat::Repeat(FiniteTimeAction* action, unsigned times) : _times(times)
{
    _actions.emplace_back(action);
    initWithDuration(action->getDuration() * times);
}

void Repeat::startWithTarget(Node* target)
{
    CompositeAction::startWithTarget(target);
    _cycle = 0;
}

void Repeat::update(float time)
{
    const float now = time * _times;   // in cycles
    for (; now >= _cycle + 1.0f && _cycle + 1 < _times; ++_cycle) {
        const unsigned cycle = _cycle;
        updateInner(*getInnerAction(), 1);
        if (!_target || _cycle != cycle) return;   // the inner action has stopped or restarted this one
        if (_target->getActionManager()->isFinishing()) return;
        getInnerAction()->startWithTarget(_target);
    }
    if (_times) updateInner(*getInnerAction(), now - _cycle);
}

RepeatForever* RepeatForever::create(ActionInterval* action)
{
    return action ? autoreleased<RepeatForever>(action) : nullptr;
}

RepeatForever::RepeatForever(ActionInterval* action)
{
    _actions.emplace_back(action);
    initWithDuration(action->getDuration());
}

void RepeatForever::step(float dt)
{
    checkTarget(*getInnerAction());
    getInnerAction()->stepIfRunning(dt);
    ActionInterval& action = *getInnerAction();
    if (!_target || !action.isDone() || _target->getActionManager()->isFinishing()) return;
    // The remaining time belongs to the next cycle. If several cycles have passed at once, only the last one is
    // visible.
    const float excess = std::fmod(action.getElapsed() - action.getDuration(), action.getDuration());
    action.startWithTarget(_target);
    action.step(0);
    if (_target) getInnerAction()->stepIfRunning(excess);
}

TargetedAction* TargetedAction::create(Node* target, FiniteTimeAction* action)
{
    return target && action ? autoreleased<TargetedAction>(target, action) : nullptr;
}

TargetedAction::TargetedAction(Node* target, FiniteTimeAction* action) : _forcedTarget(target)
{
    _actions.emplace_back(action);
    initWithDuration(action->getDuration());
}
TargetedAction::~TargetedAction() = default;

TargetedAction* TargetedAction::clone() const { return autoreleased<TargetedAction>(*this); }

void TargetedAction::startWithTarget(Node* target)
{
    _innerTarget = _forcedTarget;
    // The inner action may be a copy of an action that leaves the x or y of another node to older actions.
    _actions.front()->visitMovements([](auto& movement) { return movement.setLead(), false; });
    CompositeAction::startWithTarget(target);
}

void TargetedAction::setForcedTarget(Node* target)
{
    if (target) _forcedTarget = target;
}

}
