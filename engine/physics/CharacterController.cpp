#include "engine/physics/CharacterController.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/physics/Touched.h"

#include <algorithm>
#include <vector>

namespace cc {

namespace {

/// How deep two shapes overlap, as a vector from the first to the second.
cpVect penetrationOf(const cpShape& a, const cpShape& b)
{
    if (!cpBBIntersects(a.bb, b.bb)) return cpvzero;
    const cpContactPointSet contact = cpShapesCollide(&a, &b);
    cpFloat depth = 0;   // chipmunk's own distance has the wrong sign if it has swapped the shapes
    for (const auto& point : std::span(contact.points, std::size_t(contact.count)))
        depth = std::max(depth, cpvdot(point.pointA - point.pointB, contact.normal));
    return contact.normal * depth;
}

/// A shape that may stop one of the character's own shapes.
struct Obstacle {
    const cpShape &own, &shape;
    const bool isUndecided;     // a contact listener decides when the two touch
    const cpVect penetration;   // before the step; the character may not go deeper
};

// These belong to the character that walks now. They are static so that a frame doesn't allocate.
std::vector<Obstacle> obstacles;
std::vector<cpShape*> solids;   // its shapes without sensors

}

bool CharacterController::isCharacter(const cpBody& body)
{
    return body.i_inv == 0 && body.m_inv > 0 && cpvlength(downOf(body)) > 0;
}

CharacterController::CharacterController(cpBody& body)
    : _body(body), _up(-downOf(body)), _upSpeed(cpvdot(body.v, _up)), _walkVelocity(body.v - _up * _upSpeed)
{}

void CharacterController::walk(double seconds)
{
    const cpVect path = _walkVelocity * seconds;
    if (cpvlength(path) < 0.01) return;
    findObstacles(seconds);
    const cpFloat free = sweep(cpvzero, path);
    if (free == 1) return;
    const bool isStopped = isAtWall();
    // Half of it has to fit onto the step: round feet find space above the edge of a wall.
    if (isStep(path * free + cpvnormalize(path) * (sizeAlong(cpvperp(_up)) / 2))) climb(seconds);
    else if (isStopped) _body.v = _walkVelocity * free + _up * _upSpeed;
}

void CharacterController::land()
{
    standOnTops();
    stepOntoEdges();
    liftOntoGround();
}

// ---- steps and walls

void CharacterController::findObstacles(cpFloat seconds)
{
    obstacles.clear();
    solids.clear();
    cpBB area = _body.shapeList->bb;
    for (cpShape* own = _body.shapeList; own; own = own->next) {
        solids.push_back(own);
        area = cpBBMerge(area, own->bb);
    }
    forEachTouched(_body, [&](const Touched& other) {
        // Movable bodies are pushed. Once they can't move on, they are climbed: a seesaw, rubble, the planks of a bridge.
        const bool movesOn = cpvdot(other.body().v, _walkVelocity) > cpvlengthsq(_walkVelocity) / 4;
        const bool isOnHead = cpvdot(other.outwards(), _up) < -steep;
        if (other.body().m_inv == 0 || !(movesOn || isOnHead))
            obstacles.push_back({other.own(), other.shape(), false, penetrationOf(other.own(), other.shape())});
    });
    const auto addStatic = [](cpShape* other, void* controller) {
        const auto& self = *static_cast<CharacterController*>(controller);
        if (other->body == &self._body || other->body->m_inv > 0) return;
        for (const cpShape* own : solids) {
            const PhysicsShape &a = ownerOf(*own), &b = ownerOf(*other);
            if (collide(a, b) && !self.touches(*own, other))
                obstacles.push_back({*own, *other, areReported(a, b), penetrationOf(*own, *other)});
        }
    };
    const cpFloat far = cpvlength(_body.v) * seconds + std::max(area.r - area.l, area.t - area.b);
    area = {area.l - far, area.b - far, area.r + far, area.t + far};
    cpSpaceBBQuery(_body.space, area, CP_SHAPE_FILTER_ALL, addStatic, this);
    std::erase_if(solids, [&](const cpShape* own) { return isSensor(*own); });
}

/// Whether one of its shapes touches another shape. Null stands for any shape.
bool CharacterController::touches(const cpShape& own, const cpShape* other) const
{
    bool isTouched = false;
    forEachTouched(_body, [&](const Touched& touched) {
        isTouched = isTouched || (&touched.own() == &own && (!other || &touched.shape() == other));
    });
    return isTouched;
}

/// Sensors touch nothing, but overlap a static shape that stops, or would stop, another shape of the character. A trigger
/// zone stops none of them, so it doesn't turn them into sensors.
bool CharacterController::isSensor(const cpShape& own) const
{
    return !touches(own) && std::ranges::any_of(obstacles, [&](const Obstacle& obstacle) {
        const bool isPassed = obstacle.isUndecided && !cpveql(obstacle.penetration, cpvzero);
        return &obstacle.own != &own && obstacle.shape.body->m_inv == 0 && !isPassed &&
               !cpveql(penetrationOf(own, obstacle.shape), cpvzero);
    });
}

/// Whether the character can be at this offset from its position. If not, _obstacle stops it. In the search for ground,
/// undecided obstacles stop it, too.
bool CharacterController::isFreeAt(cpVect offset, bool isGround)
{
    _obstacle = nullptr;
    cpTransform there = _body.transform;
    there.tx += offset.x;
    there.ty += offset.y;
    for (cpShape* own : solids) {
        cpShapeUpdate(own, there);
        for (const Obstacle& obstacle : obstacles) {
            if (_obstacle || &obstacle.own != own || (obstacle.isUndecided && !isGround)) continue;
            const cpVect penetration = penetrationOf(*own, obstacle.shape);
            const cpFloat depth = cpvlength(penetration);
            if (depth < 0.2) continue;   // bodies at rest overlap by 0.1
            const cpVect normal = penetration * (1 / depth);
            if (depth < cpvdot(obstacle.penetration, normal) + 0.01) continue;
            _obstacle = &obstacle.shape;
            _normal = normal;
        }
        cpShapeCacheBB(own);
    }
    return !_obstacle;
}

/// Returns the free part of a path, from 0 to 1. Below 1, _obstacle is the one at its end.
cpFloat CharacterController::sweep(cpVect start, cpVect path)
{
    if (isFreeAt(start + path)) return 1;
    cpFloat near = 0, far = 1;
    const cpShape* obstacle = _obstacle;
    for (int i = 0; i < 7; ++i) {
        const cpFloat middle = (near + far) / 2;
        if (isFreeAt(start + path * middle)) near = middle;
        else {
            far = middle;
            obstacle = _obstacle;
        }
    }
    _obstacle = obstacle;
    return near;
}

/// Whether the obstacle is neither a slope nor movable.
bool CharacterController::isAtWall() const
{
    return std::abs(cpvdot(_normal, _up)) < steep && _obstacle->body->m_inv == 0;
}

/// How far it has to rise to follow this path.
cpFloat CharacterController::riseFor(cpVect path)
{
    return cpvlength(_headroom) * (1 - sweep(path + _headroom, -_headroom));
}

/// Steps are up to two thirds of its height above the ground that it comes from. When it jumps or runs over a gap, it
/// also gets onto a quarter of its height, but not onto the wall of a hurdle, nor when it falls past an edge.
bool CharacterController::isStep(cpVect path)
{
    const cpFloat height = sizeAlong(_up), highest = height * 2 / 3;
    _headroom = _up * (highest * sweep(cpvzero, _up * highest));
    if (!isFreeAt(path + _headroom)) return false;
    const cpFloat rise = riseFor(path);
    const cpVect back = path * -0.25;   // beside a hurdle, round feet would find its edge below them
    return !isFreeAt(_up * (rise - highest - 1) + back, true) ||
           (rise < height / 4 && -_upSpeed < cpvlength(_walkVelocity));
}

/// Rises twice as fast as it runs, or it would halt on low steps. v_bias lasts for one step: a velocity would throw it
/// off the last one.
void CharacterController::climb(cpFloat seconds)
{
    const cpVect path = _walkVelocity * seconds;
    const cpFloat needed = riseFor(path), most = cpvlength(path) * 2, jump = std::max(_upSpeed, 0.0);
    const cpFloat forward = needed > most ? sweep(_up * most, path) : 1;   // in touch: listeners count hits
    _body.v = _walkVelocity * forward + _up * jump;
    _body.v_bias = _body.v_bias + _up * std::max(std::min(needed, most) / seconds - jump, 0.0);
    forEachTouched(_body, [&](const Touched& other) {   // or stopAtWalls would stop it
        if (cpvdot(other.outwards(), _walkVelocity) < 0) other.arbiter.count = 0;
    });
}

cpFloat CharacterController::sizeAlong(cpVect axis) const
{
    cpFloat least = INFINITY, most = -INFINITY;
    for (const cpShape* shape : solids) {
        least = std::min(least, -reach(*shape, -axis));
        most = std::max(most, reach(*shape, axis));
    }
    return std::max(most - least, 0.0);
}

// ---- ground

/// How far it and another body have come closer in this step.
cpFloat CharacterController::approach(const Touched& other, cpVect normal) const
{
    const cpBody& body = other.body();
    const cpVect velocity = ownerOf(body).isDynamic() ? body.v : body.v_bias;
    return (cpvdot(velocity - _body.v, normal) - speedShared(other, normal)) * _body.space->curr_dt;
}

/// A character that has fallen deep into two tiles, as on stairs, would be pushed aside by both, and through the floor. So
/// if it was above a tile before the step, and is more than a point inside it now, it is placed on top.
void CharacterController::standOnTops()
{
    forEachWall(_body, [&](const Touched& wall) {
        cpArbiter& arbiter = wall.arbiter;
        const cpFloat feet = -reach(wall.own(), -_up), top = reach(wall.shape(), _up);
        const cpFloat fallen = approach(wall, _up);
        const cpContact& deepest = *arbiter.contacts;
        const cpFloat depth = cpvdot(wall.placeOf(deepest) - wall.ownPlaceOf(deepest), wall.outwards());
        if (top > feet + fallen || depth < 1) return;
        arbiter.n = wall.isSecond ? -_up : _up;
        for (cpContact& contact : contactsOf(arbiter)) {
            cpVect &own = wall.isSecond ? contact.r1 : contact.r2, &other = wall.isSecond ? contact.r2 : contact.r1;
            own = own + _up * (feet - cpvdot(_body.p + own, _up));
            other = other + _up * (top - cpvdot(wall.body().p + other, _up));
            contact.bounce = cpvdot(arbiter.body_b->v - arbiter.body_a->v, arbiter.n) * arbiter.e;
        }
    });
}

/// Round feet that run against the edge of a step would be thrown, and at 400 points a second over the next wall.
void CharacterController::stepOntoEdges()
{
    forEachWall(_body, [&](const Touched& wall) {
        const cpVect up = wall.outwards(), place = wall.placeOf(*wall.arbiter.contacts);
        const bool isEdge = reach(wall.shape(), _up) - cpvdot(place, _up) < 0.5;   // and no slope
        if (cpvdot(up, _up) > steep && isEdge && cpvdot(_walkVelocity, up) < 0)
            wall.arbiter.n = wall.isSecond ? -_up : _up;
    });
}

/// By no more than he has fallen in this step. Who bounces comes out by himself: lifted, he would bounce higher each
/// time, and a heap of such boxes would lose touch and fall into each other.
void CharacterController::liftOntoGround()
{
    cpVect way = cpvzero;
    forEachTouched(_body, [&](const Touched& ground) {
        const cpVect up = ground.outwards();
        if (cpvdot(up, _up) < steep || ground.arbiter.e > 0) return;
        const cpFloat fallen = approach(ground, up);
        if (fallen <= 0) return;   // a listener has sent him up
        for (cpContact& contact : contactsOf(ground.arbiter)) {
            const cpVect place = ground.ownPlaceOf(contact) + way;
            const cpFloat depth = std::max(cpvdot(ground.placeOf(contact) - place, up), 0.0);
            way = way + up * std::min(depth - _body.space->collisionSlop, fallen);
            contact.bias = 0;
        }
    });
    cpBodySetPosition(&_body, cpBodyGetPosition(&_body) + way);
}

}
