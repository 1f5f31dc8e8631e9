#include "engine/scene/action/Shake3D.h"

#include "engine/scene/node/Node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace cc {

namespace {

Vec2 scaleOf(const Node& node) { return {node.getScaleX(), node.getScaleY()}; }

}

Shake3D::Rest* Shake3D::restOf(const Node& node)
{
    const auto shakes = Running<Shake3D>::on(&node);
    return shakes.empty() ? nullptr : shakes.front()->_rest.get();
}

Vec2 Shake3D::getOwnPosition(const Node& node)
{
    const Rest* rest = restOf(node);
    return rest ? rest->position + (node.getPosition() - rest->shownPosition()) : node.getPosition();
}

Vec2 Shake3D::getOwnScale(const Node& node)
{
    const Rest* rest = restOf(node);
    const Vec2 scale = scaleOf(node);
    if (!rest) return scale;
    return scale == rest->shownScale() ? rest->scale : scale * (1 / rest->sway.growth);
}

void Shake3D::setOwnPosition(Node& node, const Vec2& position)
{
    Rest* rest = restOf(node);
    if (rest) rest->position = position;
    node.setPosition(rest ? rest->shownPosition() : position);
}

void Shake3D::setOwnScale(Node& node, const Vec2& scale)
{
    Rest* rest = restOf(node);
    if (rest) rest->scale = scale;
    const Vec2 shown = rest ? rest->shownScale() : scale;
    node.setScale(shown.x, shown.y);
}

void Shake3D::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    _sway = {};
    const auto shakes = Running<Shake3D>::on(target);   // includes this action if it is restarted
    _rest = shakes.empty() ? std::make_shared<Rest>(target->getPosition(), scaleOf(*target)) : shakes.front()->_rest;
    _running.begin(target, this);
}

void Shake3D::stop()
{
    if (const Rest* rest = _target ? restOf(*_target) : nullptr) {
        // Keep the position and the scale that a script has set since the last step. Check x and y separately, because
        // a script may move the node only sideways.
        const Vec2 position = _target->getPosition(), scale = scaleOf(*_target);
        const Vec2 moved = position - rest->shownPosition();
        const bool isScaled = scale != rest->shownScale();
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
    constexpr float minScale = 1e-3f;   // not 0, because scales are divided by it
    _sway = {_offset * swing, std::max(1 + _zoom / 100 * std::abs(swing), minScale)};
    show();
}

void Shake3D::show()
{
    Rest* rest = restOf(*_target);
    if (!rest) return;   // a script calls `update` for an action that isn't running
    const Vec2 position = getOwnPosition(*_target), scale = getOwnScale(*_target);
    rest->sway = {};
    for (const Shake3D* shake : Running<Shake3D>::on(_target)) {
        rest->sway.offset += shake->_sway.offset;
        rest->sway.growth *= shake->_sway.growth;
    }
    setOwnPosition(*_target, position);
    setOwnScale(*_target, scale);
}

}
