#pragma once

#include "engine/physics/Chipmunk.h"

#include <optional>

namespace cc {

/// A movement by the game, which sets the position of a dynamic body frame after frame. Walls and floors at rest don't
/// stop it, because existing games let dead heroes fall off the screen by an action. But new games also let living
/// heroes jump and walk like that, and these fall through the floor. This class finds such mistakes.
class GuidedMovement {
public:
    /// Call this once per frame, before its steps. Returns whether the movement is over and was probably a mistake: a
    /// jump or a walk through a wall. These end at the height where they began, and both ends are in the window.
    /// Without gravity, a movement is never taken for a mistake.
    bool endsAsMistake(cpBody& body);

private:
    std::optional<cpVect> _start;   // null while the game doesn't move the body
    cpVect _path{};
    bool _leadsThroughWall = false;
};

}
