#pragma once

#include "engine/physics/Chipmunk.h"

#include <optional>

namespace cc {

/// The velocity of a body, as scripts see it. Games are tuned to a single step in each frame of 1/60 s, in which
/// chipmunk first moves a body, and then lets gravity and friction change its velocity. The steps of the world are
/// shorter, and bodies follow the paths of the textbook in them. Two rules keep walks and jumps as they were:
///
/// - In the frame after the game has set a velocity, the body moves by exactly this velocity: its path. Gravity and
///   friction already change the velocity, but only the next frame shows that. So an enemy that gets the vertical speed
///   0 in each frame doesn't sink.
/// - If the game changes the fall of a body, scripts see a velocity that is ahead of the body's own one from then on, by
///   half of the difference between 1/60 s and a step. So a jump at 600 points a second leads 5 points higher than in
///   the textbook. This lead ends with the first collision.
class ScriptVelocity {
public:
    explicit ScriptVelocity(cpBody& body) : _body(body) {}

    Vec2 get() const;
    Vec2 getLead() const;   // the difference to the body's own velocity
    void set(const Vec2& velocity);
    void setSpin(double radiansPerSecond);
    void stop();
    /// Whether the game has set the velocity for this frame, or such a body pushes this one.
    bool isDriven() const { return _isDriven; }
    void beginFall(double lead);
    void forgetLead();   // before the gravity of the body changes

    // In each step, the body moves by the velocity of its path, and gets its own velocity back afterwards.
    void beginMove(bool isLastOfPath);
    void push(cpVect velocity);   // by a body on its path
    void endMove();
    void endStep();

private:
    cpBody& _body;
    std::optional<cpVect> _path;   // the velocity that the game has set for this frame
    std::optional<double> _turn;   // the same for the angular velocity
    bool _isDriven = false, _isLastOfPath = false;
    bool _isNewFall = false;    // otherwise the path has no vertical part, and the body falls on
    double _lead = 0;           // in seconds of gravity
    cpVect _own{}, _onPath{};   // the two velocities at the start of this step
};

}
