#include "engine/scene/action/Action.h"

#include "engine/scene/node/Node.h"

#include <algorithm>

namespace cc {

Action::Action() = default;
Action::~Action() = default;
Action::Action(const Action&) : Action() {}

void Action::startWithTarget(Node* target) { _originalTarget = _target = target; }

void Action::stop() { _originalTarget = _target = nullptr; }

void Action::setTarget(Node* target) { _target = target; }
void Action::setOriginalTarget(Node* target) { _originalTarget = target; }

bool ActionInterval::initWithDuration(float duration)
{
    _duration = duration > 0 ? duration : floatEpsilon;
    return true;
}

void ActionInterval::startWithTarget(Node* target)
{
    FiniteTimeAction::startWithTarget(target);
    _elapsed = 0;
    _firstTick = true;
}

void ActionInterval::step(float dt)
{
    if (!_firstTick) _elapsed += dt;
    _firstTick = false;
    update(_elapsed < _duration ? std::max(0.0f, _elapsed / _duration) : 1);
}

}
