#include "engine/physics/Hero.h"

#include "engine/physics/PhysicsContact.h"
#include "engine/physics/Touched.h"

#include <algorithm>
#include <vector>

namespace cc {

namespace {

cpFloat depthOf(const cpContactPointSet& contact)   // chipmunk's own has the wrong sign where it has swapped the shapes
{
    cpFloat depth = 0;
    for (const auto& point : std::span(contact.points, std::size_t(contact.count)))
        depth = std::max(depth, cpvdot(point.pointA - point.pointB, contact.normal));
    return depth;
}

/// Something near a hero that may be in his way.
struct Neighbour {
    cpShape &own, &shape;
    const bool isTouched, isReported;
    const cpContactPointSet now;   // where he stands

    /// Whether he can't go that deep into it. Where a listener may let him pass, such as a ledge or a door, that shows
    /// when he is there. And what has come over him, such as a saw or a lift, lets him out.
    bool stops(const cpContactPointSet& contact, cpVect sky) const
    {
        constexpr cpFloat near = 0.2;   // bodies at rest overlap by 0.1
        if (depthOf(contact) < near) return false;
        const bool isBelow = cpvdot(contact.normal, sky) < -steep;
        if (!isTouched && isReported && !isBelow) return false;
        // On a bridge that swings, the same plank may come from another side.
        const bool isAsDeep = depthOf(now) > depthOf(contact) - 0.01 && cpvdot(now.normal, contact.normal) > 0.9;
        return now.count == 0 || (isTouched && !isAsDeep);
    }
};
std::vector<Neighbour> neighbours;   // of the hero who walks; kept, so that a frame allocates nothing

}

bool Hero::is(const cpBody& body) { return body.i_inv == 0 && body.m_inv > 0 && cpvlength(downOf(body)) > 0; }

Hero::Hero(cpBody& body)
    : _body(body), _sky(-downOf(body)), _rising(cpvdot(body.v, _sky)), _flat(body.v - _sky * _rising)
{}

void Hero::walk(double seconds)
{
    const cpVect way = _flat * seconds;
    if (cpvlength(way) < 0.01) return;
    lookAround(seconds);
    const cpVect jump = _sky * (std::max(_rising, 0.0) * seconds);
    if (fits(jump + way)) return;
    const bool isPressing = _rising < 1 && isWall() && touches(*_obstacle);   // as hundreds may: they need no search
    const cpFloat free = isPressing ? 0 : freePart(jump, way);
    const bool isStopped = isWall();
    // Half of him has to fit onto it: round feet find room above the edge of a wall.
    if (isStep(way * free + cpvnormalize(way) * (sizeAlong(cpvperp(_sky)) / 2))) climb(seconds);
    else if (isStopped) _body.v = _flat * free + _sky * _rising;
}

void Hero::land()
{
    standOnTops();
    stepOntoEdges();
    liftOntoGround();
}

// ---- where he can go

/// Notes all that he can meet in a step, so that the world is searched but once.
void Hero::lookAround(cpFloat seconds)
{
    neighbours.clear();
    const cpFloat far = cpvlength(_body.v) * seconds + sizeAlong(_sky) + sizeAlong(cpvperp(_sky));
    for (cpShape* own = _body.shapeList; own; own = own->next) {
        struct Look {
            Hero& hero;
            cpShape& own;
        } look{*this, *own};
        const auto call = [](cpShape* shape, void* look) {
            static_cast<Look*>(look)->hero.notice(static_cast<Look*>(look)->own, *shape);
        };
        const auto [left, bottom, right, top] = own->bb;
        cpSpaceBBQuery(_body.space, {left - far, bottom - far, right + far, top + far}, own->filter, call, &look);
    }
}

/// Loose things he pushes, and climbs once they can't go on: planks of a bridge, a seesaw, rubble.
void Hero::notice(cpShape& own, cpShape& other)
{
    if (other.body == &_body) return;
    const bool isTouched = touches(other), isStill = other.body->m_inv == 0;
    if (!isStill && (!isTouched || cpvdot(other.body->v, _flat) > cpvlengthsq(_flat) / 4)) return;
    const PhysicsShape &a = ownerOf(own), &b = ownerOf(other);
    if (!isTouched && !collide(a, b)) return;
    const cpContactPointSet now =
        cpBBIntersects(own.bb, other.bb) ? cpShapesCollide(&own, &other) : cpContactPointSet();
    neighbours.push_back({own, other, isTouched, areReported(a, b), now});
}

bool Hero::touches(const cpShape& other) const
{
    bool isTouched = false;
    forEachTouched(_body, [&](const Touched& touched) { isTouched = isTouched || &touched.shape() == &other; });
    return isTouched;
}

/// Whether nothing is in his way there, that far from his place.
bool Hero::fits(cpVect way)
{
    _obstacle = nullptr;
    cpTransform there = _body.transform;
    there.tx += way.x;
    there.ty += way.y;
    const cpShape* moved = nullptr;
    for (const Neighbour& neighbour : neighbours) {
        if (&neighbour.own != moved) cpShapeUpdate(&neighbour.own, there);
        moved = &neighbour.own;
        if (!cpBBIntersects(moved->bb, neighbour.shape.bb)) continue;
        const cpContactPointSet contact = cpShapesCollide(moved, &neighbour.shape);
        if (!neighbour.stops(contact, _sky)) continue;
        _obstacle = &neighbour.shape;
        _normal = contact.normal;
        break;
    }
    for (cpShape* shape = _body.shapeList; shape; shape = shape->next) cpShapeCacheBB(shape);
    return !_obstacle;
}

/// How much of a way is free, from a place where he fits. If it isn't all, the obstacle is known afterwards.
cpFloat Hero::freePart(cpVect start, cpVect way)
{
    if (fits(start + way)) return 1;
    cpFloat near = 0, far = 1;
    const cpShape* obstacle = _obstacle;
    for (int i = 0; i < 7; ++i) {
        const cpFloat middle = (near + far) / 2;
        if (fits(start + way * middle)) near = middle;
        else {
            far = middle;
            obstacle = _obstacle;
        }
    }
    _obstacle = obstacle;
    return near;
}

/// Whether the obstacle is one that he can neither push nor run up.
bool Hero::isWall() const { return std::abs(cpvdot(_normal, _sky)) < steep && _obstacle->body->m_inv == 0; }

/// How far he has to rise to go that way.
cpFloat Hero::riseFor(cpVect way) { return cpvlength(_up) * (1 - freePart(way + _up, -_up)); }

/// Up to two thirds of his height above the ground that he comes from, as stairs have it. Who jumps or runs over a gap
/// gets onto what is a quarter of him higher, but not onto the wall of a hurdle, nor as he falls past an edge.
bool Hero::isStep(cpVect onto)
{
    const cpFloat height = sizeAlong(_sky), highest = height * 2 / 3;
    _up = _sky * (highest * freePart(cpvzero, _sky * highest));
    if (!fits(onto + _up)) return false;
    const cpFloat rise = riseFor(onto);
    const cpVect back = onto * -0.25;   // beside a hurdle, round feet would find it below them
    return !fits(_sky * (rise - highest - 1) + back) || (rise < height / 4 && -_rising < cpvlength(_flat));
}

/// Twice as fast as he runs, or he halts on low steps. Not by his velocity: that would throw him off the last one.
void Hero::climb(cpFloat seconds)
{
    const cpVect way = _flat * seconds;
    const cpFloat needed = riseFor(way), most = cpvlength(way) * 2, jump = std::max(_rising, 0.0);
    const cpFloat forward = needed > most ? freePart(_sky * most, way) : 1;   // in touch: listeners count hits
    _body.v = _flat * forward + _sky * jump;
    _body.v_bias = _body.v_bias + _sky * std::max(std::min(needed, most) / seconds - jump, 0.0);
    forEachTouched(_body, [&](const Touched& other) {   // or he would be stopped at it all the same
        if (cpvdot(other.outwards(), _flat) < 0) other.arbiter.count = 0;
    });
}

/// Without shapes that nothing can stop, such as those that look out for others.
cpFloat Hero::sizeAlong(cpVect axis) const
{
    cpFloat least = INFINITY, most = -INFINITY;
    for (const cpShape* shape = _body.shapeList; shape; shape = shape->next) {
        if (ownerOf(*shape).getCollisionBitmask() == 0) continue;
        least = std::min(least, -reach(*shape, -axis));
        most = std::max(most, reach(*shape, axis));
    }
    return std::max(most - least, 0.0);
}

// ---- what he stands on

/// Who has fallen far into two tiles, as on stairs, would be sent to the side by both, and through the floor.
void Hero::standOnTops()
{
    const auto feet = [&](const Touched& wall) { return -reach(wall.own(), -_sky); };
    const auto top = [&](const Touched& wall) { return reach(wall.shape(), _sky); };
    const auto isBeside = [&](const Touched& wall) {   // he only rubs against it, or has not come from above
        const cpFloat fallen = cpvdot(wall.body().v - _body.v, _sky) * _body.space->curr_dt;
        const cpContact& contact = *wall.arbiter.contacts;
        return top(wall) > feet(wall) + fallen ||
               cpvdot(wall.placeOf(contact) - wall.ownPlaceOf(contact), wall.outwards()) < 1;
    };
    bool isSentLeft = false, isSentRight = false;
    forEachWall(_body, [&](const Touched& wall) {
        if (std::abs(cpvdot(wall.outwards(), _sky)) >= steep) return;
        (cpvcross(wall.outwards(), _sky) > 0 ? isSentRight : isSentLeft) = true;
    });
    if (!isSentLeft || !isSentRight) return;
    forEachWall(_body, [&](const Touched& wall) {
        if (isBeside(wall)) return;
        cpArbiter& arbiter = wall.arbiter;
        arbiter.n = wall.isSecond ? -_sky : _sky;
        for (cpContact& contact : contactsOf(arbiter)) {
            cpVect &own = wall.isSecond ? contact.r1 : contact.r2, &other = wall.isSecond ? contact.r2 : contact.r1;
            own = own + _sky * (feet(wall) - cpvdot(_body.p + own, _sky));
            other = other + _sky * (top(wall) - cpvdot(wall.body().p + other, _sky));
            contact.bounce = cpvdot(arbiter.body_b->v - arbiter.body_a->v, arbiter.n) * arbiter.e;
        }
    });
}

/// Round feet that run against the edge of a step would be thrown, and at 400 points a second over the next wall.
void Hero::stepOntoEdges()
{
    forEachWall(_body, [&](const Touched& wall) {
        const cpVect up = wall.outwards(), place = wall.placeOf(*wall.arbiter.contacts);
        const bool isEdge = reach(wall.shape(), _sky) - cpvdot(place, _sky) < 0.5;   // and no slope
        if (cpvdot(up, _sky) > steep && isEdge && cpvdot(_flat, up) < 0) wall.arbiter.n = wall.isSecond ? -_sky : _sky;
    });
}

/// By no more than he has fallen in this step. Who bounces comes out by himself: lifted, he would bounce higher each
/// time, and a heap of such boxes would lose touch and fall into each other.
void Hero::liftOntoGround()
{
    cpVect way = cpvzero;
    forEachTouched(_body, [&](const Touched& ground) {
        const cpVect up = ground.outwards();
        if (cpvdot(up, _sky) < steep || ground.arbiter.e > 0) return;
        const cpFloat fallen = cpvdot(ground.body().v - _body.v, up) * _body.space->curr_dt;
        if (fallen <= 0) return;   // a listener has sent him up
        for (cpContact& contact : contactsOf(ground.arbiter)) {
            const cpVect place = ground.ownPlaceOf(contact) + way;
            const cpFloat depth = cpvdot(ground.placeOf(contact) - place, up) - _body.space->collisionSlop;
            way = way + up * std::min(depth, fallen);
            contact.bias = 0;
        }
    });
    cpBodySetPosition(&_body, cpBodyGetPosition(&_body) + way);
}

}
