#pragma once

#include "engine/armature/data/AnimationData.h"

namespace ccs {

/// The clock of a movement, or of one bone in it. It runs through two phases: the blend from the pose before, and the
/// movement itself, once or again and again. Time counts in frames of 1/60 second.
class ProcessBase : public cc::Ref {
public:
    virtual void pause() { _isPause = true; }
    virtual void resume() { _isPause = false; }
    virtual void stop() { _isComplete = true; }
    virtual void update(float dt);   // a step of more than a second is dropped
    bool isPause() const { return _isPause; }
    bool isComplete() const { return _isComplete; }
    bool isPlaying() const { return !_isPause && !_isComplete; }

    void setProcessScale(float processScale) { _processScale = processScale; }
    float getProcessScale() const { return _processScale; }
    float getCurrentPercent() const { return _currentPercent; }   // of the phase; above 1 in the step that ends it
    int getCurrentFrameIndex() const { return wholeFrames(frameAt(_currentPercent)); }
    int getRawDuration() const { return _rawDuration; }

protected:
    enum class Phase { blendToPose, blendToOnce, blendToLoop, once, loop };   // a pose is a movement of no duration

    void start(int rawDuration, int durationTo, int durationTween, bool loop);
    void gotoFrame(int frameIndex);     // of the movement itself, from where it plays on
    virtual void updateHandler() = 0;   // after each step
    /// Leaves the blend, and takes along what is left of the step. False when that is more than the whole movement.
    bool enterOnce();
    void enterLoop();
    void complete();
    bool isBlending() const { return _phase != Phase::once && _phase != Phase::loop; }
    float frameAt(float percent) const;   // among the keyframes

    Phase _phase = Phase::loop;
    int _phaseDuration = 0;
    float _currentFrame = 0;   // in the phase
    float _currentPercent = 0;

private:
    int _rawDuration = 0;     // as the keyframes count
    int _durationTween = 0;   // as it is played
    float _processScale = 1;
    bool _isPause = true, _isComplete = true;
};

}
