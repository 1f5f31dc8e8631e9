#include "engine/action/Shake3D.h"

#include "engine/2d/node/Node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace cc {

namespace {

Vec2 scaleOf(const Node& node) { return {node.getScaleX(), node.getScaleY()}; }

}

Shake3D::Sway Shake3D::of(const Node* node)
{
    const auto shakes = Running<Shake3D>::on(node);
    return shakes.empty() ? Sway() : shakes.front()->_rest->sway;
}

void Shake3D::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    _sway = {};
    const auto shakes = Running<Shake3D>::on(target);   // this one, too, if it starts anew
    _rest = shakes.empty() ? std::make_shared<Rest>(target->getPosition(), scaleOf(*target)) : shakes.front()->_rest;
    _running.begin(target, this);
}

void Shake3D::stop()
{
    if (_target) {
        // Where a script has put the node since the last step, it is to stay. One that drives it sideways may leave its
        // height to the shake.
        const Vec2 position = _target->getPosition(), scale = scaleOf(*_target);
        const Vec2 moved = position - _rest->shownPosition();
        const bool isScaled = scale != _rest->shownScale();
        _sway = {};
        show();
        if (moved.x != 0) _target->setPositionX(position.x);
        if (moved.y != 0) _target->setPositionY(position.y);
        if (isScaled) _target->setScale(scale.x, scale.y);
    }
    _running.end();
    ActionInterval::stop();
}

void Shake3D::update(float time)
{
    const float swing = time < 1 ? std::sin(2 * std::numbers::pi_v<float> * _times * time) : 0;
    constexpr float least = 1e-3f;   // scales are divided by it
    _sway = {_way * swing, std::max(1 + _zoom / 100 * std::abs(swing), least)};
    show();
}

void Shake3D::show()
{
    auto& [position, scale, sway] = *_rest;
    position += _target->getPosition() - _rest->shownPosition();   // by others
    if (const Vec2 now = scaleOf(*_target); now != _rest->shownScale()) scale = now * (1 / sway.growth);
    sway = {};
    for (const Shake3D* shake : Running<Shake3D>::on(_target)) {
        sway.way += shake->_sway.way;
        sway.growth *= shake->_sway.growth;
    }
    _target->setPosition(_rest->shownPosition());
    _target->setScale(_rest->shownScale().x, _rest->shownScale().y);
}

}
