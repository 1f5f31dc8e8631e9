#include "engine/physics/Touched.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"

#include <algorithm>

namespace cc {

cpVect downOf(const cpBody& body)
{
    return ownerOf(body).isGravityEnabled() ? cpvnormalize(body.space->gravity) : cpvzero;
}

cpFloat reach(const cpShape& shape, cpVect direction)
{
    const auto& [left, bottom, right, top] = shape.bb;
    return std::max(direction.x * left, direction.x * right) + std::max(direction.y * bottom, direction.y * top);
}

cpVect overlapOf(cpShape& shape, const cpShape& other, cpVect offset)
{
    // Shapes can't overlap deeper than their bounding boxes. That test is much faster, and more exact: chipmunk returns
    // the radius of a circle if its centre is level with the corner of a box beside it.
    const cpBB a = cpBBOffset(shape.bb, offset), &b = other.bb;
    const cpFloat most = std::min({a.r - b.l, b.r - a.l, a.t - b.b, b.t - a.b});
    if (most < 0) return cpvzero;
    cpTransform there = shape.body->transform;
    there.tx += offset.x;
    there.ty += offset.y;
    cpShapeUpdate(&shape, there);
    const cpContactPointSet contact = cpShapesCollide(&shape, &other);
    cpShapeCacheBB(&shape);
    cpFloat depth = 0;   // chipmunk's own distance has the wrong sign if it has swapped the shapes
    for (const auto& point : std::span(contact.points, std::size_t(contact.count)))
        depth = std::max(depth, cpvdot(point.pointA - point.pointB, contact.normal));
    return contact.normal * std::min(depth, most);
}

bool isAtRest(const cpBody& body) { return cpveql(ownerOf(body).getPositionChange(), cpvzero); }

cpVect scrollOf(const cpBody& body)
{
    PhysicsBody& owner = ownerOf(body);
    const cpVect down = cpvnormalize(body.space->gravity);
    return owner.getMotion().isPlaced() ? cpvzero : down * cpvdot(owner.getPositionChange(), down);
}

cpFloat speedShared(const Touched& kinematic, cpVect normal)
{
    const cpBody& body = kinematic.toucher();
    const cpFloat speed = cpvdot(kinematic.body().v_bias, normal);
    const bool isNew = kinematic.arbiter.state == CP_ARBITER_STATE_FIRST_COLLISION;
    if (isNew && speed > 0 && ownerOf(kinematic.body()).getMotion().isPlaced()) return speed;
    const cpFloat own = cpvdot(ownerOf(body).getPositionChange(), normal) / body.space->curr_dt;
    return std::clamp(own, std::min(speed, 0.0), std::max(speed, 0.0));
}

void findWalls(const cpSpace& space)
{
    walls.clear();
    for (const cpBody& body : each<cpBody>(*space.dynamicBodies))
        for (cpShape* shape = body.shapeList; shape && body.m_inv == 0; shape = shape->next)
            walls.emplace_back(shape->bb, shape);
}

void moveOut(const Touched& other, cpFloat most)
{
    cpBody& body = other.toucher();
    const cpVect out = other.normal();
    const cpFloat shared = speedShared(other, out);
    for (cpContact& contact : contactsOf(other.arbiter)) {
        const cpFloat overlap = std::max(cpvdot(other.pointOf(contact) - other.ownPointOf(contact), out), 0.0);
        const cpFloat depth = overlap - body.space->collisionSlop;
        cpBodySetPosition(&body, cpBodyGetPosition(&body) + out * std::min(depth, most));
        // If the solver pushed as well, a rising lift would hold dead heroes that the game moves past it.
        contact.bias = -shared;
    }
}

}
