#pragma once

struct cpBody;
struct cpSpace;

namespace cc {

/// Chipmunk moves bodies before it looks at what is in the way. A hero whose game sets his velocity in every frame
/// would sink into a wall that way, or into the crates that he pushes against it, and leave it at the other side. This
/// stops him, and lifts him onto steps. To be called before a step, when the contacts of the last one are known.
void stopAtWalls(cpSpace& space, double seconds);

/// Chipmunk finds contacts where a body has got to, not where it came from. Where tiles lie side by side, it would
/// catch on the hidden side of the next one: this leaves it the side that can be seen. And a hero who lands would sink
/// in as far as he falls in a step, and be half a second in the ground: this sets him onto it, unless he bounces, or
/// can turn as things do. To be called when a step has found the contacts, and not yet solved them.
void correctContacts(cpBody& body);

}
