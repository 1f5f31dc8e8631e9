#include "engine/skeleton/spBone.h"

namespace sp {

void spBone::updateWorldTransform(bool flipX, bool flipY)
{
    const float signX = flipX ? -1 : 1, signY = flipY ? -1 : 1;
    const cc::Vec2 position = parent ? parent->toWorld({x, y}) : cc::Vec2(x * signX, y * signY);
    worldX = position.x;
    worldY = position.y;

    // Combine scales and angles separately, so that a stretched parent doesn't shear a rotated child.
    const bool scalesAlong = parent && data->inheritScale;
    worldScaleX = scalesAlong ? parent->worldScaleX * scaleX : scaleX;
    worldScaleY = scalesAlong ? parent->worldScaleY * scaleY : scaleY;
    worldRotation = parent && data->inheritRotation ? parent->worldRotation + rotation : rotation;

    const float radians = worldRotation * cc::degreesToRadians;
    const float cosine = std::cos(radians), sine = std::sin(radians);
    m00 = cosine * worldScaleX * signX;
    m01 = -sine * worldScaleY * signX;
    m10 = sine * worldScaleX * signY;
    m11 = cosine * worldScaleY * signY;
}

}
