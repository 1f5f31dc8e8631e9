#pragma once

struct cpSpace;

namespace cc {

/// Continuous collision detection: fast bodies stop at the first wall on their path. Chipmunk finds contacts only at
/// the end of a step, when a small body can already be behind a thin wall. The body makes up for the rest of the step
/// in the next one, after it has bounced, or after a contact listener has let it pass. Call this before a step, when
/// the velocities are final. `restOfFrame` is in seconds, too, and includes the step.
void preventTunnelling(cpSpace& space, double seconds, double restOfFrame);

}
