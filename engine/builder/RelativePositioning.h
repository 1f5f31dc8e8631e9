// The editor stores positions and sizes relative to the parent, or to the resolution, so that a scene fits every
// screen.
#pragma once

#include "engine/math/Geometry.h"

namespace cc {
class Node;
}

namespace ccb {

enum class PositionType { BOTTOM_LEFT, TOP_LEFT, TOP_RIGHT, BOTTOM_RIGHT, PERCENT, MULTIPLY_RESOLUTION };
enum class SizeType { ABSOLUTE, PERCENT, INSET, HORIZONTAL_PERCENT, VERTICAL_PERCENT, MULTIPLY_RESOLUTION };
enum class ScaleType { ABSOLUTE, MULTIPLY_RESOLUTION };

/// The factor for the types MULTIPLY_RESOLUTION, in all scenes.
inline float resolutionScale = 1;

cc::Vec2 getAbsolutePosition(const cc::Vec2& point, PositionType type, const cc::Size& container);
cc::Size getAbsoluteSize(const cc::Size& size, SizeType type, const cc::Size& container);
float getScaleFactor(ScaleType type);
void setRelativeScale(cc::Node& node, const cc::Vec2& scale, ScaleType type = ScaleType::ABSOLUTE);

}
