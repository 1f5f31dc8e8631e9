#include "engine/scene/action/MotionAction.h"

#include "engine/math/Curve.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/Shake3D.h"
#include "engine/scene/node/Node.h"

#include <algorithm>
#include <cmath>

namespace cc {

MotionAction* MotionAction::reverse() const
{
    if (_kind == to) return nullptr;
    auto* back = clone();
    back->turnRound();
    return back;
}

void MotionAction::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    _start = _last = Shake3D::getOwnPosition(*target);
    _end = origin() + _destination;
    _shift = {};
    _detour = {};
    _progress = 0;
    _hasStepped = _isInterrupted = _hasGivenUp = false;
}

void MotionAction::update(float time)
{
    ActionManager& manager = *_target->getActionManager();
    const Vec2 before = Shake3D::getOwnPosition(*_target);
    if (_isInterrupted) {
        _detour = (before - positionAt(_progress) - _shift) * (1 / (1 - _progress));
        _hasGivenUp = _progress > 0 && !goesOnFrom(before);   // an action that has just started always goes on
    } else {
        _shift += before - _last;
    }
    _progress = time;
    _hasStepped = true;
    // Some games start a MoveTo in each frame. An action that doesn't move the node needn't search for others.
    _isInterrupted = _kind == to && getExtent() != Vec2::ZERO && manager.isInterrupted(*this);
    if (!_isInterrupted && !_hasGivenUp)
        Shake3D::setOwnPosition(*_target, positionAt(time) + _shift + _detour * (1 - time));
    _last = Shake3D::getOwnPosition(*_target);
    manager.hasMoved(_target, before, _last);
}

bool MotionAction::interrupts(const MotionAction& older)
{
    if (_kind == by || _target != older._target) return false;
    const auto isLong = [](float distance) { return std::fabs(distance) > 1; };   // not just a rounding error
    const auto disturbs = [&](float Vec2::*axis) {
        return isLong(getExtent().*axis) && (isLong(older.getExtent().*axis) || isLong(older._detour.*axis));
    };
    if (!disturbs(&Vec2::x) && !disturbs(&Vec2::y)) return false;
    // The first step of this action doesn't move the node. If the older one didn't either, a snake that gets a MoveTo
    // for each square would stop at all of them for a frame.
    if (!_hasStepped) _isInterrupted = true;
    return _hasStepped;
}

bool MotionAction::goesOnFrom(const Vec2& position) const
{
    const Vec2 end = positionAt(1), path = end - _start;
    // A button that has nearly arrived doesn't return after another action has led it out of the screen again.
    const bool isNear = _detour.length() <= 3 * path.length();
    // A tile on a grid that has reached its column, and then another row, stays there.
    const bool isThere = std::fabs((end - position).dot(path)) < path.length();   // within a point
    return isNear && !isThere;
}

/// A weighted mean, because it is exact at the end.
Vec2 MotionAction::positionAt(float time) const { return _start * (1 - time) + _end * time; }

Vec2 JumpBy::positionAt(float time) const
{
    const float jump = time * _jumps, part = jump - std::floor(jump);
    return MotionAction::positionAt(time) + Vec2(0, _height * 4 * part * (1 - part));
}

Vec2 JumpBy::getExtent() const { return {_end.x - _start.x, std::fabs(_end.y - _start.y) + std::fabs(_height)}; }

Vec2 BezierBy::positionAt(float time) const
{
    return cubicBezierAt(_start, origin() + _control1, origin() + _control2, _end, time);
}

void BezierBy::turnRound()
{
    std::swap(_control1, _control2);
    _control1 -= _destination;
    _control2 -= _destination;
    MotionAction::turnRound();
}

bool CardinalSplineTo::initWithDuration(float duration, PointArray* points, float tension)
{
    _points = points;
    _tension = tension;
    return ActionInterval::initWithDuration(duration);
}

CardinalSplineTo* CardinalSplineTo::reverse() const
{
    if (!hasPoints()) return nullptr;
    const auto& points = _points->getControlPoints();
    const Vec2 newOrigin = _kind == by ? points.back() : Vec2::ZERO;
    auto* back = clone();
    back->_points = PointArray::create(_points->count());
    for (auto point = points.rbegin(); point != points.rend(); ++point)
        back->_points->addControlPoint(*point - newOrigin);
    return back;
}

void CardinalSplineTo::startWithTarget(Node* target)
{
    if (hasPoints()) MotionAction::startWithTarget(target);
}

void CardinalSplineTo::updatePosition(const Vec2& point) { Shake3D::setOwnPosition(*_target, origin() + point); }

Vec2 CardinalSplineTo::positionAt(float time) const
{
    if (!hasPoints()) return _start;   // a script has removed the points
    const std::ptrdiff_t segments = _points->count() - 1;
    const float now = time * segments;
    const auto i = std::max<std::ptrdiff_t>(0, std::fmin(std::fmax(now, 0), segments - 1));
    const auto point = [&](int ahead) { return _points->getControlPointAtIndex(i + ahead); };
    return origin() + ccCardinalSplineAt(point(-1), point(0), point(1), point(2), _tension, now - i);
}

}
