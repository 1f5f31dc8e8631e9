#include "engine/event/Touch.h"

#include "engine/director/Director.h"

namespace cc {

void Touch::setTouchInfo(int id, float x, float y)
{
    _id = id;
    _previousPoint = std::exchange(_point, Vec2(x, y));
    if (!std::exchange(_startPointCaptured, true)) _startPoint = _point;
}

Vec2 Touch::getLocation() const { return Director::getInstance()->convertToGL(_point); }
Vec2 Touch::getPreviousLocation() const { return Director::getInstance()->convertToGL(_previousPoint); }
Vec2 Touch::getStartLocation() const { return Director::getInstance()->convertToGL(_startPoint); }
Vec2 Touch::getDelta() const { return getLocation() - getPreviousLocation(); }

}
