#pragma once

#include "engine/2d/grid/GridAction.h"

#include <cmath>
#include <numbers>

namespace cc {

// Templates for effects. The constructors take the duration and the grid size first.

/// Gives an effect its functions `create` and `clone`.
template<class Self, class Base> class GridEffect : public Base {
public:
    using Base::Base;
    template<class... A> static Self* create(const A&... a) { return autoreleased<Self>(a...); }
    GridAction* clone() const override { return autoreleased<Self>(static_cast<const Self&>(*this)); }
};

/// An effect that swings to and fro. `swings` is the number of periods.
template<class Base> class Swinging : public Base {
public:
    Swinging(float duration, const Size& gridSize, unsigned swings, float amplitude)
        : Base(duration, gridSize), _swings(swings), _amplitude(amplitude)
    {}
    float getAmplitude() const { return _amplitude; }
    void setAmplitude(float amplitude) { _amplitude = amplitude; }
    /// A factor for the amplitude, for effects that grow or fade.
    float getAmplitudeRate() const { return _amplitudeRate; }
    void setAmplitudeRate(float rate) { _amplitudeRate = rate; }

protected:
    float swing(float time, float phase) const
    {
        return _amplitude * _amplitudeRate * std::sin(2 * std::numbers::pi_v<float> * _swings * time + phase);
    }

private:
    unsigned _swings;
    float _amplitude, _amplitudeRate = 1;
};

/// An effect with a centre, in the coordinates of the window.
template<class Base> class Centered : public Base {
public:
    template<class... More>
    Centered(float duration, const Size& gridSize, const Vec2& position, const More&... more)
        : Base(duration, gridSize, more...), _position(position)
    {}
    const Vec2& getPosition() const { return _position; }
    void setPosition(const Vec2& position) { _position = position; }

private:
    Vec2 _position;
};

/// Moves a corner by random distances, up to `range` points along each axis.
Vec3 shaken(const Vec3& corner, int range, bool shakesZ);

/// An effect with random movements.
template<class Base> class Shaking : public Base {
public:
    Shaking(float duration, const Size& gridSize, int range, bool shakesZ)
        : Base(duration, gridSize), _range(range), _shakesZ(shakesZ)
    {}

protected:
    Vec3 shaken(const Vec3& corner) const { return cc::shaken(corner, _range, _shakesZ); }

private:
    int _range;
    bool _shakesZ;
};

}
