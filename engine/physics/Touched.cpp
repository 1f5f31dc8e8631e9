#include "engine/physics/Touched.h"

#include "engine/physics/PhysicsBody.h"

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

cpFloat speedShared(const Touched& kinematic, cpVect normal)
{
    const cpBody& body = kinematic.toucher();
    const cpFloat speed = cpvdot(kinematic.body().v_bias, normal);
    const cpFloat own = cpvdot(toChipmunk(ownerOf(body).getPositionChange()), normal) / body.space->curr_dt;
    return std::clamp(own, std::min(speed, 0.0), std::max(speed, 0.0));
}

}
