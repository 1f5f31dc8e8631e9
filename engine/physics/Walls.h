#pragma once

struct cpBody;
struct cpSpace;

namespace cc {

/// Chipmunk moves bodies before it looks at what is in the way. A hero whose game sets his velocity in every frame
/// would sink into a wall that way, or into the crates that he pushes against it, and leave it at the other side. To be
/// called before a step, when the contacts of the last one are known.
void stopAtWalls(cpSpace& space, double seconds);

/// Where tiles lie side by side, a body would catch on the hidden side of the next one. This leaves it the side that
/// can be seen. To be called when a step has found the contacts, and not yet solved them.
void passSeams(cpBody& body);

}
