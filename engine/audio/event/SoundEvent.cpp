#include "engine/audio/event/SoundEvent.h"

#include <algorithm>
#include <cmath>

namespace ccaudio {

unsigned SoundEvent::state() const
{
    if (!isSounding()) return ready;
    return ready | channelsActive | (_stoppedAt ? 0 : playing);
}

void SoundEvent::start(std::shared_ptr<SoundBuffer> sound)
{
    _stoppedAt.reset();
    _voice.emplace();
    _voice->setBuffer(std::move(sound));
    _voice->setLooping(_definition.loop || !_definition.sustain.empty());
    if (_definition.range) _voice->panStereoSounds();
    update();
}

void SoundEvent::stop(bool immediate)
{
    if (immediate || _definition.fadeOut == 0) _voice.reset();
    else if (!_stoppedAt) _stoppedAt = _surroundings.seconds;
}

bool SoundEvent::keyOff(const std::string& parameter)
{
    if (parameter.empty() || parameter != _definition.sustain) return false;
    if (_voice) _voice->setLooping(false);
    return true;
}

void SoundEvent::update()
{
    if (!isSounding() || fade() <= 0) return _voice.reset();
    _voice->setGain(_mute ? 0 : _volume * _category.loudness() * fade() * nearness());
    _voice->setPan(pan());

    const Voice::State state = _voice->state();
    if (_paused || _category.holdsEvents()) _voice->pause();
    else if (state == Voice::State::fresh || state == Voice::State::paused) _voice->play();
}

void SoundEvent::setVolume(float volume)
{
    _volume = clampVolume(volume);
    update();
}

void SoundEvent::setMute(bool mute)
{
    _mute = mute;
    update();
}

void SoundEvent::setPaused(bool paused)
{
    _paused = paused;
    update();
}

void SoundEvent::setPosition(const cc::Vec3& position)
{
    _position = position;
    update();
}

float SoundEvent::fade() const
{
    return _stoppedAt ? 1 - float(_surroundings.seconds - *_stoppedAt) / _definition.fadeOut : 1;
}

float SoundEvent::distance() const
{
    const cc::Vec3& listener = _surroundings.listener;
    return std::hypot(_position.x - listener.x, _position.y - listener.y, _position.z - listener.z);
}

float SoundEvent::nearness() const
{
    if (!_definition.range) return 1;
    const auto [near, far] = *_definition.range;
    return distance() < far ? clampVolume((far - distance()) / (far - near)) : 0;
}

float SoundEvent::pan() const
{
    if (!_definition.range || distance() == 0) return 0;
    // Within the near range it glides through the middle, where it would otherwise jump from side to side.
    return (_position.x - _surroundings.listener.x) / std::max(distance(), _definition.range->near);
}

}
