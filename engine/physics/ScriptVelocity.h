#pragma once

#include "engine/math/Vec.h"

#include <optional>

struct cpBody;
struct cpVect;

namespace cc {

/// The velocity of a body, as scripts see it. Games are tuned to a single, long step in each frame of 1/60 s, in which
/// chipmunk first moves a body, and then lets gravity and contacts change its velocity. The steps of the world are
/// shorter, and bodies follow the paths of the textbook in them. This class keeps walks and jumps as they were:
///
/// - A velocity that the game sets between two frames holds for a whole frame, and gravity acts at its end. So an enemy
///   that gets the vertical speed 0 in each frame doesn't sink. Meanwhile, the friction of walls and floors doesn't slow
///   down bodies that can't rotate, so a hero keeps his speed. Only the friction of a landing does.
/// - A body that the game drives into another one bounces off after the frame. By then, most games have set its velocity
///   again, so a hero stays in contact with the wall or the crate in front of him, and hits it only once.
/// - From then on until a contact, scripts see the velocity that the body will have a little later: after half of the
///   difference between a long step and a short one. This is the lead. So a jump at 600 points a second leads 5 points
///   higher than in the textbook.
class ScriptVelocity {
public:
    explicit ScriptVelocity(cpBody& body) : _body(body) {}

    Vec2 get() const;
    Vec2 getLead() const;   // by which scripts see another velocity than the body's own one
    void set(const Vec2& velocity);
    void setSpin(double radiansPerSecond);
    void stop();
    void leaveSpace();   // keeps the velocity that scripts see

    // ---- in each step, in this order
    void beginStep();
    /// Whether the game or a collision has changed the velocity for this frame. Then walls have to stop the body before
    /// each step. See stopAtWalls.
    bool isNew() const { return _isNew; }
    /// The velocity at which the body moves in this step. It differs from the body's own one after a bounce, which takes
    /// effect later.
    cpVect getPath() const;
    void collide(cpVect pathChange, cpVect change);   // changes both, because the body runs into another one
    void endHold();   // only in the last step of a usual frame: contacts and gravity can change the velocity now
    /// Returns for how many seconds gravity acts in this step. Call this directly before it acts.
    double fall();
    void endStep();

private:
    double longStep() const;
    double leadOfLongStep() const;
    bool isPressed() const;

    cpBody& _body;
    std::optional<Vec2> _wanted;   // the velocity that holds in this frame
    std::optional<double> _wantedSpin;
    Vec2 _bounce;                    // the part of the velocity that has no effect yet
    bool _isNew = false;             // see isNew
    bool _isDriven = false;          // by the game, in this frame
    double _lateGravity = 0;         // for how many seconds gravity has yet to act, because it waits for _wanted to end
    double _lead = 0;                // in seconds
    bool _isBeforeGravity = false;   // in the part of a step in which all contact functions but postSolve are called
};

}
