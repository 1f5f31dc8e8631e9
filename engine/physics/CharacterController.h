#pragma once

#include "engine/physics/Chipmunk.h"

#include <optional>
#include <utility>

namespace cc {

struct Touched;

/// A character controller, for dynamic bodies that can't rotate. Chipmunk moves a body first and finds its contacts
/// afterwards, so a character would sink into walls and into the ground. The controller tests its path before the step,
/// lets it climb steps, stops it at walls, and places it on top of the ground when it lands. A corner that is in its way
/// is a step to the side.
class CharacterController {
public:
    static bool isCharacter(const cpBody& body);
    explicit CharacterController(cpBody& body);
    CharacterController(cpBody& body, cpVect up);   // `up` is the direction in which the character climbs

    // Before a step, when the contacts of the last step are known
    void walk(double seconds);
    void passCorner(double seconds);   // does nothing if the obstacle in front isn't a corner, or there is no space

    // Within a step, when its contacts are known, and before they are solved
    void land();

private:
    struct Hit {
        const cpShape *own, *obstacle;
        cpVect normal;   // towards the obstacle
    };

    // ---- steps and walls
    void findObstacles(cpFloat seconds);
    bool isSensor(const cpShape& own) const;
    std::optional<Hit> hitAt(cpVect offset, bool withUndecided = false) const;
    std::pair<cpFloat, std::optional<Hit>> sweep(cpVect start, cpVect path, bool withUndecided = false) const;
    cpFloat riseFor(cpVect path, cpFloat highest) const;
    cpFloat reduceRise(cpVect path, cpFloat rise) const;
    bool isStep(cpVect path, cpFloat rise) const;
    bool isFreeAlongSlope(cpVect path) const;
    bool continuesBehind(const Touched& ground, cpVect path) const;
    cpVect parallelTo(cpVect normal, cpVect path) const;
    void climb(cpFloat seconds, cpFloat rise, cpFloat free = INFINITY);
    cpFloat highestStep() const;
    cpFloat sizeAlong(cpVect axis) const;

    // ---- ground
    void stepOntoEdges();
    void liftOntoGround();

    cpBody& _body;
    const cpVect _up;
    const cpFloat _upSpeed;
    const cpVect _walkVelocity;   // without _upSpeed
};

}
