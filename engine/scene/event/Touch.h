#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

namespace cc {

/// One finger on the screen. Its id, from 0 to 4, is free for another touch after its end.
class Touch : public Ref {
public:
    static Touch* create()
    {
        return cc::create<Touch>([](Touch&) { return true; });
    }

    void setTouchInfo(int id, float x, float y);
    int getID() const { return _id; }
    void finish() { _isOver = true; }   // called after its last event was sent
    bool isOver() const { return _isOver; }

    // In design units from the upper left corner, as the view reports them.
    const Vec2& getLocationInView() const { return _point; }
    const Vec2& getPreviousLocationInView() const { return _previousPoint; }
    const Vec2& getStartLocationInView() const { return _startPoint; }

    // In design units from the lower left corner, like the positions of nodes.
    Vec2 getLocation() const;
    Vec2 getPreviousLocation() const;   // the upper left corner of the window when the touch begins
    Vec2 getStartLocation() const;
    Vec2 getDelta() const;

private:
    int _id = 0;
    bool _startPointCaptured = false;
    bool _isOver = false;
    Vec2 _startPoint, _point, _previousPoint;
};

}
