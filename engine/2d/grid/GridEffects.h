#pragma once

#include "engine/2d/grid/GridAction.h"

namespace cc {

// Effects on the corners of a grid. Distances are in points.

/// An effect that swings to and fro.
template<class Base> class Swinging : public Base {
public:
    template<class... A>
    Swinging(unsigned swings, float amplitude, const A&... base) : Base(base...), _swings(swings), _amplitude(amplitude)
    {}
    float getAmplitude() const { return _amplitude; }
    void setAmplitude(float amplitude) { _amplitude = amplitude; }
    float getAmplitudeRate() const { return _amplitudeRate; }   // how much of it counts, for effects that grow or calm
    void setAmplitudeRate(float rate) { _amplitudeRate = rate; }

protected:
    float swing(float time, float phase = 0) const;   // the phase is in radians

private:
    unsigned _swings;
    float _amplitude, _amplitudeRate = 1;
};

/// An effect around a point of the window.
template<class Base> class Centered : public Base {
public:
    template<class... A> explicit Centered(const Vec2& position, const A&... base) : Base(base...), _position(position)
    {}
    const Vec2& getPosition() const { return _position; }
    void setPosition(const Vec2& position) { _position = position; }

protected:
    Vec2 fromCenter(const Vec3& corner) const { return Vec2(corner.x, corner.y) - _position; }

private:
    Vec2 _position;
};

/// Waves that come towards the eye.
class Waves3D : public Swinging<Grid3DAction> {
public:
    static Waves3D* create(float duration, const Size& gridSize, unsigned waves, float amplitude)
    {
        return autoreleased<Waves3D>(waves, amplitude, duration, gridSize);
    }
    using Swinging::Swinging;
    Waves3D* clone() const override { return autoreleased<Waves3D>(*this); }

protected:
    Vec3 place(int x, int y, const Vec3& original, float time) override;
};
