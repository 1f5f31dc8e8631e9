#include "engine/scene/action/CompositeAction.h"

#include "engine/base/Complaint.h"
#include "engine/scene/action/Sequence.h"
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

bool CompositeAction::visitMovements(const MovementVisitor& visit)
{
    return std::ranges::any_of(_actions, [&](auto& inner) { return inner->visitMovements(visit); });
}

void CompositeAction::checkTarget(const FiniteTimeAction& inner) const
{
    const bool isTaken = inner.getTarget() && inner.getTarget() != getInnerTarget();
    if (isTaken && !dynamic_cast<const DelayTime*>(&inner))   // nodes can share a delay, which changes none of them
        complain("ActionManager: an action in the sequences of several nodes only runs on the last one; "
                 "give each node a clone()");
}

void CompositeAction::setInner(FiniteTimeAction* action)
{
    if (action && !action->contains(this)) _actions.front().replace(action, _target);
}

}
