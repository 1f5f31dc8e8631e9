#include "engine/scene/action/PointArray.h"

#include <algorithm>

namespace cc {

PointArray* PointArray::create(std::ptrdiff_t capacity)
{
    auto* array = autoreleased<PointArray>();
    array->_points.reserve(std::max<std::ptrdiff_t>(capacity, 0));
    return array;
}

Vec2 PointArray::getControlPointAtIndex(std::ptrdiff_t index) const
{
    return _points[std::clamp<std::ptrdiff_t>(index, 0, count() - 1)];
}

}
