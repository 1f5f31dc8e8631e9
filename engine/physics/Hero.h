#pragma once

#include "engine/physics/Chipmunk.h"

namespace cc {

/// Who falls but can't tumble, as the heroes of games. Chipmunk would leave him in what he runs into or lands on, since
/// its contacts come too late, and tell nothing of how high a thing is. So while the game drives him sideways, his shapes
/// are tried where he would go: onto steps, and not into walls. And where he lands, he is set onto the ground.
class Hero {
public:
    static bool is(const cpBody& body);
    explicit Hero(cpBody& body);

    void walk(double seconds);   // before a step, when the contacts of the last one are known
    void land();                 // within a step, when the contacts are found and not yet solved

private:
    // ---- where he can go
    void lookAround(cpFloat seconds);
    void notice(cpShape& own, cpShape& other);
    bool touches(const cpShape& other) const;
    bool fits(cpVect way);
    cpFloat freePart(cpVect start, cpVect way);
    bool isWall() const;
    cpFloat riseFor(cpVect way);
    bool isStep(cpVect onto);
    void climb(cpFloat seconds);
    cpFloat sizeAlong(cpVect axis) const;

    // ---- what he stands on
    void standOnTops();
    void stepOntoEdges();
    void liftOntoGround();

    cpBody& _body;
    const cpVect _sky;
    const cpFloat _rising;   // his velocity that way, and the rest of it
    const cpVect _flat;
    cpVect _up = cpvzero;   // as far as a step may be high, and his head is free
    const cpShape* _obstacle = nullptr;
    cpVect _normal = cpvzero;   // towards that
};

}
