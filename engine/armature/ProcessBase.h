#pragma once

#include "engine/armature/data/AnimationData.h"

namespace ccs {

/// The timer of a movement, or of one bone in it. It has two phases: first the blend from the previous pose, then the
/// movement itself, once or in a loop. Times are in frames of 1/60 second.
class ProcessBase : public cc::Ref {
public:
    virtual void pause() { _isPause = true; }
    virtual void resume() { _isPause = false; }
    virtual void stop() { _isComplete = true; }
    virtual void update(float dt);   // ignores a step of more than a second
    bool isPause() const { return _isPause; }
    bool isComplete() const { return _isComplete; }
    bool isPlaying() const { return !_isPause && !_isComplete; }

    void setProcessScale(float processScale) { _processScale = processScale; }
    float getProcessScale() const { return _processScale; }
    /// Progress of the phase, from 0 to 1; above 1 in the update that ends it.
    float getCurrentPercent() const { return _currentPercent; }
    int getCurrentFrameIndex() const { return wholeFrames(frameAt(_currentPercent)); }
    int getRawDuration() const { return _rawDuration; }

protected:
    /// blendToPose: for a movement of duration 0.
    enum class Phase { blendToPose, blendToOnce, blendToLoop, once, loop };

    void start(int rawDuration, int durationTo, int durationTween, bool loop);
    void gotoFrame(int frameIndex);     // continues the movement from this frame, without a blend
    virtual void updateHandler() = 0;   // called after each step
    /// Ends the blend and starts the movement with the rest of the time step. Returns false if that rest is longer than
    /// the whole movement.
    bool enterOnce();
    void enterLoop();
    void complete();
    bool isBlending() const { return _phase != Phase::once && _phase != Phase::loop; }
    float frameAt(float percent) const;   // the position among the keyframes, in frames

    Phase _phase = Phase::loop;
    int _phaseDuration = 0;
    float _currentFrame = 0;   // within the phase
    float _currentPercent = 0;

private:
    int _rawDuration = 0;     // in the file, in frames
    int _durationTween = 0;   // when played, in frames
    float _processScale = 1;
    bool _isPause = true, _isComplete = true;
};

}
