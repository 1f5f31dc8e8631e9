#include "engine/physics/Walls.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/Touched.h"

#include <algorithm>
#include <ranges>
#include <span>
#include <vector>

namespace cc {

namespace {

template<class T> auto each(const cpArray& array)
{
    return std::span(array.arr, std::size_t(array.num)) |
           std::views::transform([](void* element) -> T& { return *static_cast<T*>(element); });
}

// ---- before a step

constexpr cpFloat slow = 1;   // no step leaves a heap calmer
constexpr int passes = 30;    // in a corner or a row, one stop leads to the next

struct Rebound {
    cpBody& body;
    cpVect velocity;
};
std::vector<Rebound> rebounds;   // of one step; kept, so that a frame allocates nothing

bool hasNewVelocity(const cpArbiter& arbiter)
{
    return ownerOf(*arbiter.body_a).hasNewVelocity() || ownerOf(*arbiter.body_b).hasNewVelocity();
}

/// In the step to come. What the game moves is there already.
cpVect velocityOf(const cpBody& body) { return ownerOf(body).isDynamic() ? body.v : cpvzero; }

/// How fast two bodies would run into each other at a contact. The game may have moved them apart since it was found.
/// Only their way counts: what turns is left to the step.
cpFloat speedInto(const cpArbiter& arbiter, const cpContact& contact, cpFloat seconds)
{
    const cpBody &a = *arbiter.body_a, &b = *arbiter.body_b;
    const cpVect gap = b.p + contact.r2 - a.p - contact.r1;
    return cpvdot(velocityOf(a) - velocityOf(b), arbiter.n) - std::max(cpvdot(gap, arbiter.n), 0.0) / seconds;
}

bool isFirstFaster(const cpArbiter& arbiter)
{
    return std::abs(cpvdot(arbiter.body_a->v, arbiter.n)) > std::abs(cpvdot(arbiter.body_b->v, arbiter.n));
}

/// Which part of that speed the first of them gives up. Once there is nowhere to go, the faster one gives up all of it.
cpFloat shareOfFirst(const cpArbiter& arbiter, bool isJammed)
{
    const cpFloat a = arbiter.body_a->m_inv, b = arbiter.body_b->m_inv;
    return isJammed ? isFirstFaster(arbiter) : a / (a + b);
}

void push(cpBody& body, cpVect velocity, cpFloat bounce)
{
    if (body.m_inv == 0) return;
    PhysicsBody& owner = ownerOf(body);
    owner.setNewVelocity(true);   // it may run into others
    body.v = cpvclamp(body.v + velocity, owner.getVelocityLimit());
    if (bounce > 0) rebounds.push_back({body, velocity * bounce});   // most don't
}

/// The solver lifts a crate that is pushed over what is no higher than a third of it, such as the seams of tiles. Loose
/// things are pushed themselves, unless one only lies a hair higher than the next, as in rubble.
bool isLow(const Touched& obstacle, const cpContact& contact)
{
    const cpVect down = downOf(obstacle.toucher());
    const cpFloat feet = reach(obstacle.own(), down), height = feet + reach(obstacle.own(), -down);
    return std::abs(cpvdot(obstacle.arbiter.n, down)) < steep &&
           feet - cpvdot(obstacle.placeOf(contact), down) < height / (obstacle.body().m_inv == 0 ? 3 : 100);
}

/// Which way a stop leads. Up from a slope, but not from a cliff, or he whom the game drives sideways would climb it,
/// the faster the steeper it is.
cpVect wayBack(const Touched& obstacle)
{
    const cpArbiter& arbiter = obstacle.arbiter;
    const cpVect down = downOf(obstacle.toucher());
    const cpFloat lean = cpvdot(arbiter.n, down);
    if (std::abs(lean) > steep) return arbiter.n;
    const cpVect flat = arbiter.n - down * lean;
    return cpvlerp(flat, arbiter.n, std::min(arbiter.e, 1.0));   // a ball flies off
}

/// Answers whether there was something to stop.
bool stop(cpArbiter& arbiter, cpFloat seconds, int pass)
{
    if (!hasNewVelocity(arbiter)) return false;
    bool isNeeded = false;
    for (const cpContact& contact : contactsOf(arbiter)) {
        const cpFloat speed = speedInto(arbiter, contact, seconds);
        if (speed < slow) continue;
        const Touched obstacle{arbiter, isFirstFaster(arbiter)};
        if (isLow(obstacle, contact)) continue;
        const cpVect way = wayBack(obstacle);
        const cpFloat share = shareOfFirst(arbiter, pass >= passes / 2);
        const cpFloat bounce = pass == 0 ? arbiter.e : 0;   // more would make a row of crates dance
        push(*arbiter.body_a, way * (-speed * share), bounce);
        push(*arbiter.body_b, way * (speed * (1 - share)), bounce);
        isNeeded = true;
    }
    return isNeeded;
}

}

void stopAtWalls(cpSpace& space, double seconds)
{
    const auto bodies = each<cpBody>(*space.dynamicBodies);
    const bool isAnyDriven =
        std::ranges::any_of(bodies, [](const cpBody& body) { return ownerOf(body).hasNewVelocity(); });
    if (!isAnyDriven) return;   // in most games, the contacts need no look
    for (cpBody& body : std::views::reverse(bodies))
        if (ownerOf(body).hasNewVelocity() && CharacterController::isCharacter(body) && body.shapeList)
            CharacterController(body).walk(seconds);
    const auto arbiters = each<cpArbiter>(*space.arbiters);
    bool goOn = true;
    for (int pass = 0; goOn && pass < passes; ++pass) {
        goOn = false;
        for (cpArbiter& arbiter : arbiters) goOn |= stop(arbiter, seconds, pass);
    }
    for (const auto& [body, velocity] : rebounds) {
        body.v = body.v + velocity;
        body.v_bias = body.v_bias - velocity;   // not yet in this step: who runs at a wall would tremble
    }
    rebounds.clear();
    for (const cpBody& body : bodies) ownerOf(body).setNewVelocity(false);
}

// ---- within a step

namespace {

/// Whether a wall is only touched where the other one goes on, and rises nowhere above it.
bool isHiddenBy(const Touched& wall, const Touched& other)
{
    constexpr cpFloat near = 0.2;   // bodies at rest overlap by 0.1
    constexpr cpFloat high = 100, even = 0.02;
    const cpVect up = other.outwards(), surface = other.placeOf(*other.arbiter.contacts);
    return &wall.shape() != &other.shape() &&
           std::ranges::all_of(contactsOf(wall.arbiter), [&](const cpContact& contact) {
               const cpVect place = wall.placeOf(contact), above = place + up * (cpvdot(surface - place, up) + high);
               return cpShapePointQuery(&other.shape(), place, nullptr) < near &&
                      cpShapePointQuery(&wall.shape(), above, nullptr) > high - even;
           });
}

/// On a floor of tiles, whatever slides or rolls would catch on each of them.
void removeGhostContacts(cpBody& body)
{
    forEachWall(body, [&](const Touched& wall) {
        bool isHidden = false;
        forEachWall(body, [&](const Touched& other) { isHidden = isHidden || isHiddenBy(wall, other); });
        if (isHidden) wall.arbiter.count = 0;
    });
}

/// What the game lowers has a speed only for those on it. Those below it are pushed out of its way, as on all sides: it
/// would throw them through the floor. And who was placed along with it, as some games do, has gone that way already.
void followPlatforms(cpBody& body)
{
    forEachWall(body, [&](const Touched& lift) {
        if (ownerOf(lift.body()).isDynamic()) return;
        const cpVect out = lift.outwards();
        const cpFloat speed = cpvdot(lift.body().v, out), shared = speedShared(lift, out);
        for (cpContact& contact : contactsOf(lift.arbiter)) {
            contact.bounce += (speed > 0 ? speed : std::min(shared, 0.0)) * (1 + lift.arbiter.e);
            contact.bias -= shared;
        }
    });
}

}

void correctContacts(cpBody& body)
{
    followPlatforms(body);
    removeGhostContacts(body);
    if (CharacterController::isCharacter(body)) CharacterController(body).land();
}

}
