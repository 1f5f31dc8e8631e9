#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Color.h"

namespace ccs {

/// Where a bone or a picture stands and how it is tinted, or the difference between two such poses.
struct Pose {
    float x = 0, y = 0;
    int zOrder = 0;
    float skewX = 0, skewY = 0;   // of each axis, in radians; skewY = -skewX turns the whole clockwise
    float scaleX = 1, scaleY = 1;
    float tweenRotate = 0;   // whole turns that are added on the way to this pose
    bool colorUsed = false;
    int a = 255, r = 255, g = 255, b = 255;

    /// Becomes the way from one pose to another; with `limit` it turns the shorter way round. A difference that once
    /// had colour keeps it, so that a tinted bone finds back to white.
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
