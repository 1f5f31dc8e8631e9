#include "engine/scene/action/ActionEase.h"

#include "engine/scene/node/Node.h"

#include <algorithm>
#include <cmath>

namespace cc {

bool ActionEase::initWithAction(ActionInterval* action)
{
    if (!action || !_actions.empty()) return false;
    _actions.emplace_back(action);
    return initWithDuration(action->getDuration());
}

float EaseRateAction::bendAs(Mode mode, float time) const
{
    if (time <= 0 || time >= 1) return time > 0;
    switch (mode) {
    case Mode::in: return std::pow(time, _parameter);
    case Mode::out: return std::pow(time, 1 / _parameter);
    case Mode::inOut:
        return time < 0.5f ? std::pow(2 * time, _parameter) / 2 : 1 - std::pow(2 - 2 * time, _parameter) / 2;
    }
    return time;
}

// The reverse of a curve f(t) is 1 - f(1 - t).

EaseBezierAction* EaseBezierAction::reverse() const
{
    auto* back = create(getInnerAction()->reverse());
    if (back)
        for (auto value = _values.rbegin(); value != _values.rend(); ++value) back->_values.push_back(1 - *value);
    return back;
}

EaseUnitBezierAction* EaseUnitBezierAction::reverse() const
{
    auto* back = create(getInnerAction()->reverse());
    if (back) back->setBezierParamer(1 - _control2.x, 1 - _control2.y, 1 - _control1.x, 1 - _control1.y);
    return back;
}

float EaseUnitBezierAction::bend(float time) const
{
    if (time <= 0 || time >= 1) return time > 0;
    // x increases with s if the control points are between the ends, so a bisection finds s.
    float low = 0, high = 1;
    for (int i = 0; i < 20; ++i) {
        const float s = (low + high) / 2;
        (tweenfunc::bezierAt(0, _control1.x, _control2.x, 1, s) < time ? low : high) = s;
    }
    return tweenfunc::bezierAt(0, _control1.y, _control2.y, 1, low);
}

EaseSuperUnitBezierAction* EaseSuperUnitBezierAction::reverse() const
{
    auto* back = create(getInnerAction()->reverse());
    if (back)
        for (const Key& key : _keys) back->addKey(1 - key.time, 1 - key.value, 1 - key.leaving, 1 - key.arriving);
    return back;
}

void EaseSuperUnitBezierAction::addKey(float time, float value, float arriving, float leaving)
{
    const auto next = std::ranges::upper_bound(_keys, time, {}, &Key::time);
    _keys.insert(next, {time, value, arriving, leaving});
}

float EaseSuperUnitBezierAction::bend(float time) const
{
    if (_keys.empty()) return time;
    const auto next = std::ranges::upper_bound(_keys, time, {}, &Key::time);
    if (next == _keys.begin()) return next->value;
    const Key& last = next[-1];
    if (next == _keys.end()) return last.value;
    return tweenfunc::bezierAt(
        last.value, last.leaving, next->arriving, next->value, (time - last.time) / (next->time - last.time));
}

}
