#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Color.h"

namespace ccs {

/// Position, rotation, scale and colour of a bone or a skin, or the difference between two poses.
struct Pose {
    float x = 0, y = 0;
    int zOrder = 0;
    float skewX = 0, skewY = 0;   // the skew of each axis, in radians; skewX = -skewY is a clockwise rotation
    float scaleX = 1, scaleY = 1;
    float tweenRotate = 0;   // additional full turns during the interpolation to this pose
    bool colorUsed = false;
    int a = 255, r = 255, g = 255, b = 255;

    /// Sets this pose to the difference between two poses. With `limit`, takes the shorter rotation. Once colorUsed is
    /// set, it stays set, so that a tinted bone can return to white.
    void subtract(const Pose& from, const Pose& to, bool limit);
};

/// A pose that scripts can hold.
class BaseData : public cc::Ref, public Pose {
public:
    virtual void copy(const BaseData* other) { setPose(*other); }
    void setPose(const Pose& pose) { Pose::operator=(pose); }
    void setColor(const cc::Color4B& color);
    cc::Color4B getColor() const;
};

}
