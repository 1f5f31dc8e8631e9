#pragma once

struct cpBody;

namespace cc {

// A character controller, for dynamic bodies that can't rotate. Walls.cpp calls it in each step. Chipmunk moves a body
// first and finds its contacts afterwards, so a character would sink into walls and into the ground.

/// Whether a body is a character: it falls, but can't rotate.
bool isCharacter(const cpBody& body);

/// Prepares the next step of a body that can't rotate. Call this when the contacts of the last step are known.
/// - A character climbs steps, and stops at walls.
/// - Corner correction: the body slips past the corner of a wall that it touches with a small part of its side. In a
///   maze, it couldn't turn into a corridor as wide as itself otherwise.
void walk(cpBody& body);

/// Places a character on top of the ground. Call this within a step, when its contacts are known but not yet solved.
void land(cpBody& character);

}
