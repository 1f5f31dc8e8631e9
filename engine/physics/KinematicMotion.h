#pragma once

struct cpBody;

namespace cc {

/// The path on which the game moves a body along gravity, or turns it, by setting its position and rotation. In each step
/// of the world, the body goes a part of the path. If a lift went the whole path in the first of several steps, it would
/// leave behind the bodies on it. Between frames, the body is where the game has put it.
///
/// A static body gets a velocity from this, with which it carries and pushes other bodies. A dynamic body only follows, so
/// that it stays on a platform that the game moves with it. Sideways, both move at once and push nobody.
class KinematicMotion {
public:
    struct Path {
        double x = 0, y = 0, turn = 0;   // turn is in radians
        Path operator+(const Path& other) const { return {x + other.x, y + other.y, turn + other.turn}; }
        Path operator-(const Path& other) const { return {x - other.x, y - other.y, turn - other.turn}; }
        Path operator*(double factor) const { return {x * factor, y * factor, turn * factor}; }
        bool operator==(const Path&) const = default;
    };

    explicit KinematicMotion(cpBody& body) : _body(body) {}

    /// Adds a movement by the game. `isLate` says whether it comes after the world's step in this frame.
    void add(const Path& movement, bool isLate);
    /// Plans the steps of a frame. Each of them goes a part of the path: `part`, or `latePart` after late movements.
    void plan(double part, double latePart) { _step = _path * (_isLate ? latePart : part); }
    void beginStep();
    void endStep();
    /// Moves the body to the end of its path, before it leaves the world or becomes dynamic.
    void catchUp();
    void cancel();
    void stay() { _rest = {}; }   // ends the path where the body is now

    /// The path that remains for later steps.
    const Path& getPath() const { return _path; }
    /// During a step, how far the body is from the end of its path.
    const Path& getRest() const { return _rest; }

private:
    void shift(const Path& offset);
    void push(const Path& path);
    void stopPushing();

    cpBody& _body;
    Path _path, _step, _rest;
    bool _isLate = false;
};

}
