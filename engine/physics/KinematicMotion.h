#pragma once

struct cpBody;

namespace cc {

/// The path on which the game moves a static body along gravity, or turns it, by setting its position and rotation. The
/// body gets a velocity from this, with which it carries and pushes other bodies. Sideways, it moves at once and pushes
/// nobody. Between frames, the body is where the game has put it.
///
/// Like a lift, it goes a part of the path in each step of the world. If it went the whole path in the first of several
/// steps, it would leave behind the bodies on it. There are two exceptions, because dynamic bodies are at once where the
/// game puts them. If the game moves all bodies on a floor along with it, the level scrolls. If it suddenly moves a floor
/// that is empty, or one of the bodies on it as well, the level begins again. Then the floor, too, is there at once.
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
    /// Plans the steps of a frame. In each of them, a lift goes this part of its path: `latePart` after late movements.
    void plan(double part, double latePart);
    void beginStep();
    void endStep();
    void catchUp();   // moves the body to the end of its path, before it leaves the world
    void cancel();
    void stay() { _rest = {}; }   // ends the path where the body is now

    /// Whether the body has suddenly become much faster in this frame: the game puts it somewhere, or a lift starts.
    bool isSudden() const { return _isSudden; }
    /// During a step, how far the body is from the end of its path.
    const Path& getRest() const { return _rest; }

private:
    void shift(const Path& offset);
    void push(const Path& path);
    void stopPushing();

    cpBody& _body;
    Path _path, _step, _rest;
    bool _isLate = false, _isSudden = false;
    bool _isLift = false;   // whether it has touched a body that the game doesn't move along, since it was at rest
};

}
