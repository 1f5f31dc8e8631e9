#pragma once

#include <optional>

struct cpBody;

namespace cc {

/// The path on which the game moves a body along gravity, or turns it, by setting its position and rotation. A static
/// body gets a velocity from this, with which it carries and pushes other bodies. Sideways, all bodies move at once and
/// push nobody. Between frames, each of them is where the game has put it.
///
/// A lift goes a part of its path in each step of the world. If it went the whole path in the first of several steps,
/// it would leave behind the bodies on it. Meanwhile, dynamic bodies that the game keeps moving go in steps as well: it
/// may scroll the level, or keep an enemy on the lift. Otherwise they are at once where the game puts them. If the game
/// suddenly moves a floor that is empty, or one of the bodies on it as well, the level begins again. Then the floor,
/// too, is there at once.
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

    /// Prepares a new dynamic body for a level that the game may be scrolling: its first movements aren't sudden.
    /// Otherwise it would be at once below its platform, which goes in steps.
    void joinLevel() { _usualDistance = 4; }
    /// Adds a movement by the game. `isLate` says whether it comes after the world's step in this frame.
    void add(const Path& movement, bool isLate);
    /// Plans the steps of a frame. Each of them takes some seconds and goes a part of the path: `part`, or `latePart`
    /// after late movements.
    void plan(double part, double latePart, double seconds);
    void goAtOnce() { _step = _path; }   // goes the whole path in the first step
    bool goesInSteps() const { return _step != _path; }
    void begin();   // before the steps of a frame: puts the body back to the start of its path
    void beginStep();
    void end();       // after the steps
    void catchUp();   // moves the body to the end of its path, before it leaves the world
    void cancel();
    void stay() { _path = _rest = {}; }   // ends the path where the body is now

    /// How far the game moves the body in this frame; empty if it doesn't. The distance can be zero, because a lift may
    /// rise as fast as a script scrolls the level down.
    const std::optional<Path>& getMovement() const { return _movement; }
    /// Whether the body has suddenly become much faster in this frame: the game puts it somewhere, or a lift starts.
    bool isSudden() const { return _isSudden; }
    /// During a step, how far the body is from the end of its path.
    const Path& getRest() const { return _rest; }

private:
    bool beginsAgain() const;
    void shift(const Path& offset);
    void push(const Path& path);
    void stopPushing();

    cpBody& _body;
    Path _path, _step, _rest;
    std::optional<Path> _newMovement, _movement;   // since the last frame, and in this one
    double _usualDistance = 0;                     // in 1/60 s of recent frames, in points
    bool _isLate = false, _isSudden = false;
};

/// Whether a movement is so long that the game places the body elsewhere. It pushes no other bodies then.
bool isJump(const cpBody& body, const KinematicMotion::Path& movement);

}
