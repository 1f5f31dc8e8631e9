#pragma once

#include "engine/math/Vec.h"

#include <algorithm>
#include <cmath>

namespace cc {

/// Measures the speed of a touch, so that a list can go on with it by inertia. The speed is an average in which the
/// latest moves count most. It is 0 if the touch has rested before its end. A short rest doesn't matter, because
/// fingers are lifted a little later than they stop.
class Momentum {
public:
    explicit Momentum(float frame) : _frame(frame), _moment(3 * frame) {}   // duration of a frame, in any unit of time

    void start(float now)
    {
        _speed = Vec2::ZERO;
        _time = now;
        _hasMoved = false;
    }
    void move(const Vec2& offset, float now)
    {
        // Moves are at least one frame apart, because a touch reports only one in each frame.
        const float time = std::max(now - _time, _frame);
        // After a longer time, the touch has rested first, so the move itself took only a moment.
        const Vec2 speed = offset * (1 / std::min(time, _moment));
        _speed = _hasMoved ? speed + (_speed - speed) * getRest(time) : speed;
        _time = now;
        _hasMoved = true;
    }
    Vec2 getSpeed(float now) const { return _speed * getRest(std::max(now - _time - _moment, 0.0f)); }

private:
    /// The weight of a speed after some time, from 1 to 0.
    float getRest(float time) const { return std::exp(-time / (2.5f * _frame)); }

    float _frame, _moment, _time = 0;
    bool _hasMoved = false;
    Vec2 _speed;
};

}
