#include "engine/armature/ProcessBase.h"

#include <cmath>

namespace ccs {

void ProcessBase::update(float dt)
{
    constexpr float secondsPerFrame = 1 / 60.0f;
    const float frames = _processScale * dt / secondsPerFrame;
    if (!isPlaying() || _rawDuration < 0 || dt > 1 || !std::isfinite(frames)) return;
    // Otherwise a pose would end during the update(0) that starts it.
    if (_phase == Phase::blendToPose && dt == 0) return;
    if (_phaseDuration <= 0) {
        _currentPercent = 1;
        _currentFrame = 0;
    } else {
        _currentFrame += frames;
        _currentPercent = _currentFrame / _phaseDuration;
        _currentFrame = std::fmod(_currentFrame, float(_phaseDuration));
    }
    updateHandler();
}

void ProcessBase::start(int rawDuration, int durationTo, int durationTween, bool loop)
{
    _isComplete = _isPause = false;
    _rawDuration = rawDuration;
    _durationTween = durationTween;
    _phase = rawDuration == 0 ? Phase::blendToPose : loop ? Phase::blendToLoop : Phase::blendToOnce;
    _phaseDuration = durationTo;
    _currentFrame = 0;
}

void ProcessBase::gotoFrame(int frameIndex)
{
    _isComplete = _isPause = false;
    if (_phase == Phase::blendToOnce) _phase = Phase::once;
    if (_phase == Phase::blendToLoop) _phase = Phase::loop;
    _phaseDuration = _durationTween;
    _currentPercent = _rawDuration > 1 ? frameIndex / float(_rawDuration - 1) : 0;
    _currentFrame = _phaseDuration * _currentPercent;
}

bool ProcessBase::enterOnce()
{
    _phase = Phase::once;
    _currentFrame = (_currentPercent - 1) * _phaseDuration;
    _phaseDuration = _durationTween;
    _currentPercent = _phaseDuration > 0 ? _currentFrame / _phaseDuration : 1;
    return _currentPercent < 1;
}

void ProcessBase::enterLoop()
{
    _phase = Phase::loop;
    _phaseDuration = std::max(_durationTween, 1);
}

void ProcessBase::complete()
{
    _currentPercent = 1;
    _isComplete = true;
}

float ProcessBase::frameAt(float percent) const
{
    // Rounding errors after a jump to a frame must not give a position just before that frame.
    const float frame = std::max(_rawDuration - 1, 0) * percent, nearest = std::round(frame);
    return std::abs(frame - nearest) < 0.001f ? nearest : frame;
}

}
