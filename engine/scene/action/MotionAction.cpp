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
}

void MotionAction::update(float time)
{
    const Vec2 before = Shake3D::getOwnPosition(*_target);
    _shift += before - _last;
    Shake3D::setOwnPosition(*_target, positionAt(time) + _shift);
    _last = Shake3D::getOwnPosition(*_target);
    _target->getActionManager()->hasMoved(_target, before, _last);
}

/// A weighted mean, because it is exact at the end.
Vec2 MotionAction::positionAt(float time) const { return _start * (1 - time) + _end * time; }

bool MoveTo::disturbs(const MoveTo& other) const
{
    const Vec2 path = _end - _start, otherPath = other._end - other._start;
    const auto isLong = [](float distance) { return std::fabs(distance) > 1; };   // not just a rounding error
    return (isLong(path.x) && isLong(otherPath.x)) || (isLong(path.y) && isLong(otherPath.y));
}

Vec2 JumpBy::positionAt(float time) const
{
    const float jump = time * _jumps, part = jump - std::floor(jump);
    return MotionAction::positionAt(time) + Vec2(0, _height * 4 * part * (1 - part));
}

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
