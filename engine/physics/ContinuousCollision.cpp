#include "engine/physics/ContinuousCollision.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/Touched.h"

#include <algorithm>

namespace cc {

namespace {

/// Ends the path of a body in the next step where one of its shapes reaches the first wall. Returns the free part of
/// the path, from 0 to 1.
cpFloat endAtWall(cpVect& path, cpShape& own)
{
    constexpr cpFloat overlap = 0.2;   // with the wall, so that chipmunk finds the contact in the same step
    constexpr cpFloat slow = 240;      // points a second; the solver is exact enough for slower bodies
    const cpFloat length = cpvlength(path), seconds = own.space->curr_dt;
    if (length < overlap / 2) return 1;   // saves bodies at rest the next query
    const cpVect from = cpTransformPoint(own.body->transform, own.massInfo.cog);
    const cpFloat radius = -cpShapePointQuery(&own, from, nullptr);   // of a circle within the shape
    if (radius < overlap || length < std::min(radius / 2, slow * seconds)) return 1;
    const cpBB area = cpBBMerge(cpBBNewForCircle(from, radius), cpBBNewForCircle(from + path, radius));
    cpFloat free = 1;
    cpVect lost = cpvzero;
    for (const cpShape* wall : wallsIn(area, own)) {
        const cpBody& body = *wall->body;
        // The path as seen from the wall. A dynamic wall is a platform with infinite mass.
        cpVect start{}, end = path;
        if (ownerOf(body).isDynamic()) end = path - body.v * seconds;
        else {
            // The game has already moved lifts and windmills. A script that scrolls the level has moved the shape, too.
            start = (body.v_bias + cpvperp(from - body.p) * body.w_bias) * seconds;
            if (ownerOf(body).getMotion().isMoving()) start = start - ownerOf(*own.body).getMotion().getScroll();
        }
        cpSegmentQueryInfo hit;
        if (!cpShapeSegmentQuery(wall, from + start, from + end, radius - overlap, &hit) || hit.alpha >= free) continue;
        // A contact listener may have let the shape into the wall, or the game has put it there.
        if (!cpveql(overlapOf(own, *wall, start), cpvzero)) continue;
        free = hit.alpha;
        lost = (end - start) * (1 - free);
    }
    path = path - lost;
    return free;
}

}

void ContinuousCollision::beginStep(int index, int usualSteps)
{
    if (_isNew && index < usualSteps) moveInNextStep(*_body, _body->v * (index == 0 ? usualSteps - 1 : -1));
}

void ContinuousCollision::preventTunnelling(double restOfFrame)
{
    if (_body->m_inv == 0) return;
    // The body makes up for its delay, or a shot that waits in each frame would fall behind. But games begin slow
    // motion when a ball hits. The ball would jump if it made up for a frame of the normal length then.
    const cpFloat seconds = _body->space->curr_dt, delay = _delay;
    const cpFloat time = _isWaiting ? 0 : seconds + std::min(delay, restOfFrame);
    cpVect path = sane(_body->v + _body->v_bias) * time;
    cpFloat free = 1;
    for (cpShape* own = _body->shapeList; own; own = own->next) free *= endAtWall(path, *own);
    if (free == 1 && time == seconds) return;
    // The body makes up for a delay at a wall only once. On a lift that sinks, the longer path would lead into the lift
    // again and again.
    if (free == 1) _delay = delay + seconds - time;
    else _delay = delay > 0 ? 0 : (1 - free) * seconds;
    // Gravity acts only for the time in which the body moves. Otherwise it would bounce higher each time.
    if (ownerOf(*_body).isGravityEnabled()) _body->v = _body->v + _body->space->gravity * (delay - _delay);
    _body->v_bias = path * (1 / seconds) - _body->v;   // only lasts for this step
}

}
