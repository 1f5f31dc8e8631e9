#pragma once

#include "engine/math/Vec.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace cc {

/// The speed that a finger gives to what it lets go. Its last moments count: one that rests first gives none, but may leave
/// a little later than it stops, and a last step that is tiny takes only a part of it.
class Momentum {
public:
    explicit Momentum(float frame) : _frame(frame), _moment(3 * frame) {}   // how long one takes, in any unit

    void start(float now)
    {
        _speed = Vec2::ZERO;
        _time = now;
        _hasMoved = false;
    }
    void move(const Vec2& way, float now)
    {
        const float time = std::max(now - std::exchange(_time, now), _frame);   // it reports one move a frame
        const Vec2 speed = way * (1 / std::min(time, _moment));                 // before that, it has rested
        _speed = std::exchange(_hasMoved, true) ? speed + (_speed - speed) * getRest(time) : speed;
    }
    Vec2 getSpeed(float now) const { return _speed * getRest(std::max(now - _time - _moment, 0.0f)); }

private:
    /// What remains of a speed after some time.
    float getRest(float time) const { return std::exp(-time / (2.5f * _frame)); }

    float _frame, _moment, _time = 0;
    bool _hasMoved = false;
    Vec2 _speed;
};

}
