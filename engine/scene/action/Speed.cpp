#include "engine/scene/action/Speed.h"

namespace cc {

Speed* Speed::create(ActionInterval* action, float speed)
{
    return action ? autoreleased<Speed>(action, speed) : nullptr;
}

void Speed::startWithTarget(Node* target)
{
    Action::startWithTarget(target);
    _innerAction->startWithTarget(target);
}

void Speed::stop()
{
    _innerAction->stop();
    Action::stop();
}

}
