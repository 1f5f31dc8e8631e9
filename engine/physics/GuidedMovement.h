#pragma once

#include "engine/math/Vec.h"

namespace cc {

class Scene;

/// A movement by the game, which sets the position of a dynamic body frame after frame. Walls and floors at rest don't
/// stop it, because existing games let dead heroes fall off the screen by an action. But new games also let living
/// heroes jump and walk like that, and these fall through the floor. This class finds such mistakes.
class GuidedMovement {
public:
    void add(const Vec2& from, const Vec2& offset);
    void passWall() { _leadsThroughWall = true; }
    /// Call this once per frame, because a movement ends in the first frame without an offset. Returns whether it is
    /// over now and was probably a mistake: a jump or a walk through a wall. These end at the height where they began,
    /// and both ends are in the window. Without gravity, a movement is never taken for a mistake.
    bool endFrame(const Scene& scene, const Vec2& gravity);

private:
    Vec2 _start, _path;
    int _frames = 0;   // before this one
    bool _goesOn = false, _leadsThroughWall = false;
};

}
