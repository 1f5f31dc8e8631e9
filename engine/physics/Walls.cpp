#include "engine/physics/Walls.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/Touched.h"

#include <algorithm>
#include <ranges>

namespace cc {

namespace {

// ---- before a step

constexpr cpFloat slow = 1;   // ignore slower bodies: even in a heap at rest, all bodies have small velocities

ScriptVelocity& velocityOf(const cpBody& body) { return ownerOf(body).getScriptVelocity(); }

/// The velocity at which a body moves in this step. The game has already moved kinematic bodies to their new position.
cpVect stepVelocityOf(const cpBody& body)
{
    return ownerOf(body).isDynamic() ? velocityOf(body).getStepVelocity() : cpvzero;
}

/// The speed at which two bodies would run into each other at a contact. It allows for a gap, because the game may have
/// moved the bodies apart since the last step, and for the small overlap that keeps bodies in contact. Rotation is left
/// to the solver.
cpFloat speedInto(const cpArbiter& arbiter, const cpContact& contact)
{
    const cpBody &a = *arbiter.body_a, &b = *arbiter.body_b;
    const cpFloat gap = cpvdot(b.p + contact.r2 - a.p - contact.r1, arbiter.n) + a.space->collisionSlop;
    return cpvdot(stepVelocityOf(a) - stepVelocityOf(b), arbiter.n) - std::max(gap, 0.0) / a.space->curr_dt;
}

/// Whether a body runs over an edge up to one point high, as on uneven crates. The solver lifts the body onto it.
bool isLow(const Touched& obstacle, const cpContact& contact)
{
    const cpVect down = downOf(obstacle.toucher());   // zero without gravity
    return std::abs(cpvdot(obstacle.normal(), down)) < steep &&
           reach(obstacle.own(), down) - cpvdot(obstacle.pointOf(contact), down) < cpvlength(down);
}

/// The direction in which an obstacle stops a body. A steep wall doesn't turn a character upwards, or it would climb
/// the wall, the faster the steeper it is. Characters don't turn a pillar upwards, or two of them would throw it up.
cpVect stopDirection(const Touched& obstacle)
{
    const cpVect normal = obstacle.normal(), down = downOf(obstacle.toucher());
    const cpFloat slope = cpvdot(normal, down);
    const bool hasCharacter = obstacle.toucher().i_inv == 0 || isCharacter(obstacle.body());
    return std::abs(slope) > steep || !hasCharacter ? normal : normal - down * slope;
}

/// Keeps two bodies from running into each other. Returns whether that was necessary.
bool stop(cpArbiter& arbiter, int pass)
{
    cpBody &a = *arbiter.body_a, &b = *arbiter.body_b;
    if (!velocityOf(a).hasChanged() && !velocityOf(b).hasChanged()) return false;
    const bool isFirstFaster =
        std::abs(cpvdot(stepVelocityOf(a), arbiter.n)) > std::abs(cpvdot(stepVelocityOf(b), arbiter.n));
    const Touched obstacle{arbiter, isFirstFaster};
    cpBody &faster = obstacle.toucher(), &slower = isFirstFaster ? b : a;
    // The two share their momentum. But if 15 passes weren't enough, the slower one is jammed: the faster one stops.
    const cpFloat share = pass < 15 ? faster.m_inv / (a.m_inv + b.m_inv) : 1;
    // The solver lets a character bounce when it meets a wall. If a script presses it against the wall, it stops.
    const bool isPressed = isCharacter(faster) && slower.m_inv == 0;
    bool isNeeded = false;
    for (const cpContact& contact : contactsOf(arbiter)) {
        const cpFloat speed = speedInto(arbiter, contact);
        if (speed < slow || isLow(obstacle, contact)) continue;
        const cpVect direction = stopDirection(obstacle);
        // The path ends at the contact. The bounce off it begins after the frame, see ScriptVelocity.
        const cpFloat bounce = pass == 0 && !isPressed ? arbiter.e : 0;
        const cpFloat impact = std::max(cpvdot(a.v - b.v, arbiter.n), 0.0) * (1 + bounce);
        velocityOf(faster).collide(direction * (speed * share), direction * (impact * share));
        velocityOf(slower).collide(direction * (speed * (share - 1)), direction * (impact * (share - 1)));
        isNeeded = true;
    }
    return isNeeded;
}

}

void stopAtContacts(cpSpace& space)
{
    bool goOn = false;   // stays false if no velocity is new, which saves the search through all contacts
    // The newest body is first: a companion on a character's head has to stop before the character below it is tested.
    for (cpBody& body : each<cpBody>(*space.dynamicBodies) | std::views::reverse) {
        if (!velocityOf(body).hasChanged()) continue;
        if (body.i_inv == 0) walk(body);
        goOn = true;
    }
    for (int pass = 0; goOn && pass < 30; ++pass) {   // in a row of crates, each one that is stopped stops the next one
        goOn = false;
        for (cpArbiter& arbiter : each<cpArbiter>(*space.arbiters)) goOn |= stop(arbiter, pass);
    }
}

// ---- within a step

namespace {

/// Whether the other wall covers all contacts with a wall, and has the same height or more there.
bool isHiddenBy(const Touched& wall, const Touched& other)
{
    // Measures from `high` points above the other wall. The hidden wall may be higher by up to `even`.
    constexpr cpFloat high = 100, even = 0.02;
    const cpVect up = other.normal(), surface = other.pointOf(*other.arbiter.contacts);
    return &wall.shape() != &other.shape() &&
           std::ranges::all_of(contactsOf(wall.arbiter), [&](const cpContact& contact) {
               const cpVect point = wall.pointOf(contact), above = point + up * (cpvdot(surface - point, up) + high);
               return cpShapePointQuery(&other.shape(), point, nullptr) < margin &&
                      cpShapePointQuery(&wall.shape(), above, nullptr) > high - even;
           });
}

/// Whether the body touches only the edge of a wall, which it passes: that of a shaft as wide as itself, for example,
/// or that of a tile which is one point higher than the ground. The solver lifts the body onto the tile.
bool isGrazed(const Touched& wall)
{
    const auto overlap = [&](cpVect side) { return reach(wall.own(), side) + reach(wall.shape(), -side); };
    const cpVect side = cpvperp(wall.normal()), down = downOf(wall.toucher());   // zero without gravity
    const bool isUpright = std::abs(cpvdot(wall.normal(), down)) < steep;
    return std::min(overlap(side), overlap(-side)) < margin || (isUpright && overlap(down) < 1.5 * cpvlength(down));
}

/// On a floor of tiles, a sliding or rolling body also touches the side of the next tile, which is hidden by the tile
/// below the body. It would catch on each of them.
void removeGhostContacts(cpBody& body)
{
    for (const Touched& wall : wallsOf(body)) {
        const auto hides = [&](const Touched& other) { return isHiddenBy(wall, other); };
        if (isGrazed(wall) || std::ranges::any_of(wallsOf(body), hides)) wall.arbiter.count = 0;
    }
}

/// Ignores bounces that lead less than one point high. Nobody would see them, but contact functions would be called
/// three times for each crate that lands. Off side walls, gravity doesn't end a bounce, but slow ones would shake
/// heaps.
void ignoreSmallBounces(cpBody& body)
{
    constexpr cpFloat least = 10;   // points a second
    for (const Touched& other : touchedBy(body)) {
        const cpFloat lowest = std::max(least, std::sqrt(2 * std::abs(cpvdot(body.space->gravity, other.normal()))));
        for (cpContact& contact : contactsOf(other.arbiter))
            if (contact.bounce < 0 && contact.bounce > -lowest) contact.bounce = 0;
    }
}

/// The speed along a normal with which the game has moved both a platform and the body that touches it, by setting
/// their positions. If the game has placed a floor below a hero, this is the whole speed of the floor. Otherwise the
/// floor would throw the hero up.
cpFloat speedShared(const Touched& platform, cpVect normal)
{
    const cpBody& body = platform.toucher();
    const cpFloat speed = cpvdot(platform.body().v_bias, normal);
    const bool isNew = platform.arbiter.state == CP_ARBITER_STATE_FIRST_COLLISION;
    if (isNew && speed > 0 && ownerOf(platform.body()).getMotion().isPlaced()) return speed;
    const cpFloat own = cpvdot(ownerOf(body).getMotion().getStepOffset(), normal) / body.space->curr_dt;
    return std::clamp(own, std::min(speed, 0.0), std::max(speed, 0.0));
}

/// Makes the body follow a kinematic platform below it. Chipmunk solves a contact for the relative velocity -bounce,
/// and pushes its bodies apart by bias. A sinking platform must only affect bodies on top: its velocity would throw
/// bodies below it through the floor, so they are only pushed out of its way. If the game has moved the body along with
/// the platform, as some games do, that distance doesn't count again.
void followPlatforms(cpBody& body)
{
    for (const Touched& platform : wallsOf(body)) {
        if (ownerOf(platform.body()).isDynamic()) continue;
        const cpVect out = platform.normal();
        const cpFloat speed = cpvdot(platform.body().v, out), shared = speedShared(platform, out);
        for (cpContact& contact : contactsOf(platform.arbiter)) {
            contact.bounce += (speed > 0 ? speed : std::min(shared, 0.0)) * (1 + platform.arbiter.e);
            contact.bias -= shared;
        }
    }
}

}

void correctContacts(cpBody& body)
{
    ignoreSmallBounces(body);
    removeGhostContacts(body);
    if (isCharacter(body)) land(body);
    followPlatforms(body);
}

}
