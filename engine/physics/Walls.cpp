#include "engine/physics/Walls.h"

#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"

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

/// Who falls but can't tumble, as the heroes of games. While the game drives him sideways he goes where he fits: onto
/// steps, and not into walls. Contacts come too late for that, and tell nothing of how high a thing is.
class Hero {
public:
    static bool is(const cpBody& body) { return body.i_inv == 0 && body.m_inv > 0 && cpvlength(downOf(body)) > 0; }

    explicit Hero(cpBody& body) : _body(body), _sky(-downOf(body)), _flat(body.v - _sky * cpvdot(body.v, _sky)) {}

    void walk(cpFloat seconds);

private:
    bool isStep(cpVect onto, cpFloat rising);
    cpFloat riseFor(cpVect way);
    bool fits(cpVect way);
    cpFloat freePart(cpVect start, cpVect way);
    void look(cpShape& shape, const cpContactPointSet& contact);
    bool stops(const cpShape& shape, const cpContactPointSet& contact) const;
    cpFloat sizeAlong(cpVect axis) const;

    cpBody& _body;
    const cpTransform _home = _body.transform;
    const cpVect _sky;
    const cpVect _flat;   // his velocity without what he rises or falls
    cpVect _up;           // as far as a step may be high, and his head is free
    cpShape* _own = nullptr;
    cpShape* _obstacle = nullptr;
    cpVect _normal;   // towards that
};

void Hero::walk(cpFloat seconds)
{
    const cpVect way = _flat * seconds;
    if (cpvlength(way) < 0.01) return;
    const cpFloat rising = cpvdot(_body.v, _sky), jump = std::max(rising, 0.0);
    const cpFloat free = freePart(_sky * (jump * seconds), way);
    if (free == 1) return;
    const bool isWall = std::abs(cpvdot(_normal, _sky)) < steep && _obstacle->body->m_inv == 0;
    // Half of him has to fit onto it: round feet find room above the edge of a wall.
    const cpVect onto = way * free + cpvnormalize(way) * (sizeAlong(cpvperp(_sky)) / 2);
    if (!isStep(onto, rising)) {
        if (isWall) _body.v = _flat * free + _sky * rising;
        return;
    }
    // Twice as fast as he runs, or he halts on low steps. Not by his velocity: that would throw him off the last one.
    const cpFloat needed = riseFor(way), most = cpvlength(way) * 2;
    const cpFloat forward = needed > most ? freePart(_sky * most, way) : 1;   // in touch: listeners count hits
    _body.v = _flat * forward + _sky * jump;
    _body.v_bias = _body.v_bias + _sky * std::max(std::min(needed, most) / seconds - jump, 0.0);
    forEachTouched(_body, [&](const Touched& other) {
        if (cpvdot(other.outwards(), _flat) < 0) other.arbiter.count = 0;
    });
}

/// Up to two thirds of his height above the ground that he comes from, as stairs have it. Who jumps or runs over a gap
/// gets onto what is a quarter of him higher, but not onto the wall of a hurdle, nor as he falls past an edge.
bool Hero::isStep(cpVect onto, cpFloat rising)
{
    const cpFloat height = sizeAlong(_sky), highest = height * 2 / 3;
    _up = _sky * (highest * freePart(cpvzero, _sky * highest));
    if (!fits(onto + _up)) return false;
    const cpFloat rise = riseFor(onto);
    const cpVect back = onto * -0.25;   // beside a wall, round feet would find it below them
    return !fits(_sky * (rise - highest - 1) + back) || (rise < height / 4 && -rising < cpvlength(_flat));
}

/// How far he has to rise to go that way.
cpFloat Hero::riseFor(cpVect way) { return cpvlength(_up) * (1 - freePart(way + _up, -_up)); }

/// Whether nothing is in his way there, that far from his place.
bool Hero::fits(cpVect way)
{
    _obstacle = nullptr;
    _body.transform.tx += way.x;
    _body.transform.ty += way.y;
    const auto call = [](cpShape* shape, cpContactPointSet* contact, void* hero) {
        static_cast<Hero*>(hero)->look(*shape, *contact);
    };
    for (_own = _body.shapeList; _own && !_obstacle; _own = _own->next)
        cpSpaceShapeQuery(_body.space, _own, call, this);
    _body.transform = _home;
    for (cpShape* shape = _body.shapeList; shape; shape = shape->next) cpShapeCacheBB(shape);
    return !_obstacle;
}

/// How much of a way is free, from a place where he fits. If it isn't all, the obstacle is known afterwards.
cpFloat Hero::freePart(cpVect start, cpVect way)
{
    if (fits(start + way)) return 1;
    cpFloat near = 0, far = 1;
    cpShape* obstacle = _obstacle;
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

cpFloat depthOf(const cpContactPointSet& contact)   // chipmunk's own has the wrong sign where it has swapped the shapes
{
    cpFloat depth = 0;
    for (const auto& point : std::span(contact.points, std::size_t(contact.count)))
        depth = std::max(depth, cpvdot(point.pointA - point.pointB, contact.normal));
    return depth;
}

void Hero::look(cpShape& shape, const cpContactPointSet& contact)
{
    constexpr cpFloat near = 0.2;   // bodies at rest overlap by 0.1
    if (shape.body == &_body || depthOf(contact) < near || !stops(shape, contact)) return;
    _obstacle = &shape;
    _normal = contact.normal;
}

/// Whether he can't go that deep into something. Loose things he pushes, and climbs once they can't go on: planks of a
/// bridge, a seesaw, rubble. Where a listener may let him pass, such as a ledge, that shows when he is there. And what has
/// come over him, such as a saw or a lift, lets him out.
bool Hero::stops(const cpShape& shape, const cpContactPointSet& contact) const
{
    const bool isStill = shape.body->m_inv == 0;
    bool isTouched = false;
    forEachTouched(_body, [&](const Touched& other) { isTouched = isTouched || &other.shape() == &shape; });
    if (!isStill && (!isTouched || cpvdot(shape.body->v, _flat) > cpvlengthsq(_flat) / 4)) return false;
    const PhysicsShape &own = ownerOf(*_own), &other = ownerOf(shape);
    const bool isBelow = cpvdot(contact.normal, _sky) < -steep;
    if (!isTouched && (!collide(own, other) || (areReported(own, other) && !isBelow))) return false;
    const cpTransform there = _body.transform;
    cpShapeUpdate(_own, _home);
    const cpContactPointSet now = cpShapesCollide(_own, &shape);
    cpShapeUpdate(_own, there);
    const bool isAsDeep = depthOf(now) > depthOf(contact) - 0.01 && cpvdot(now.normal, contact.normal) > 0.9;
    return now.count == 0 || (isTouched && !isAsDeep);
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
    if (!isDriven(arbiter)) return false;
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
    const bool isAnyDriven = std::ranges::any_of(bodies, [](const cpBody& body) { return ownerOf(body).isDriven(); });
    if (!isAnyDriven) return;   // in most games, the contacts need no look
    for (cpBody& body : bodies)
        if (ownerOf(body).isDriven() && Hero::is(body) && body.shapeList) Hero(body).walk(seconds);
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
/// would throw them through the floor. And who was placed along with it, as some games do, has gone that way already.
void rideOnLifts(cpBody& body)
{
    const cpVect placed = toChipmunk(ownerOf(body).getWayPlaced()) * (1 / body.space->curr_dt);
    forEachWall(body, [&](const Touched& lift) {
        if (ownerOf(lift.body()).isDynamic()) return;
        const cpVect out = lift.outwards();
        const cpFloat speed = cpvdot(lift.body().v, out), way = cpvdot(lift.body().v_bias, out);
        const cpFloat gone = std::clamp(cpvdot(placed, out), std::min(way, 0.0), std::max(way, 0.0));
        for (cpContact& contact : contactsOf(lift.arbiter)) {
            contact.bounce += (speed > 0 ? speed : std::min(gone, 0.0)) * (1 + lift.arbiter.e);
            contact.bias -= gone;
        }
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

/// Round feet that run against the edge of a step would be thrown, and at 400 points a second over the next wall.
void stepOntoEdges(cpBody& body, cpVect sky)
{
    forEachWall(body, [&](const Touched& wall) {
        const cpVect up = wall.outwards(), flat = body.v - sky * cpvdot(body.v, sky);
        const cpVect place = wall.placeOf(*wall.arbiter.contacts);
        const bool isEdge = reach(wall.shape(), sky) - cpvdot(place, sky) < 0.5;   // and no slope
        if (cpvdot(up, sky) > steep && isEdge && cpvdot(flat, up) < 0) wall.arbiter.n = wall.isSecond ? -sky : sky;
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
    rideOnLifts(body);
    const bool isHero = body.i_inv == 0 && body.m_inv > 0;   // a lift may weigh as much as the ground
    if (isHero) standOnTops(body, -downOf(body));
    if (isHero) stepOntoEdges(body, -downOf(body));
    passSeams(body);
    if (isHero) liftOntoGround(body, -downOf(body));
}

}
