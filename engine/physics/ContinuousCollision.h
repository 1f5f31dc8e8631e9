#pragma once

struct cpBody;

namespace cc {

/// Continuous collision detection: a fast body stops at the first wall on its path. Chipmunk finds contacts only at the
/// end of a step, when a small body can already be behind a thin wall.
///
/// So some bodies move for a longer or shorter time than a step takes:
/// - A body that stops at a wall makes up for the rest of the step in the next one, after it has bounced, or after a
///   contact listener has let it pass.
/// - A fast body that flies through another one waits until the next frame, so that the game can react first. Otherwise
///   a bullet would hit further enemies before its action removes it.
/// - A new body goes the path of a usual frame in its first step, and waits for the rest of that frame. A bullet often
///   begins within the character that shoots, and has to leave it before contacts are found.
class ContinuousCollision {
public:
    explicit ContinuousCollision(cpBody* body) : _body(body) {}

    void joinSpace() { *this = ContinuousCollision(_body); }   // as a new body
    void teleport() { _isNew = true; }                         // the game has put the body elsewhere, like a new one
    bool isNew() const { return _isNew; }                      // until the frame ends
    void waitForGame() { _isWaiting = !_isNew; }               // until the next frame; new bodies wait anyway

    /// Lets a new body go the path of a usual frame in its first step. Call this before stopAtContacts, or more new
    /// bodies would fall through floors in long frames.
    void beginStep(int index, int usualSteps);
    /// Ends the path of the next step at the first wall. Call this when the velocities of all bodies are final.
    /// `restOfFrame` is in seconds and includes the step.
    void preventTunnelling(double restOfFrame);
    void endFrame() { _isNew = _isWaiting = false; }

private:
    cpBody* _body;
    bool _isNew = true, _isWaiting = false;
    double _delay = 0;   // the time that the body has lost at a wall or by waiting, in seconds
};

}
