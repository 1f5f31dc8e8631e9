#include "engine/scene/action/Blink.h"

#include "engine/scene/node/Node.h"

#include <cmath>

namespace cc {

void Blink::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    _wasVisible = target->isVisible();
    _isBlinking = false;
    for (const Blink* other : Running<Blink>::on(target))
        if (other->_isBlinking) _wasVisible = other->_wasVisible;
    _running.begin(target, this);
}

void Blink::stop()
{
    if (_target && _isBlinking) _target->setVisible(_wasVisible);
    _running.end();
    ActionInterval::stop();
}

void Blink::update(float time)
{
    const float blink = time * _times;
    _isBlinking = time < 1;
    _target->setVisible(_isBlinking ? blink - std::floor(blink) >= 0.5f : _wasVisible);
}

}
