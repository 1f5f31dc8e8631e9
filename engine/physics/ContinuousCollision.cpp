#include "engine/physics/ContinuousCollision.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/physics/Touched.h"

#include <algorithm>

namespace cc {

namespace {

/// The path of a shape in the next step, which ends at the first wall.
class Sweep {
public:
    Sweep(cpShape& own, cpVect path, cpFloat seconds)
        : _own(own),
          _path(path),
          _seconds(seconds),
          _from(cpTransformPoint(own.body->transform, own.massInfo.cog)),
          _to(_from + path + cpvperp(_from - own.body->p) * (sane(own.body->w) * seconds))
    {
        const cpFloat length = cpvdist(_from, _to);
        if (length < overlap / 2) return;   // saves bodies at rest the next query
        _radius = -cpShapePointQuery(&own, _from, nullptr);
        constexpr cpFloat slow = 240;   // points a second; the solver is exact enough for slower bodies
        if (_radius < overlap || length < std::min(_radius / 2, slow * seconds)) return;
        const cpBB area = cpBBMerge(cpBBNewForCircle(_from, _radius), cpBBNewForCircle(_to, _radius));
        forEachWallIn(*own.body->space, area, [this](const cpShape& wall) { test(wall); });
    }

    cpFloat getFreePart() const { return _free; }   // of the path, from 0 to 1
    cpVect getLostPath() const { return _lost; }    // of the body, from the first wall to the end

private:
    static constexpr cpFloat overlap = 0.2;   // with the wall, so that chipmunk finds the contact in the same step

    void test(const cpShape& wall);
    bool overlaps(const cpShape& wall, cpVect offset) const;
    bool isHeldBy(const cpShape& wall, cpVect path) const;

    cpShape& _own;
    const cpVect _path;   // of the body, without its rotation
    const cpFloat _seconds;
    const cpVect _from, _to;   // positions of the shape's centre
    cpFloat _radius = 0;       // of a circle within the shape
    cpFloat _free = 1;
    cpVect _lost = cpvzero;
};

void Sweep::test(const cpShape& wall)
{
    const cpBody& body = *wall.body;
    if (!collide(ownerOf(_own), ownerOf(wall))) return;
    // The game has already moved lifts and windmills. So begin at the position of the shape as seen from the wall.
    const cpVect moved = (body.v_bias + cpvperp(_from - body.p) * body.w_bias) * _seconds;
    // A script that scrolls the level has moved the shape as well.
    const cpVect start = _from + moved - (isAtRest(body) ? cpvzero : scrollOf(*_own.body));
    cpSegmentQueryInfo hit;
    if (!cpShapeSegmentQuery(&wall, start, _to, _radius - overlap, &hit)) return;
    // A contact listener may have let the shape into the wall, or the game has put it there.
    if (overlaps(wall, start - _from) && !isHeldBy(wall, _to - start)) return;
    if (hit.alpha < _free) {
        _free = hit.alpha;
        _lost = (_path - (start - _from)) * (1 - _free);   // without the rotation, or a hammer would leave its pin
    }
}

bool Sweep::overlaps(const cpShape& wall, cpVect offset) const
{
    moveBy(_own, offset);
    const bool result = cpShapesCollide(&_own, &wall).count > 0;
    cpShapeCacheBB(&_own);
    return result;
}

/// Whether the shape touches the wall, and the solver keeps it from entering.
bool Sweep::isHeldBy(const cpShape& wall, cpVect path) const
{
    constexpr cpFloat slant = 0.26;   // flatter paths, up to 15 degrees, lead along the wall
    bool isHeld = false;
    forEachWall(*_own.body, [&](const Touched& touched) {
        const bool isWall = &touched.own() == &_own && &touched.shape() == &wall;
        isHeld = isHeld || (isWall && cpvdot(touched.normal(), cpvnormalize(path)) < -slant);
    });
    return isHeld;
}

/// Ends the path of a body in the next step at the first wall.
void shortenPath(cpBody& body, cpFloat seconds)
{
    PhysicsBody& owner = ownerOf(body);
    // Games begin slow motion when a ball hits. It would jump if it made up for a step of the normal length then.
    const cpFloat delay = std::min(owner.getDelay(), seconds), time = seconds + delay;
    cpVect path = sane(body.v + body.v_bias) * time;
    cpFloat free = 1;
    for (cpShape* own = body.shapeList; own; own = own->next) {
        const Sweep sweep(*own, path, seconds);
        path = path - sweep.getLostPath();
        free *= sweep.getFreePart();
    }
    if (free == 1 && delay == 0) return;
    // It makes up for a delay only once. On a lift that sinks, the longer path would lead into the lift again and
    // again.
    owner.setDelay(delay > 0 ? 0 : (1 - free) * seconds);
    // Gravity acts only for the time in which the body moves. Otherwise it would bounce higher each time.
    if (owner.isGravityEnabled()) body.v = body.v + body.space->gravity * (delay - owner.getDelay());
    body.v_bias = path * (1 / seconds) - body.v;   // only lasts for this step
}

}

void preventTunnelling(cpSpace& space, double seconds)
{
    for (cpBody& body : each<cpBody>(*space.dynamicBodies))
        if (body.m_inv > 0) shortenPath(body, seconds);
}

}
