#include "engine/audio/event/SoundEvent.h"

#include <algorithm>
#include <cmath>

namespace ccaudio {

unsigned SoundEvent::state() const
{
    if (!isSounding()) return ready;
    return ready | channelsActive | (_stoppedAt ? 0 : playing);
}

void SoundEvent::start(std::shared_ptr<const EventSound> sound)
{
    _stoppedAt.reset();
    _voice = nullptr;
    _sound = std::move(sound);
    _isLooping = _definition.loop || !_definition.sustain.empty();
    _silentFrom = 0;
    _silentSince = now();
    update();
}

void SoundEvent::stop(bool immediate)
{
    if (immediate || _definition.fadeOut == 0) _sound = nullptr;
    else if (!_stoppedAt) _stoppedAt = now();
    update();
}

bool SoundEvent::keyOff(const std::string& parameter)
{
    if (parameter.empty() || parameter != _definition.sustain) return false;
    if (_voice) _voice->setLooping(false);
    else keepSilent();
    _isLooping = false;
    return true;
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

float SoundEvent::loudness() const
{
    if (_mute || !isSounding() || isHeld()) return 0;
    return _volume * _category.loudness() * fade() * nearness();
}

void SoundEvent::speak(float loudness)
{
    const bool isNew = !_voice;
    const double from = isNew ? placeInSound() : 0;
    if (isNew) {
        _voice = _sound->newVoice();
        _voice->setLooping(_isLooping);
        if (_definition.range) _voice->panStereoSounds();
    }
    _voice->setGain(loudness);
    _voice->setPan(pan());
    if (isNew) _voice->play(from);
}

void SoundEvent::keepSilent()
{
    if (!isSounding()) _sound = nullptr;
    _silentFrom = placeInSound();
    _silentSince = now();
    _wasHeld = isHeld();
    _voice = nullptr;
}

bool SoundEvent::isSounding() const
{
    if (!_sound || fade() <= 0) return false;
    return _voice ? _voice->state() != Voice::State::stopped : _isLooping || silentSeconds() < _sound->seconds();
}

void SoundEvent::update()
{
    const float loudness = this->loudness();
    loudness > 0 ? speak(loudness) : keepSilent();
}

double SoundEvent::silentSeconds() const { return _silentFrom + (_wasHeld ? 0 : now() - _silentSince); }

double SoundEvent::placeInSound() const
{
    return _sound ? std::fmod(_voice ? _voice->seconds() : silentSeconds(), _sound->seconds()) : 0;
}

float SoundEvent::fade() const { return _stoppedAt ? 1 - float(now() - *_stoppedAt) / _definition.fadeOut : 1; }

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
