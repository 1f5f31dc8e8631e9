#pragma once

#include "engine/physics/Chipmunk.h"

namespace cc {

struct Touched;

/// A character controller, for dynamic bodies with gravity that can't rotate. Chipmunk moves a body first and finds its
/// contacts afterwards, so a character would sink into walls and into the ground. The controller tests its path before
/// the step, lets it climb steps, stops it at walls, and places it on top of the ground when it lands.
class CharacterController {
public:
    static bool isCharacter(const cpBody& body);
    explicit CharacterController(cpBody& body);

    void walk(double seconds);   // before a step, when the contacts of the last step are known
    void land();                 // within a step, when its contacts are known, and before they are solved

private:
    // ---- steps and walls
    void findObstacles(cpFloat seconds);
    bool touches(const cpShape& own, const cpShape* other = nullptr) const;
    bool isSensor(const cpShape& own) const;
    bool isFreeAt(cpVect offset, bool isGround = false);
    cpFloat sweep(cpVect start, cpVect path);
    bool isAtWall() const;
    cpFloat riseFor(cpVect path);
    bool isStep(cpVect path);
    void climb(cpFloat seconds);
    cpFloat sizeAlong(cpVect axis) const;

    // ---- ground
    cpFloat approach(const Touched& other, cpVect normal) const;
    void standOnTops();
    void stepOntoEdges();
    void liftOntoGround();

    cpBody& _body;
    const cpVect _up;
    const cpFloat _upSpeed;
    const cpVect _walkVelocity;   // without _upSpeed
    cpVect _headroom = cpvzero;   // the free space above the character, at most as high as the highest step
    const cpShape* _obstacle = nullptr;
    cpVect _normal = cpvzero;   // towards _obstacle
};

}
