#pragma once

#include "engine/scene/action/Action.h"

namespace cc {

/// Runs another action faster or slower.
class Speed : public Action {
public:
    static Speed* create(ActionInterval* action, float speed);   // null without an action

    Speed(ActionInterval* action, float speed) : _innerAction(action), _speed(speed) {}

    Speed* clone() const override { return autoreleased<Speed>(*this); }
    Speed* reverse() const override { return create(_innerAction->reverse(), _speed); }
    void startWithTarget(Node* target) override;
    void stop() override;
    bool isDone() const override { return !_innerAction->getTarget() || _innerAction->isDone(); }
    void step(float dt) override { _innerAction->stepIfRunning(dt * _speed); }
    bool visitMovements(const MovementVisitor& visit) override { return _innerAction->visitMovements(visit); }

    ActionInterval* getInnerAction() const { return _innerAction; }
    void setInnerAction(ActionInterval* action) { _innerAction.replace(action, _target); }
    float getSpeed() const { return _speed; }
    void setSpeed(float speed) { _speed = speed; }

private:
    InnerAction<ActionInterval> _innerAction;
    float _speed;
};

}
