#include "engine/scene/action/CompositeAction.h"

#include "engine/scene/node/Node.h"

#include <algorithm>

namespace cc {

bool CompositeAction::contains(const Action* action) const
{
    return action == this || std::ranges::any_of(_actions, [=](auto& inner) { return inner->contains(action); });
}

void CompositeAction::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    for (auto& action : _actions) action->startWithTarget(getInnerTarget());
}

void CompositeAction::stop()
{
    for (auto& action : _actions)
        if (action->getTarget() == getInnerTarget()) action->stop();   // a shared action may be running on another node
    ActionInterval::stop();
}

void CompositeAction::setInner(FiniteTimeAction* action)
{
    if (action && !action->contains(this)) _actions.front().replace(action, _target);
}

}
