#include "engine/scene/event/Touch.h"

#include "engine/math/View.h"

namespace cc {

void Touch::setTouchInfo(int id, float x, float y)
{
    _id = id;
    _previousPoint = _point;
    _point = {x, y};
    if (!_startPointCaptured) _startPoint = _point;
    _startPointCaptured = true;
}

Vec2 Touch::getLocation() const { return View::toScene(_point); }
Vec2 Touch::getPreviousLocation() const { return View::toScene(_previousPoint); }
Vec2 Touch::getStartLocation() const { return View::toScene(_startPoint); }
Vec2 Touch::getDelta() const { return getLocation() - getPreviousLocation(); }

}
