#pragma once

#include "engine/physics/Chipmunk.h"

namespace cc {

/// The path on which the game moves a body by setting its position and rotation. The body goes this path in the steps
/// of the next frame, so that a lift carries the bodies on it: in a single step, it would leave them behind. Between
/// frames, the body is where the game has put it.
///
/// A path leads along gravity, or turns the body. Sideways, all bodies move at once and push no others.
///
/// - Static bodies, such as lifts and windmills, get a velocity from their path, with which they carry and push others.
/// - Dynamic bodies go in steps as well if the game moves them about as far as a static one: it may scroll the level,
///   or keep an enemy on a lift. Otherwise they are placed: they go the whole path in the first step.
/// - A static body is placed, too, if the game suddenly moves it while nothing touches it, or together with a body that
///   touches it. Then the level begins again, so the moved bodies that touch it are placed as well.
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

    /// Whether the world has simulated the body in its last step, and isn't paused. Otherwise movements by the game
    /// don't belong to a path, or a new ramp would throw the crates on it.
    bool isSimulated() const;
    void add(const Path& movement);   // call this when the game has moved the body
    /// Divides the path into steps of `stepTime` seconds. `lateScale` is a factor for movements that the game has made
    /// after the steps of the last frame. Returns how far the game has moved the body, or 0 if it is dynamic or placed.
    double plan(int steps, double stepTime, double lateScale);
    /// Puts the body back to the start of its path. `longest` is the highest result of `plan` for all bodies.
    void beginFrame(double longest);
    void beginStep();
    void endStep() { _moved = _rest.offset; }
    void endFrame();
    void cancel();   // moves the body to the end of its path, and removes the velocity that the path gave it

    double getDistance() const { return _distance; }
    bool isPlaced() const { return _isPlaced; }
    /// How far the game moves the body in this step, in all directions. Before the first step: in the whole frame.
    cpVect getStepOffset() const { return _moved - _rest.offset; }
    bool isMoving() const { return !cpveql(getStepOffset(), cpvzero); }   // a windmill only turns
    /// How far the game moves the body up or down in this step, because it scrolls the level or keeps the body on a
    /// lift. Zero if the body is placed. Then it moves through floors, because games let dead heroes fall off the
    /// screen by an action.
    cpVect getScroll() const;

private:
    bool beginsAgain() const;
    void stay();   // ends the path where the body is now
    void place();
    void shift(const Path& path);
    void push(const Path& path);
    void stopPushing();

    cpBody& _body;
    Path _path;                  // for the next frame, or for the present one during its steps
    double _distance = 0;        // the sum of all movements in _path: a lift may rise while a script scrolls it down
    Path _step;                  // the part of the path for each step
    Path _rest;                  // the part for the further steps of this frame
    cpVect _moved{};             // how far the game has moved the body since the last step, with the rest of the path
    double _priorDistance = 0;   // in 1/60 s of the last frame, in points
    unsigned _lastStep = 0;      // the number of the last step in which the body took part
    bool _isLate = false, _isPlaced = false;
};

/// Whether a movement is longer than the body, or turns it by more than 45 degrees. If the game moves a body so far at
/// once, it is a teleport.
bool exceedsSize(const cpBody& body, const KinematicMotion::Path& movement);

}
