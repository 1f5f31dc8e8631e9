#pragma once

#include "engine/physics/Chipmunk.h"

namespace cc {

// A character controller, for dynamic bodies that can't rotate. Chipmunk moves a body first and finds its contacts
// afterwards, so a character would sink into walls and into the ground.

bool isCharacter(const cpBody& body);

/// Tests the path of a character in the next step. It climbs steps, and stops at walls. Call this before the step, when
/// the contacts of the last one are known.
void walk(cpBody& character, double seconds);

/// Lets a body pass the corner in front of it by moving it to this side, as if the corner were a step. Does nothing if
/// the obstacle in front isn't a corner, or there is no space. Call this before a step, too.
void passCorner(cpBody& body, cpVect side, double seconds);

/// Places a character on top of the ground. Call this within a step, when its contacts are known but not yet solved.
void land(cpBody& character);

}
