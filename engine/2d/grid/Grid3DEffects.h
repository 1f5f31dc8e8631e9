#pragma once

#include "engine/2d/grid/GridEffect.h"

namespace cc {

// Effects on a grid whose cells stay connected.

/// Moves the window in waves, towards the viewer and back.
class Waves3D : public GridEffect<Waves3D, Swinging<Grid3DAction>> {
public:
    using GridEffect::GridEffect;

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;
};

/// Waves within the plane of the window. Its edges stay in place.
class Liquid : public GridEffect<Liquid, Swinging<Grid3DAction>> {
public:
    using GridEffect::GridEffect;

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;
};

/// Waves up and down, to the left and right, or both.
class Waves : public GridEffect<Waves, Swinging<Grid3DAction>> {
public:
    Waves(float duration, const Size& gridSize, unsigned waves, float amplitude, bool horizontal, bool vertical)
        : GridEffect(duration, gridSize, waves, amplitude), _horizontal(horizontal), _vertical(vertical)
    {}

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;

private:
    bool _horizontal, _vertical;
};

/// Circular waves around a point, towards the viewer and back. They become weaker towards the radius.
class Ripple3D : public GridEffect<Ripple3D, Centered<Swinging<Grid3DAction>>> {
public:
    Ripple3D(float duration, const Size& gridSize, const Vec2& position, float radius, unsigned waves, float amplitude)
        : GridEffect(duration, gridSize, position, waves, amplitude), _radius(radius)
    {}

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;

private:
    float _radius;
};

/// Rotates the window around a point, to and fro. Parts far from this point rotate less. The amplitude is in radians.
class Twirl : public GridEffect<Twirl, Centered<Swinging<Grid3DAction>>> {
public:
    Twirl(float duration, const Size& gridSize, const Vec2& position, unsigned swings, float amplitude)
        : GridEffect(duration, gridSize, position, swings, amplitude)
    {}

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;
};

/// Shows a part of the window as through a lens.
class Lens3D : public GridEffect<Lens3D, Centered<Grid3DAction>> {
public:
    Lens3D(float duration, const Size& gridSize, const Vec2& position, float radius)
        : GridEffect(duration, gridSize, position), _radius(radius)
    {}
    float getLensEffect() const { return _lensEffect; }   // strength of the lens; 0 for none
    void setLensEffect(float lensEffect) { _lensEffect = lensEffect; }
    void setConcave(bool concave) { _concave = concave; }   // a concave lens shows its content smaller

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;

private:
    float _radius, _lensEffect = 0.7f;
    bool _concave = false;
};

class Shaky3D : public GridEffect<Shaky3D, Shaking<Grid3DAction>> {
public:
    using GridEffect::GridEffect;

protected:
    Vec3 place(int, int, const Vec3& corner, float) override { return shaken(corner); }
};

/// Flips the window around its vertical axis.
class FlipX3D : public GridEffect<FlipX3D, Grid3DAction> {
public:
    explicit FlipX3D(float duration) : GridEffect(duration, Size(1, 1)) {}

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;
};

/// Flips the window around its horizontal axis.
class FlipY3D : public GridEffect<FlipY3D, FlipX3D> {
public:
    using GridEffect::GridEffect;

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;
};

/// Turns the window over like the page of a book, from the lower right corner to the left.
class PageTurn3D : public GridEffect<PageTurn3D, Grid3DAction> {
public:
    using GridEffect::GridEffect;

protected:
    Vec3 place(int x, int y, const Vec3& corner, float time) override;
};

}
