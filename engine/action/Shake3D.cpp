#include "engine/action/Shake3D.h"

#include "engine/2d/node/Node.h"

#include <cmath>
#include <numbers>

namespace cc {

void Shake3D::startWithTarget(Node* target)
{
    MotionAction::startWithTarget(target);
    _startScaleX = target->getScaleX();
    _startScaleY = target->getScaleY();
}

void Shake3D::update(float time)
{
    MotionAction::update(time);
    const float growth = 1 + _zoom * std::abs(swing(time));
    _target->setScale(_startScaleX * growth, _startScaleY * growth);
}

float Shake3D::swing(float time) const
{
    return time < 1 ? std::sin(2 * std::numbers::pi_v<float> * _times * time) : 0;
}

}
