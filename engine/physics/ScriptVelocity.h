#pragma once

#include "engine/math/Vec.h"

#include <optional>

struct cpBody;
struct cpVect;

namespace cc {

/// The velocity of a body, as scripts see it. Games are tuned to a single, long step in each frame: chipmunk moves a
/// body by its velocity first, and gravity and contacts change this velocity afterwards. The world takes several short
/// steps instead. This class keeps walks and jumps as they were in a long step, by three rules:
///
/// - Hold: a velocity that the game sets between two frames holds for a whole frame. Gravity acts at the end of the
///   frame, so an enemy that gets the vertical speed 0 in each frame doesn't sink. During the frame, friction doesn't
///   slow down a hero whose rotation is disabled. Only the friction of a landing does.
/// - Bounce: if the game drives a body into another one, both bounce off after the frame. If a contact function throws
///   a driven body back, it rises or falls at once, but moves sideways only after the frame. By then, most games have
///   set its velocity again. So a hero stays in contact with the wall in front of him, and hits it only once.
/// - Lead: after a hold, and until the next contact, scripts see the velocity that the body will have a little later:
///   in half of the difference between a long step and a short one. So a jump at 600 points a second leads 5 points
///   higher than in the textbook.
class ScriptVelocity {
public:
    explicit ScriptVelocity(cpBody& body) : _body(body) {}

    Vec2 get() const;
    Vec2 getLead() const;   // the velocity that scripts see, minus the body's own one
    void set(const Vec2& velocity);
    void setSpin(double radiansPerSecond);
    void stop();
    void leaveSpace();   // call this before the body leaves its space; keeps the velocity that scripts see

    // ---- in each step, in this order
    void beginStep();
    /// Whether the game or a collision has changed the velocity for this frame. Then stopAtContacts stops the body.
    bool hasChanged() const { return _hasChanged; }
    /// The velocity at which the body moves in this step: its own velocity without the bounce, which begins after the
    /// frame.
    cpVect getStepVelocity() const;
    /// Call this if the body would run into another one. Changes the velocity of this step by `stepChange`, and the
    /// body's own velocity, with its bounce, by `change`.
    void collide(cpVect stepChange, cpVect change);
    void endHold();   // call this in the last step of a usual frame, before gravity and contacts act
    /// Returns for how many seconds gravity acts in this step. Call this directly before it acts.
    double takeGravityTime();
    void endStep();

private:
    double longStep() const;
    double leadOfLongStep() const;
    bool isPressed() const;

    cpBody& _body;
    std::optional<Vec2> _wanted;   // the velocity that the game has set, during its hold
    std::optional<double> _wantedSpin;
    std::optional<Vec2> _frameVelocity;   // sideways in this frame; null if neither the game nor a hit has set it
    Vec2 _bounce;                         // the part of the body's own velocity that takes effect after the frame
    bool _hasChanged = false;
    double _lateGravity = 0;         // for how many seconds gravity has yet to act at the end of a hold
    double _lead = 0;                // in seconds
    bool _isBeforeGravity = false;   // in the part of a step in which all contact functions but postSolve are called
};

}
