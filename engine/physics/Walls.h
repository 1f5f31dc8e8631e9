#pragma once

struct cpBody;
struct cpSpace;

namespace cc {

/// Stops bodies whose velocity the game has set for this frame in front of the bodies that they touch. Chipmunk moves
/// bodies before it finds their new contacts. So a character that gets its velocity in every frame would sink into a
/// wall, or into the crates that it pushes against the wall, and leave it on the other side. Characters also climb
/// steps. Call this before a step, when the contacts of the last step are known.
void stopAtContacts(cpSpace& space);

/// Corrects the contacts of a body. It ignores small bounces, removes ghost collisions with the hidden sides of
/// neighbouring tiles, places landing characters on top of the ground, into which they would otherwise sink for half a
/// second, and lets the body follow platforms. Call this within a step, when its contacts are known but not yet solved.
void correctContacts(cpBody& body);

}
