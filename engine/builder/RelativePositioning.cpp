#include "engine/builder/RelativePositioning.h"

#include "engine/base/Log.h"
#include "engine/scene/node/Node.h"

#include <cmath>

namespace ccb {

using namespace cc;

namespace {

float percentOf(float percent, float whole) { return std::trunc(percent * whole / 100); }

}

Vec2 getAbsolutePosition(const Vec2& point, PositionType type, const Size& container)
{
    switch (type) {
    case PositionType::BOTTOM_LEFT: return point;
    case PositionType::TOP_LEFT: return {point.x, container.height - point.y};
    case PositionType::TOP_RIGHT: return {container.width - point.x, container.height - point.y};
    case PositionType::BOTTOM_RIGHT: return {container.width - point.x, point.y};
    case PositionType::PERCENT: return {percentOf(point.x, container.width), percentOf(point.y, container.height)};
    case PositionType::MULTIPLY_RESOLUTION: return point * resolutionScale;
    }
    return Vec2::ZERO;
}

Size getAbsoluteSize(const Size& size, SizeType type, const Size& container)
{
    const Size share(percentOf(size.width, container.width), percentOf(size.height, container.height));
    switch (type) {
    case SizeType::ABSOLUTE: return size;
    case SizeType::PERCENT: return share;
    case SizeType::INSET: return {container.width - size.width, container.height - size.height};
    case SizeType::HORIZONTAL_PERCENT: return {share.width, size.height};
    case SizeType::VERTICAL_PERCENT: return {size.width, share.height};
    case SizeType::MULTIPLY_RESOLUTION: return {size.width * resolutionScale, size.height * resolutionScale};
    }
    log("Unknown CCB type.");
    return size;
}

float getScaleFactor(ScaleType type) { return type == ScaleType::MULTIPLY_RESOLUTION ? resolutionScale : 1; }

void setRelativeScale(Node& node, const Vec2& scale, ScaleType type)
{
    node.setScaleX(scale.x * getScaleFactor(type));
    node.setScaleY(scale.y * getScaleFactor(type));
}

}
