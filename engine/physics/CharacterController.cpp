#include "engine/physics/CharacterController.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/physics/Touched.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace cc {

namespace {

/// One of the character's own shapes.
struct Solid {
    cpShape* shape;
    /// How deep the shape may be in an obstacle: no deeper than before the step. A character that has sunk into a floor
    /// of tiles a little can walk on to the next tile.
    cpFloat overlapAllowed = margin;
};

/// A shape that may stop one of the character's own shapes.
struct Obstacle {
    const cpShape &own, &shape;
    const bool isUndecided;   // a contact listener decides when the two touch
};

// These belong to the character that walks now. They are static so that a frame doesn't allocate.
std::vector<Obstacle> obstacles;
std::vector<Solid> solids;   // without sensors

/// Tests the path of a character in the next step.
class CharacterController {
public:
    CharacterController(cpBody& body, cpVect up) : _body(body), _up(up) {}

    /// Climbs the step in front of the character, or stops at the wall.
    void walk()
    {
        constexpr cpFloat least = 0.3;   // a shorter path wouldn't lead deep enough into a low step to find it
        const cpFloat length = cpvlength(_walkVelocity) * _seconds;
        if (length < 0.002) return;
        const cpVect path = cpvnormalize(_walkVelocity) * std::max(length, least);
        findObstacles();
        const cpFloat free = sweep(cpvzero, path);
        const bool isPressed = -_upSpeed > cpvlength(_body.space->gravity) * _seconds;   // by the game
        if (free == 1 || (isPressed && isFreeAlongSlope(path))) return;
        // Half of its width has to fit onto the step, because round feet also find space above the edge of a wall.
        const cpVect ahead = path * free + cpvnormalize(path) * (sizeAlong(cpvperp(_up)) / 2);
        const cpFloat rise = riseFor(ahead, highestStep());
        // A rise of 0 doesn't lead onto a step, but behind a thin wall. There may also be a ceiling above the way up.
        if (rise > 0 && isStep(ahead, rise) && !hitAt(path + _up * rise)) return climb(rise);
        // The character pushes movable bodies, and the solver moves it along sloping floors and ceilings.
        const auto hit = hitAt(path * (free + precision));
        if (hit && hit->obstacle.shape.body->m_inv == 0 && (isSteep(*hit) || isWedged(*hit, path)))
            _body.v = _walkVelocity * free + _up * _upSpeed;
    }

    /// Passes the corner in front of the body by moving it up, as if the corner were a step. Does nothing if the
    /// obstacle in front isn't a corner, or there is no space.
    void passCorner()
    {
        findObstacles();
        const cpVect forward = cpvnormalize(_walkVelocity);
        const cpFloat rise = riseFor(forward * (sizeAlong(forward) / 2), sizeAlong(_up) / 3);
        // An undecided obstacle at its side may be a wall. The character moves up to it, so that a listener can decide.
        if (rise >= 0) climb(rise, rise * sweep(cpvzero, _up * rise, true));
    }

private:
    static constexpr cpFloat precision = 1 / 128.0;   // of sweep

    struct Hit {
        const Obstacle& obstacle;
        const cpVect normal;   // towards the obstacle
    };

    void findObstacles()
    {
        obstacles.clear();
        solids.clear();
        for (cpShape* own = _body.shapeList; own; own = own->next)
            if (ownerOf(*own).getCollisionBitmask() != 0) solids.push_back({own});
        for (const Touched& other : touchedBy(_body)) {
            // The character pushes movable bodies. But it climbs a body that can't move away, such as a seesaw, rubble
            // or the plank of a bridge.
            const bool movesOn = cpvdot(other.body().v, _walkVelocity) > cpvlengthsq(_walkVelocity) / 4;
            const bool isOnHead = cpvdot(other.normal(), _up) < -steep;
            if (other.body().m_inv > 0 && (movesOn || isOnHead)) continue;
            for (Solid& own : solids)
                if (own.shape == &other.own()) add(own, other.shape(), false);
        }
        const cpBB box = boundingBox();
        const cpFloat far = cpvlength(_body.v) * _seconds + 1.5 * std::max(box.r - box.l, box.t - box.b);
        const cpBB area = cpBBNewForCircle(cpBBCenter(box), far);
        for (Solid& own : solids)
            for (const cpShape* wall : wallsIn(area, *own.shape))
                add(own, *wall, areReported(ownerOf(*own.shape), ownerOf(*wall)));
        std::erase_if(solids, [this](const Solid& own) { return isSensor(*own.shape); });
    }

    static void add(Solid& own, const cpShape& shape, bool isUndecided)
    {
        const auto isSame = [&](const Obstacle& other) { return &other.own == own.shape && &other.shape == &shape; };
        if (std::ranges::any_of(obstacles, isSame)) return;   // a wall that the character touches
        const cpFloat overlap = cpvlength(overlapOf(*own.shape, shape));
        if (isUndecided && overlap > 0) return;   // a listener has let the character pass
        own.overlapAllowed = std::max(own.overlapAllowed, overlap + 0.001);
        obstacles.push_back({*own.shape, shape, isUndecided});
    }

    /// A shape of the character is a sensor if it touches nothing, and overlaps a static shape that stops, or would
    /// stop, another shape of the character. Overlapping a trigger zone proves nothing, because trigger zones stop none
    /// of the character's shapes.
    bool isSensor(cpShape& own) const
    {
        const auto isTouching = [&](const Touched& other) { return &other.own() == &own; };
        if (std::ranges::any_of(touchedBy(_body), isTouching)) return false;
        return std::ranges::any_of(obstacles, [&](const Obstacle& obstacle) {
            return &obstacle.own != &own && obstacle.shape.body->m_inv == 0 &&
                   !cpveql(overlapOf(own, obstacle.shape), cpvzero);
        });
    }

    /// The obstacle that stops the character at an offset from its position. Undecided obstacles are ignored by
    /// default, because many of them are coins or trigger zones.
    static std::optional<Hit> hitAt(cpVect offset, bool withUndecided = false)
    {
        for (const auto& [own, overlapAllowed] : solids)
            for (const Obstacle& obstacle : obstacles) {
                if (&obstacle.own != own || (obstacle.isUndecided && !withUndecided)) continue;
                const cpVect overlap = overlapOf(*own, obstacle.shape, offset);
                if (cpvlength(overlap) > overlapAllowed) return Hit{obstacle, cpvnormalize(overlap)};
            }
        return std::nullopt;
    }

    /// Returns the free part of a path, from 0 to 1.
    static cpFloat sweep(cpVect start, cpVect path, bool withUndecided = false)
    {
        if (!hitAt(start + path, withUndecided)) return 1;
        cpFloat free = 0;
        for (cpFloat more = 0.5; more >= precision; more /= 2)
            if (!hitAt(start + path * (free + more), withUndecided)) free += more;
        return free;
    }

    /// The least distance by which the character has to rise, so that it fits at the end of a path. Negative if that is
    /// more than the highest rise.
    cpFloat riseFor(cpVect path, cpFloat highest) const
    {
        cpFloat rise = 0;
        while (const auto hit = hitAt(path + _up * rise)) {
            if (rise == highest) return -1;
            // onto the top of the obstacle
            rise = std::min(reach(hit->obstacle.shape, _up) + reach(hit->obstacle.own, -_up), highest);
        }
        return reduceRise(path, rise);   // slopes and round feet need less
    }

    /// The part of a rise that the character needs to fit at the end of a path. The whole rise should be enough.
    cpFloat reduceRise(cpVect path, cpFloat rise) const { return rise * (1 - sweep(path + _up * rise, _up * -rise)); }

    /// Whether the path leads onto a step of this height. The step may be up to two thirds of the character's height
    /// above the ground from which it comes. Without such ground, when it jumps or runs over a gap, the step may be up
    /// to a quarter of its height above its feet, unless it falls faster than it walks.
    bool isStep(cpVect path, cpFloat rise) const
    {
        const cpVect back = path * -0.25;   // so that round feet beside a hurdle don't take its edge for the ground
        return hitAt(_up * (rise - highestStep() - 1) + back, true) ||
               (rise < sizeAlong(_up) / 4 && -_upSpeed < cpvlength(_walkVelocity));
    }

    /// Whether the path is free if it leads along the slope on which the character stands. The solver moves it there.
    /// If the game presses it against the slope and it climbed, the horizontal part of the push would take it uphill.
    bool isFreeAlongSlope(cpVect path) const
    {
        return std::ranges::any_of(touchedBy(_body), [&](const Touched& ground) {
            if (ground.arbiter.count == 0 || cpvdot(ground.normal(), _up) < steep) return false;
            const cpVect along = parallelTo(ground.normal(), path);
            // If the ground ends behind the point that the character touches, the character doesn't stand on a slope,
            // but runs against a corner with a similar normal, such as the lower end of a seesaw.
            const cpVect behind = ground.pointOf(*ground.arbiter.contacts) - cpvnormalize(along) * 2;
            const auto isThere = [&](const Obstacle& obstacle) {
                return cpShapePointQuery(&obstacle.shape, behind, nullptr) < 0.5;
            };
            return std::ranges::any_of(obstacles, isThere) && !hitAt(along);
        });
    }

    bool isSteep(const Hit& hit) const { return std::abs(cpvdot(hit.normal, _up)) < steep; }

    /// Whether a path along a slope ends at a wall, or between the floor and the ceiling. On a hill of many segments,
    /// it only leads to the next slope.
    bool isWedged(const Hit& slope, cpVect path) const
    {
        const auto next = hitAt(parallelTo(slope.normal, path));
        return next && (isSteep(*next) || cpvdot(next->normal, slope.normal) < 0);
    }

    /// Turns a horizontal path up or down, so that it leads along a slope or a sloping ceiling.
    cpVect parallelTo(cpVect normal, cpVect path) const
    {
        return path - _up * (cpvdot(path, normal) / cpvdot(normal, _up));
    }

    /// Raises the character by up to `limit`, at up to twice its walking speed. A slower climb would look like a halt
    /// at each low step. The climb adds no upward velocity, or the character would fly off the last stair.
    void climb(cpFloat rise, cpFloat limit = INFINITY)
    {
        const cpVect path = _walkVelocity * _seconds;
        constexpr cpFloat least = 0.5;   // or a slow character falls back from loose crates until the next frame
        const cpFloat needed = reduceRise(path, rise), most = std::min(std::max(cpvlength(path) * 2, least), limit);
        const cpFloat jump = std::max(_upSpeed, 0.0);
        // The character stays in contact with the step while it rises. Otherwise contact functions would be called
        // several times for a spike.
        const cpFloat forward = needed > most ? sweep(_up * most, path) : 1;
        _body.v = _walkVelocity * forward + _up * jump;
        moveInNextStep(_body, _up * std::max(std::min(needed, most) / _seconds - jump, 0.0));
        // Remove the contacts in front of the character. Otherwise stopAtContacts would stop it.
        for (const Touched& other : touchedBy(_body))
            if (cpvdot(other.normal(), _walkVelocity) < 0) other.arbiter.count = 0;
    }

    cpFloat highestStep() const { return sizeAlong(_up) * 2 / 3; }

    static cpFloat sizeAlong(cpVect axis)
    {
        const cpBB box = boundingBox();
        return std::abs(axis.x) * (box.r - box.l) + std::abs(axis.y) * (box.t - box.b);
    }

    static cpBB boundingBox()
    {
        cpBB box = solids.empty() ? cpBB() : solids.front().shape->bb;
        for (const Solid& own : solids) box = cpBBMerge(box, own.shape->bb);
        return box;
    }

    cpBody& _body;
    const cpVect _up;
    const cpFloat _seconds = _body.space->curr_dt, _upSpeed = cpvdot(_body.v, _up);
    const cpVect _walkVelocity = _body.v - _up * _upSpeed;
};

/// Whether a body may slip past the corners of a wall. In a world with gravity, this is limited to the corners of
/// ceilings: a character must not slip off the edge of a ledge, and a bird that turns round at side walls has to hit
/// them. A body without gravity, such as a character on a ladder, may also slip past the corners of floors.
bool hasPassableCorners(const Touched& wall)
{
    const cpBody& body = wall.toucher();
    const cpVect normal = wall.normal(), down = cpvnormalize(body.space->gravity);
    const cpFloat slope = cpvdot(normal, down);
    return cpveql(down, cpvzero) || (ownerOf(body).isGravityEnabled() ? slope : std::abs(slope)) > steep;
}

/// Turns the normal of an edge upwards if round feet run against it. Its diagonal normal would throw the character up,
/// at 400 points a second over the next wall.
void stepOntoEdges(cpBody& character, cpVect up)
{
    for (const Touched& wall : wallsOf(character)) {
        const cpVect normal = wall.normal(), walk = character.v - up * cpvdot(character.v, up);
        const cpFloat height = reach(wall.shape(), up) - cpvdot(wall.pointOf(*wall.arbiter.contacts), up);
        const bool isEdge = height < 0.5;   // slopes are touched below their top
        if (cpvdot(normal, up) > steep && isEdge && cpvdot(walk, normal) < 0) wall.arbiter.n = wall.isSecond ? -up : up;
    }
}

}

bool isCharacter(const cpBody& body) { return body.i_inv == 0 && body.m_inv > 0 && cpvlength(downOf(body)) > 0; }

void walk(cpBody& body)
{
    if (isCharacter(body)) CharacterController(body, -downOf(body)).walk();
    constexpr cpFloat slow = 1;   // the solver leaves small velocities
    for (const Touched& wall : wallsOf(body)) {
        const cpVect normal = wall.normal();
        if (cpvdot(body.v, normal) > -slow || !hasPassableCorners(wall)) continue;
        for (const cpVect side : {cpvperp(normal), -cpvperp(normal)})
            if (cpvdot(body.v, side) > -slow) CharacterController(body, side).passCorner();
    }
}

void land(cpBody& character)
{
    const cpVect up = -downOf(character);
    stepOntoEdges(character, up);
    // Move the character out of the ground, but not further than twice the distance that it has fallen in this step.
    // The solver alone would correct only a part of the overlap in each step. If the deepest point didn't keep the
    // usual overlap, the character would often lose the ground for a moment on hills.
    cpFloat deepest = 0;
    cpVect lift = cpvzero;
    for (const Touched& ground : touchedBy(character)) {
        const cpBody& below = ground.body();
        const cpVect normal = ground.normal(), velocity = ownerOf(below).isDynamic() ? below.v : below.v_bias;
        const cpVect approach =
            (velocity - character.v) * character.space->curr_dt - ownerOf(character).getMotion().getScroll();
        const cpFloat fallen = cpvdot(approach, normal);
        // Below 0, it is already leaving the ground, for example because a listener has made it jump.
        if (cpvdot(normal, up) < steep || fallen <= 0) continue;
        for (cpContact& contact : contactsOf(ground.arbiter)) {
            contact.bias = 0;   // if the solver pushed as well, a rising lift would hold dead heroes
            const cpFloat overlap = cpvdot(ground.pointOf(contact) - ground.ownPointOf(contact), normal);
            if (overlap <= deepest) continue;
            deepest = overlap;
            lift = normal * std::min(overlap - character.space->collisionSlop, 2 * fallen);
        }
    }
    cpBodySetPosition(&character, cpBodyGetPosition(&character) + lift);
}

}
