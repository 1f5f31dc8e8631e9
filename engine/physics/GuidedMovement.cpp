#include "engine/physics/GuidedMovement.h"

#include "engine/scene/node/Scene.h"

#include <cmath>
#include <utility>

namespace cc {

void GuidedMovement::add(const Vec2& from, const Vec2& offset)
{
    if (_frames == 0 && !_goesOn) _start = from;
    _path += offset;
    _goesOn = true;
}

bool GuidedMovement::endFrame(const Scene& scene, const Vec2& gravity)
{
    if (std::exchange(_goesOn, false)) {
        ++_frames;
        return false;
    }
    if (_frames == 0) return false;   // the game doesn't move the body, as in most frames
    const auto [start, path, frames, goesOn, leadsThroughWall] = std::exchange(*this, {});
    const auto isVisible = [&](const Vec2& point) {
        return Rect({}, scene.getContentSize()).containsPoint(scene.convertToWorldSpace(point));
    };
    const bool isPlaced = frames == 1;                                             // at once behind the wall
    const bool endsAtItsHeight = std::abs(path.dot(gravity)) < gravity.length();   // to a point
    return leadsThroughWall && !isPlaced && endsAtItsHeight && isVisible(start) && isVisible(start + path);
}

}
