#include "engine/action/Shake3D.h"

#include "engine/2d/node/Node.h"

#include <cmath>
#include <numbers>

namespace cc {

void Shake3D::startWithTarget(Node* target)
{
    MotionAction::startWithTarget(target);
    _scale = {target->getScaleX(), target->getScaleY()};
    _growth = 1;
}

void Shake3D::update(float time)
{
    MotionAction::update(time);
    if (_zoom == 0) return;
    const Vec2 scale(_target->getScaleX(), _target->getScaleY());
    if (scale != _scale * _growth && _growth != 0) _scale = scale * (1 / _growth);
    _growth = 1 + _zoom * std::abs(swing(time));
    _target->setScale(_scale.x * _growth, _scale.y * _growth);
}

float Shake3D::swing(float time) const
{
    return time < 1 ? std::sin(2 * std::numbers::pi_v<float> * _times * time) : 0;
}

}
