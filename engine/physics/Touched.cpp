#include "engine/physics/Touched.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace cc {

cpVect downOf(const cpBody& body)
{
    return ownerOf(body).isGravityEnabled() ? cpvnormalize(body.space->gravity) : cpvzero;
}

cpVect alongGravity(const cpBody& body, cpVect vector)
{
    const cpVect down = cpvnormalize(body.space->gravity);
    return down * cpvdot(vector, down);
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

/// The shapes that can't be pushed, but aren't in space.staticShapes, with their bounding boxes.
static std::vector<std::pair<cpBB, const cpShape*>> walls;   // static so that a frame doesn't allocate

void findWalls(const cpSpace& space)
{
    walls.clear();
    for (const cpBody& body : each<cpBody>(*space.dynamicBodies))
        for (const cpShape* shape = body.shapeList; shape && body.m_inv == 0; shape = shape->next)
            walls.emplace_back(shape->bb, shape);
}

std::span<const cpShape* const> wallsIn(cpBB area, const cpShape& shape)
{
    static std::vector<const cpShape*> found;
    found.clear();
    for (const auto& [where, wall] : walls)
        if (cpBBIntersects(where, area)) found.push_back(wall);
    const auto add = [](void*, void* wall, cpCollisionID id, void*) {
        found.push_back(static_cast<const cpShape*>(wall));
        return id;
    };
    // cpSpaceBBQuery would also visit the moving bodies, and take most of the time of a world where many are fast.
    cpSpatialIndexQuery(shape.space->staticShapes, nullptr, area, add, nullptr);
    std::erase_if(found, [&](const cpShape* wall) { return !collide(ownerOf(shape), ownerOf(*wall)); });
    return found;
}

}
