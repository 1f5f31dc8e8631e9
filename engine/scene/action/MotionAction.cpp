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
    _x = {_x.lead};
    _y = {_y.lead};
    _progress = 0;
    _hasStepped = false;
}

void MotionAction::update(float time)
{
    ActionManager& manager = *_target->getActionManager();
    const Vec2 before = Shake3D::getOwnPosition(*_target), next = positionAt(time);
    const auto move = [&](float Vec2::*axis, Track& track) {
        auto& [lead, isInterrupted, shift, detour] = track;
        const bool isLedByOlder = _kind == to && lead == Lead::never;
        const bool isLedByNewer =
            _kind == to && !isLedByOlder && manager.isLedByNewer(_target, axis) && getExtent(_start).*axis > 1;
        if (isInterrupted || isLedByNewer)   // another action has led the node away from the path
            detour = (before.*axis - positionAt(_progress).*axis - shift) / (1 - _progress);
        else shift += before.*axis - _last.*axis;
        // canReturnFrom doesn't apply to an action that has just started, or it might never reach its point.
        isInterrupted = isLedByNewer || (isInterrupted && _hasStepped && !canReturnFrom(before));
        return isInterrupted || isLedByOlder ? before.*axis : next.*axis + shift + detour * (1 - time);
    };
    const float x = move(&Vec2::x, _x), y = move(&Vec2::y, _y);
    _progress = time;
    _hasStepped = true;
    Shake3D::setOwnPosition(*_target, {x, y});
    _last = Shake3D::getOwnPosition(*_target);
    manager.hasMoved(_target, before, _last);
}

Vec2 MotionAction::getExtent(const Vec2& start) const
{
    const Vec2 end = positionAt(1), offset = end - (_kind == by ? _start : start);
    // A curve may end where it began. So also compare a point on it with a straight line: not the middle, where several
    // jumps often touch the ground.
    const Vec2 bend = positionAt(0.37f) - (_start * 0.63f + end * 0.37f);
    return {std::fabs(offset.x) + std::fabs(bend.x), std::fabs(offset.y) + std::fabs(bend.y)};
}

bool MotionAction::takesOver(const Node* node, float Vec2::*axis)
{
    Track& track = axis == &Vec2::x ? _x : _y;
    if (_kind == by || _target != node || track.lead == Lead::never) return false;
    if (track.lead == Lead::whileMoving && getExtent(_start).*axis <= 1) return false;
    // The first step of this action doesn't move the node. If the older one didn't either, a snake that gets a MoveTo
    // for each square would stop at all of them for a frame.
    if (!_hasStepped) track.isInterrupted = true;
    return _hasStepped;
}

/// A weighted mean, because it is exact at the end.
Vec2 MotionAction::positionAt(float time) const { return _start * (1 - time) + (origin() + _destination) * time; }

/// False if the node would have to hurry: a button that has nearly arrived doesn't return after another action has led
/// it out of the screen again.
bool MotionAction::canReturnFrom(const Vec2& position) const
{
    const Vec2 detour = position - positionAt(_progress) - Vec2(_x.shift, _y.shift);
    return detour.length() < 3 * std::fabs(1 - _progress) * getExtent(_start).length();
}

Vec2 JumpBy::positionAt(float time) const
{
    const float jump = time * _jumps, part = jump - std::floor(jump);
    return MotionAction::positionAt(time) + Vec2(0, _height * 4 * part * (1 - part));
}

Vec2 BezierBy::positionAt(float time) const
{
    return cubicBezierAt(_start, origin() + _control1, origin() + _control2, origin() + _destination, time);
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
