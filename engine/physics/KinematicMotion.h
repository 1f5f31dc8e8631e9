#pragma once

#include "engine/physics/Chipmunk.h"

namespace cc {

/// The path on which the game moves a body along gravity, or turns it, by setting its position and rotation. A static
/// body gets a velocity from this, with which it carries and pushes other bodies. Sideways, all bodies move at once and
/// push nobody. Between frames, each of them is where the game has put it.
///
/// A lift goes a part of its path in each step of the world. If it went the whole path in the first of several steps,
/// it would leave behind the bodies on it. Dynamic bodies go in steps as well if the game moves them about as far: it
/// may scroll the level, or keep an enemy on the lift. Otherwise they are placed: they are there in the first step. If
/// the game suddenly moves a floor that is empty, or one of the bodies on it as well, the level begins again, and the
/// floor is placed, too.
class KinematicMotion {
public:
    struct Path {
        cpVect offset{};
        double turn = 0;   // in radians
        Path operator+(const Path& other) const { return {offset + other.offset, turn + other.turn}; }
        Path operator*(double factor) const { return {offset * factor, turn * factor}; }
        bool isEmpty() const { return cpveql(offset, cpvzero) && turn == 0; }
    };

    explicit KinematicMotion(cpBody& body) : _body(body) {}

    /// Adds a movement by the game. `isLate` says whether it comes after the world's step in this frame.
    void add(const Path& movement, bool isLate);
    /// Plans the steps of a frame. Each of them takes some seconds and goes a part of the path: `part`, or `latePart`
    /// after late movements.
    void plan(double part, double latePart, double seconds);
    void place();   // changes the plan: the body goes its whole path in the first step
    void begin();   // before the steps of a frame: puts the body back to the start of its path
    void beginStep();
    void end();                           // after the steps
    void cancel();                        // ends the path: moves the body to its end, and takes its velocity
    void stay() { _path = _rest = {}; }   // ends the path where the body is now

    double getDistance() const { return cpvlength(_path.offset); }
    bool isPlaced() const { return _isPlaced; }
    cpVect getRest() const { return _rest.offset; }   // during a step, from the body to the end of its path

private:
    bool beginsAgain() const;
    void shift(const Path& path);
    void push(const Path& path);
    void stopPushing();

    cpBody& _body;
    Path _path, _step, _rest;
    double _usualDistance = 0;   // in 1/60 s of recent frames, in points
    bool _isLate = false, _isPlaced = false;
};

/// Whether a movement is so long that the game places the body elsewhere. It pushes no other bodies then.
bool isJump(const cpBody& body, const KinematicMotion::Path& movement);

}
