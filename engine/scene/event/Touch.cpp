#include "engine/scene/event/Touch.h"

#include "engine/math/View.h"

namespace cc {

void Touch::setTouchInfo(int id, float x, float y)
{
    _id = id;
    _previousPoint = std::exchange(_point, Vec2(x, y));
    if (!std::exchange(_startPointCaptured, true)) _startPoint = _point;
}

Vec2 Touch::getLocation() const { return View::toScene(_point); }
Vec2 Touch::getPreviousLocation() const { return View::toScene(_previousPoint); }
Vec2 Touch::getStartLocation() const { return View::toScene(_startPoint); }
Vec2 Touch::getDelta() const { return getLocation() - getPreviousLocation(); }

}
