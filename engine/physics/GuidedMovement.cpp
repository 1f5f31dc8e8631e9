#include "engine/physics/GuidedMovement.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Touched.h"
#include "engine/scene/node/Scene.h"

#include <algorithm>
#include <utility>

namespace cc {

bool GuidedMovement::endsAsMistake(cpBody& body)
{
    const cpVect offset = ownerOf(body).getMotion().getStepOffset(), before = body.p - offset;
    const bool isMoved = !cpveql(offset, cpvzero);
    if (!isMoved && !_start) return false;   // as in most frames
    const auto isEntered = [&](const Touched& wall) {
        cpSegmentQueryInfo hit;
        return cpShapeSegmentQuery(&wall.shape(), before, body.p, 0, &hit) && hit.alpha > 0 &&
               !ownerOf(wall.body()).getMotion().isMoving();
    };
    if (exceedsSize(body, {offset})) *this = {};   // for example, a dead hero begins again
    else if (isMoved) {
        if (!_start) _start = before;   // the first movement may put the body behind a wall on purpose
        else _leadsThroughWall |= std::ranges::any_of(wallsOf(body), isEntered);
        _path = _path + offset;
        return false;
    }
    const auto [start, path, leadsThroughWall] = std::exchange(*this, {});
    if (!leadsThroughWall) return false;
    const Scene& scene = ownerOf(body).getWorld()->getScene();
    const auto isVisible = [&](cpVect point) {
        return Rect({}, scene.getContentSize()).containsPoint(scene.convertToWorldSpace(fromChipmunk(point)));
    };
    const cpVect down = downOf(body);
    const bool endsAtItsHeight = std::abs(cpvdot(path, down)) < cpvlength(down);   // to a point
    return endsAtItsHeight && isVisible(*start) && isVisible(*start + path);
}

}
