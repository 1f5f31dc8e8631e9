#pragma once

#include "engine/scene/action/Action.h"

namespace cc {

/// Base class of actions that show the target as if a moving camera looked at its anchor point.
class ActionCamera : public ActionInterval {
public:
    ActionCamera* clone() const override { return autoreleased<ActionCamera>(*this); }
    ActionCamera* reverse() const override;   // the same movement backwards
    void update(float time) override { moveTo(_isReversed ? 1 - time : time); }

    const Vec3& getEye() const { return _eye; }
    void setEye(const Vec3& eye) { set(_eye, eye); }
    void setEye(float x, float y, float z) { setEye({x, y, z}); }
    const Vec3& getCenter() const { return _center; }
    void setCenter(const Vec3& center) { set(_center, center); }
    const Vec3& getUp() const { return _up; }
    void setUp(const Vec3& up) { set(_up, up); }

protected:
    virtual void moveTo(float /*time*/) {}

    /// The distance that a radius of 1 stands for; it is tiny, so that the node keeps its size.
    static constexpr float unit = floatEpsilon;

private:
    void set(Vec3& vector, const Vec3& value);

    Vec3 _eye{0, 0, unit}, _center, _up{0, 1, 0};
    bool _isReversed = false;
};

/// Moves the camera on a sphere around the centre. `angleZ` is the angle from the z axis, and `angleX` the angle around
/// it, both in degrees.
class OrbitCamera : public ActionCamera {
public:
    static OrbitCamera* create(float duration, float radius, float deltaRadius, float angleZ, float deltaAngleZ,
        float angleX, float deltaAngleX)
    {
        return autoreleased<OrbitCamera>(
            duration, Vec3(radius, angleZ, angleX), Vec3(deltaRadius, deltaAngleZ, deltaAngleX));
    }
    OrbitCamera(float duration, const Vec3& start, const Vec3& delta) : _start(start), _delta(delta)
    {
        initWithDuration(duration);
    }
    OrbitCamera* clone() const override { return autoreleased<OrbitCamera>(*this); }

    void sphericalRadius(float* radius, float* zenith, float* azimuth) const;   // returns the position of the camera

protected:
    void moveTo(float time) override;

private:
    Vec3 _start, _delta;   // each: distance from the centre, angle from the z axis, angle around the z axis
};

}
