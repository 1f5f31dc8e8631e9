#include "engine/physics/Touched.h"

#include "engine/physics/PhysicsBody.h"

#include <algorithm>

namespace cc {

cpVect downOf(const cpBody& body)
{
    return ownerOf(body).isGravityEnabled() ? cpvnormalize(body.space->gravity) : cpvzero;
}

cpFloat reach(const cpShape& shape, cpVect way)
{
    const auto& [left, bottom, right, top] = shape.bb;
    return std::max(way.x * left, way.x * right) + std::max(way.y * bottom, way.y * top);
}

cpFloat speedShared(const Touched& kinematic, cpVect normal)
{
    const cpBody& body = kinematic.toucher();
    const cpFloat speed = cpvdot(kinematic.body().v_bias, normal);
    const cpFloat own = cpvdot(toChipmunk(ownerOf(body).getWayPlaced()), normal) / body.space->curr_dt;
    return std::clamp(own, std::min(speed, 0.0), std::max(speed, 0.0));
}

}
