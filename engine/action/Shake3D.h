#pragma once

#include "engine/action/MotionAction.h"

namespace cc {

/// Swings its target by (dx, dy) to one side and the other, so many times, and lets it grow by some percent at each
/// turn. Whatever else scales it meanwhile counts, too.
class Shake3D : public MotionAction {
public:
    static Shake3D* create(float duration, float dx, float dy, float zoom, int times)
    {
        return autoreleased<Shake3D>(duration, Vec2(dx, dy), zoom, times);
    }
    Shake3D(float duration, const Vec2& way, float zoom, int times)
        : MotionAction(by, duration, way), _zoom(zoom / 100), _times(times)
    {}
    Shake3D* clone() const override { return autoreleased<Shake3D>(*this); }
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    Vec2 positionAt(float time) const override { return _start + _destination * swing(time); }

private:
    float swing(float time) const;

    float _zoom;
    int _times;
    Vec2 _scale;   // without its own growth
    float _growth = 1;
};

}
