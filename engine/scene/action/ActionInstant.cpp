#include "engine/scene/action/ActionInstant.h"

#include "engine/scene/action/Shake3D.h"

namespace cc {

void ActionInstant::startWithTarget(Node* target)
{
    FiniteTimeAction::startWithTarget(target);
    _hasActed = false;
}

void ActionInstant::update(float)
{
    if (_hasActed) return;
    _hasActed = true;   // first, because a script that is called now may start this action again
    act();
}

void RemoveSelf::act()
{
    const RefPtr target(_target);
    target->removeFromParentAndCleanup(_cleanup);
}

void Place::act() { Shake3D::setOwnPosition(*_target, _position); }

CallFunc* CallFunc::create(std::function<void()> function)
{
    if (!function) return autoreleased<CallFunc>(nullptr);
    return autoreleased<CallFunc>([function = std::move(function)](Node*) { function(); });
}

void CallFunc::execute()
{
    if (_function) _function(_target);
}

CallFuncN* CallFuncN::create(std::function<void(Node*)> function)
{
    return autoreleased<CallFuncN>(std::move(function));
}

}
