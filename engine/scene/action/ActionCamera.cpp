#include "engine/scene/action/ActionCamera.h"

#include "engine/scene/node/Node.h"

#include <cmath>

namespace cc {

ActionCamera* ActionCamera::reverse() const
{
    auto* back = clone();
    back->_isReversed = !_isReversed;
    return back;
}

void ActionCamera::set(Vec3& vector, const Vec3& value)
{
    vector = value;
    if (!_target) return;
    const Vec2 anchor = _target->getAnchorPointInPoints();
    Mat4 look, toAnchor, fromAnchor;
    Mat4::createLookAt(_eye, _center, _up, &look);
    Mat4::createTranslation(anchor.x, anchor.y, 0, &toAnchor);
    Mat4::createTranslation(-anchor.x, -anchor.y, 0, &fromAnchor);
    const Mat4 transform = toAnchor * look * fromAnchor;
    _target->setAdditionalTransform(&transform);
}

void OrbitCamera::sphericalRadius(float* radius, float* zenith, float* azimuth) const
{
    Vec3 toEye;
    Vec3::subtract(getEye(), getCenter(), &toEye);
    *radius = toEye.length() / unit;
    *zenith = std::atan2(std::hypot(toEye.x, toEye.y), toEye.z) / degreesToRadians;
    *azimuth = std::atan2(toEye.y, toEye.x) / degreesToRadians;
}

void OrbitCamera::moveTo(float time)
{
    const float radius = unit * (_start.x + _delta.x * time);
    const float zenith = degreesToRadians * (_start.y + _delta.y * time);
    const float azimuth = degreesToRadians * (_start.z + _delta.z * time);
    const Vec3& center = getCenter();
    setEye(center.x + radius * std::sin(zenith) * std::cos(azimuth),
        center.y + radius * std::sin(zenith) * std::sin(azimuth), center.z + radius * std::cos(zenith));
}

}
