#include "engine/2d/action/MotionAction.h"

#include "engine/2d/Node.h"
#include "engine/math/Curve.h"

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
    _start = _last = target->getPosition();
    _end = origin() + _destination;
    _shift = {};
}

void MotionAction::update(float time)
{
    _shift += _target->getPosition() - _last;
    _target->setPosition(positionAt(time) + _shift);
    _last = _target->getPosition();
}

// At both ends, nothing but the end itself is left of these sums.

Vec2 MotionAction::positionAt(float time) const { return _start * (1 - time) + _end * time; }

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

bool CardinalSplineTo::initWithDuration(float duration, const std::vector<Vec2>& points, float tension)
{
    _points = points;
    _tension = tension;
    return ActionInterval::initWithDuration(duration) && !points.empty();
}

CardinalSplineTo* CardinalSplineTo::reverse() const
{
    auto* back = clone();
    std::ranges::reverse(back->_points);
    if (_kind == by && !_points.empty())
        for (Vec2& point : back->_points) point -= _points.back();
    return back;
}

void CardinalSplineTo::updatePosition(const Vec2& point) { _target->setPosition(origin() + point); }

Vec2 CardinalSplineTo::positionAt(float time) const
{
    if (_points.empty()) return _start;
    const std::ptrdiff_t lastBegin = std::max<std::ptrdiff_t>(_points.size() - 2, 0);
    const float now = time * (_points.size() - 1);   // in segments
    const auto i = std::clamp(std::ptrdiff_t(now), std::ptrdiff_t(0), lastBegin);
    return origin() + ccCardinalSplineAt(pointAt(i - 1), pointAt(i), pointAt(i + 1), pointAt(i + 2), _tension, now - i);
}

const Vec2& CardinalSplineTo::pointAt(std::ptrdiff_t index) const
{
    return _points[std::clamp<std::ptrdiff_t>(index, 0, _points.size() - 1)];
}

}
