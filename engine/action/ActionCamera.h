#pragma once

#include "engine/action/Action.h"

namespace cc {

/// Shows its target as if a camera looked at its anchor point from elsewhere.
class ActionCamera : public ActionInterval {
public:
    ActionCamera* clone() const override { return autoreleased<ActionCamera>(*this); }
    ActionCamera* reverse() const override;   // the same, back in time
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

    static constexpr float unit = floatEpsilon;   // of distance from the centre: the node keeps its size

private:
    void set(Vec3& vector, const Vec3& value);

    Vec3 _eye{0, 0, unit}, _center, _up{0, 1, 0};
    bool _isReversed = false;
};

/// Moves the camera on a sphere around the centre. The angles are in degrees: from the z axis, and around it.
class OrbitCamera : public ActionCamera {
public:
    static OrbitCamera* create(float duration, float radius, float deltaRadius, float angleZ, float deltaAngleZ,
        float angleX, float deltaAngleX)
    {
        return autoreleased<OrbitCamera>(
            duration, Vec3(radius, angleZ, angleX), Vec3(deltaRadius, deltaAngleZ, deltaAngleX));
    }
    OrbitCamera(float duration, const Vec3& start, const Vec3& way) : _start(start), _way(way)
    {
        initWithDuration(duration);
    }
    OrbitCamera* clone() const override { return autoreleased<OrbitCamera>(*this); }

    void sphericalRadius(float* radius, float* zenith, float* azimuth) const;   // where the eye is

protected:
    void moveTo(float time) override;

private:
    Vec3 _start, _way;   // distance from the centre, angle from the z axis and around it
};

}
