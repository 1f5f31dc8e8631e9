#include "engine/physics/Walls.h"

#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"

#include <algorithm>
#include <ranges>
#include <span>
#include <vector>

namespace cc {

namespace {

std::span<cpContact> contactsOf(const cpArbiter& arbiter) { return {arbiter.contacts, std::size_t(arbiter.count)}; }

template<class T> auto each(const cpArray& array)
{
    return std::span(array.arr, std::size_t(array.num)) |
           std::views::transform([](void* element) -> T& { return *static_cast<T*>(element); });
}

constexpr cpFloat steep = 0.26;   // how much a normal of 75 degrees leans

/// Nowhere for what flies, or is seen from above.
cpVect downOf(const cpBody& body)
{
    return ownerOf(body).isGravityEnabled() ? cpvnormalize(body.space->gravity) : cpvzero;
}

/// How far a shape reaches that way, which is along an axis.
cpFloat reach(const cpShape& shape, cpVect way)
{
    const auto& [left, bottom, right, top] = shape.bb;
    return std::max(way.x * left, way.x * right) + std::max(way.y * bottom, way.y * top);
}

/// Another body, where one touches it.
struct Touched {
    cpArbiter& arbiter;
    const bool isSecond;   // of the two in the arbiter

    const cpBody& body() const { return isSecond ? *arbiter.body_b : *arbiter.body_a; }
    cpBody& toucher() const { return isSecond ? *arbiter.body_a : *arbiter.body_b; }
    const cpShape& shape() const { return isSecond ? *arbiter.b : *arbiter.a; }
    const cpShape& own() const { return isSecond ? *arbiter.a : *arbiter.b; }   // of the one that touches it
    cpVect outwards() const { return isSecond ? -arbiter.n : arbiter.n; }
    cpVect placeOf(const cpContact& contact) const { return body().p + (isSecond ? contact.r2 : contact.r1); }

    /// Whether this one is only touched where the other goes on, and rises nowhere above it.
    bool isHiddenBy(const Touched& other) const
    {
        constexpr cpFloat near = 0.2;   // bodies at rest overlap by 0.1
        constexpr cpFloat high = 100, even = 0.02;
        const cpVect up = other.outwards(), surface = other.placeOf(*other.arbiter.contacts);
        return &shape() != &other.shape() && std::ranges::all_of(contactsOf(arbiter), [&](const cpContact& contact) {
            const cpVect place = placeOf(contact), above = place + up * (cpvdot(surface - place, up) + high);
            return cpShapePointQuery(&other.shape(), place, nullptr) < near &&
                   cpShapePointQuery(&shape(), above, nullptr) > high - even;
        });
    }
};

template<class F> void forEachTouched(cpBody& body, const F& act)
{
    for (cpArbiter* arbiter = body.arbiterList; arbiter;) {
        const bool isFirst = arbiter->body_a == &body;
        act(Touched{*arbiter, isFirst});
        arbiter = isFirst ? arbiter->thread_a.next : arbiter->thread_b.next;
    }
}

// ---- before a step

constexpr cpFloat slow = 1;   // no step leaves a heap calmer
constexpr int passes = 30;    // in a corner or a row, one stop leads to the next

struct Rebound {
    cpBody& body;
    cpVect velocity;
};
std::vector<Rebound> rebounds;   // of one step; kept, so that a frame allocates nothing

bool isDriven(const cpArbiter& arbiter)
{
    return ownerOf(*arbiter.body_a).isDriven() || ownerOf(*arbiter.body_b).isDriven();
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
    owner.setDriven(true);   // it may run into others
    body.v = cpvclamp(body.v + velocity, owner.getVelocityLimit());
    if (bounce > 0) rebounds.push_back({body, velocity * bounce});   // most don't
}

/// Whether an obstacle goes on there, or a wall of tiles that it is part of. A door that the runner touches without
/// being stopped is no wall, nor is a coin behind the edge.
bool reaches(const Touched& obstacle, cpVect place, cpFloat near)
{
    const cpVect out = obstacle.outwards();
    bool isFound = false;
    auto look = [&](const cpShape& shape) {
        const bool isFlush = reach(shape, out) > reach(obstacle.shape(), out) - 0.5;
        bool isWall = isFlush && cpShapesCollide(&obstacle.own(), &shape).count == 0;
        forEachTouched(obstacle.toucher(), [&](const Touched& other) { isWall = isWall || &other.shape() == &shape; });
        isFound = isFound || isWall || shape.body == &obstacle.body();
    };
    using Look = decltype(look);
    const auto call = [](cpShape* shape, cpVect, cpFloat, cpVect, void* look) { (*static_cast<Look*>(look))(*shape); };
    cpSpacePointQuery(obstacle.body().space, place, near, CP_SHAPE_FILTER_ALL, call, &look);
    return isFound;
}

/// Only a hero does, who isn't falling: balls come back, and crates are pushed.
bool climbs(const Touched& obstacle, cpVect down)
{
    const cpBody& hero = obstacle.toucher();
    return hero.i_inv == 0 && obstacle.body().m_inv == 0 &&
           cpvdot(hero.v, down) < 2 * cpvlength(hero.space->gravity) * hero.space->curr_dt;
}

/// Whether an obstacle rises no higher than two thirds of who climbs it, or a third of others. Crates are none.
bool isStep(const Touched& obstacle, const cpContact& contact, cpVect down)
{
    const cpVect place = obstacle.placeOf(contact), side = cpvperp(obstacle.arbiter.n);
    const cpBB& box = obstacle.own().bb;
    const cpFloat height = std::abs(down.x) * (box.r - box.l) + std::abs(down.y) * (box.t - box.b);
    const cpFloat limit = climbs(obstacle, down) ? 2 / 3.0 : obstacle.body().m_inv == 0 ? 1 / 3.0 : 0;
    const cpFloat rise = cpvdot(place - cpBBCenter(box), down) + (limit - 0.5) * height;
    const cpVect up = cpvdot(side, down) < 0 ? side : -side;
    return rise > 0 && !reaches(obstacle, place + (up - obstacle.outwards() * (steep / 2)) * rise, steep / 2 * rise);
}

/// Which way a stop leads. Up from a slope, but not from a cliff, or he whom the game drives sideways would climb it,
/// the faster the steeper it is. No way from a step.
cpVect wayBack(const Touched& obstacle, const cpContact& contact)
{
    const cpArbiter& arbiter = obstacle.arbiter;
    const cpVect down = downOf(obstacle.toucher());
    const cpFloat lean = cpvdot(arbiter.n, down);
    if (std::abs(lean) > steep) return arbiter.n;
    if (isStep(obstacle, contact, down)) return cpvzero;
    const cpVect flat = arbiter.n - down * lean;
    return cpvlerp(flat, arbiter.n, std::min(arbiter.e, 1.0));   // a ball flies off
}

/// Lets a hero rise at a step as fast as he runs up against it, and not first sink into it. That is no velocity of his,
/// or he would fly off.
void climb(const Touched& step, const cpContact& contact, cpFloat speed, cpFloat seconds)
{
    cpBody& hero = step.toucher();
    const cpVect sky = -downOf(hero);
    if (!climbs(step, -sky)) return;   // the solver lifts or pushes
    const cpFloat height = cpvdot(step.placeOf(contact), sky) + reach(step.own(), -sky);
    hero.v = hero.v - sky * std::min(cpvdot(hero.v, sky), 0.0);
    const cpFloat rise = std::min(height / seconds, speed);
    hero.v = hero.v + step.outwards() * rise;
    hero.v_bias = hero.v_bias + sky * std::max(rise - cpvdot(hero.v, sky), 0.0);   // a jump takes him up, too
}

/// Answers whether there was something to stop.
bool stop(cpArbiter& arbiter, cpFloat seconds, int pass)
{
    if (!isDriven(arbiter)) return false;
    bool isNeeded = false;
    for (const cpContact& contact : contactsOf(arbiter)) {
        const cpFloat speed = speedInto(arbiter, contact, seconds);
        if (speed < slow) continue;
        const Touched obstacle{arbiter, isFirstFaster(arbiter)};
        const cpVect way = wayBack(obstacle, contact);
        if (way == cpvzero) {
            climb(obstacle, contact, speed, seconds);
            continue;
        }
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
    const bool isAnyDriven = std::ranges::any_of(bodies, [](const cpBody& body) { return ownerOf(body).isDriven(); });
    if (!isAnyDriven) return;   // in most games, the contacts need no look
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
    for (const cpBody& body : bodies) ownerOf(body).setDriven(false);
}

// ---- within a step

namespace {

/// Only what nothing moves, and no seam that he has passed.
template<class F> void forEachWall(cpBody& body, const F& act)
{
    forEachTouched(body, [&](const Touched& touched) {
        if (touched.body().m_inv == 0 && touched.arbiter.count > 0) act(touched);
    });
}

void passSeams(cpBody& body)
{
    forEachWall(body, [&](const Touched& wall) {
        bool isHidden = false;
        forEachWall(body, [&](const Touched& other) { isHidden = isHidden || wall.isHiddenBy(other); });
        if (isHidden) wall.arbiter.count = 0;
    });
}

/// What the game lowers has a speed only for those on it. Those below it are pushed out of its way, as on all sides: it
/// would throw them through the floor.
void duckUnderLifts(cpBody& body)
{
    forEachWall(body, [](const Touched& lift) {
        const cpFloat speed = cpvdot(lift.body().v, lift.outwards());
        if (speed <= 0 || ownerOf(lift.body()).isDynamic()) return;
        for (cpContact& contact : contactsOf(lift.arbiter)) contact.bounce += speed * (1 + lift.arbiter.e);
    });
}

/// Who has fallen far into two tiles would be sent to the side by both, and through the floor.
void standOnTops(cpBody& body, cpVect sky)
{
    const auto feet = [&](const Touched& wall) { return -reach(wall.own(), -sky); };
    const auto top = [&](const Touched& wall) { return reach(wall.shape(), sky); };
    const auto isSide = [&](const Touched& wall) { return std::abs(cpvdot(wall.arbiter.n, sky)) < steep; };
    const auto isBeside = [&](const Touched& wall) {   // he only rubs against it, or has not come from above
        const cpFloat fallen = cpvdot(wall.body().v - body.v, sky) * body.space->curr_dt;
        const cpContact& contact = *wall.arbiter.contacts;
        const cpVect place = body.p + (wall.isSecond ? contact.r1 : contact.r2);
        return top(wall) > feet(wall) + fallen || cpvdot(wall.placeOf(contact) - place, wall.outwards()) < 1;
    };
    bool isSentLeft = false, isSentRight = false;
    forEachWall(body, [&](const Touched& wall) {
        if (isSide(wall)) (cpvcross(wall.outwards(), sky) > 0 ? isSentRight : isSentLeft) = true;
    });
    if (!isSentLeft || !isSentRight) return;
    forEachWall(body, [&](const Touched& wall) {
        if (isBeside(wall)) return;
        cpArbiter& arbiter = wall.arbiter;
        arbiter.n = wall.isSecond ? -sky : sky;
        for (cpContact& contact : contactsOf(arbiter)) {
            cpVect &own = wall.isSecond ? contact.r1 : contact.r2, &other = wall.isSecond ? contact.r2 : contact.r1;
            own = own + sky * (feet(wall) - cpvdot(body.p + own, sky));
            other = other + sky * (top(wall) - cpvdot(wall.body().p + other, sky));
            contact.bounce = cpvdot(arbiter.body_b->v - arbiter.body_a->v, arbiter.n) * arbiter.e;
        }
    });
}

/// By no more than he has fallen in this step. Who bounces comes out by himself: lifted, he would bounce higher each
/// time, and a heap of such boxes would lose touch and fall into each other.
void liftOntoGround(cpBody& body, cpVect sky)
{
    cpVect way = cpvzero;
    forEachTouched(body, [&](const Touched& ground) {
        const cpVect up = ground.outwards();
        if (cpvdot(up, sky) < steep || ground.arbiter.e > 0) return;
        const cpFloat fallen = cpvdot(ground.body().v - body.v, up) * body.space->curr_dt;
        if (fallen <= 0) return;   // a listener has sent him up
        for (cpContact& contact : contactsOf(ground.arbiter)) {
            const cpVect place = body.p + way + (ground.isSecond ? contact.r1 : contact.r2);
            const cpFloat depth = cpvdot(ground.placeOf(contact) - place, up) - body.space->collisionSlop;
            way = way + up * std::min(depth, fallen);
            contact.bias = 0;
        }
    });
    cpBodySetPosition(&body, cpBodyGetPosition(&body) + way);
}

}

void correctContacts(cpBody& body)
{
    duckUnderLifts(body);
    const bool isHero = body.i_inv == 0 && body.m_inv > 0;   // a lift may weigh as much as the ground
    if (isHero) standOnTops(body, -downOf(body));
    passSeams(body);
    if (isHero) liftOntoGround(body, -downOf(body));
}

}
