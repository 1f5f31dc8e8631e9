#include "engine/audio/event/SoundEvent.h"

#include <algorithm>
#include <cmath>

namespace ccaudio {

unsigned SoundEvent::state() const
{
    if (!isSounding()) return ready;
    return ready | channelsActive | (_fade ? 0 : playing);
}

void SoundEvent::start(std::shared_ptr<const EventSound> sound)
{
    _fade.reset();
    _voice = nullptr;
    _sound = std::move(sound);
    _isLooping = _definition.loop || !_definition.sustain.empty();
    _clock = {0, now(), isHeld()};
    update();
}

void SoundEvent::stop(bool immediate)
{
    if (immediate || _definition.fadeOut == 0) _sound = nullptr;
    else if (!_fade) {
        _fade = {now() + _definition.fadeOut, _definition.fadeOut};
        if (_voice) _voice->stopAfter(*_fade);
    }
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

void SoundEvent::speak()
{
    const bool isNew = !_voice;
    const double from = isNew ? getSoundPosition() : 0;
    if (isNew) {
        _voice = _sound->newVoice();
        _voice->setLooping(_isLooping);
        if (_definition.range) _voice->panStereoSounds();
        if (_fade) _voice->stopAfter(*_fade);
    }
    _voice->setGain(gain());
    _voice->setPan(pan());
    if (isNew) _voice->play(from);
}

void SoundEvent::keepSilent()
{
    if (!isSounding()) _sound = nullptr;
    _clock = {getSoundPosition(), now(), isHeld()};
    _voice = nullptr;
}

bool SoundEvent::isSounding() const
{
    if (!_sound || (_fade && _fade->at(now()) == 0)) return false;
    return _voice ? _voice->state() != Voice::State::stopped : _isLooping || _clock.at(now()) < _sound->seconds();
}

void SoundEvent::update()
{
    if (loudness() > 0) speak();
    else keepSilent();
}

double SoundEvent::getSoundPosition() const
{
    if (_voice) return _voice->seconds();
    return _sound ? std::fmod(_clock.at(now()), _sound->seconds()) : 0;
}

float SoundEvent::gain() const
{
    if (_mute || !isSounding() || isHeld()) return 0;
    return _volume * _category.loudness() * nearness();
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
    // Within the near range, the pan changes gradually. Otherwise, a sound that passes close by would jump to the other
    // side.
    return (_position.x - _surroundings.listener.x) / std::max(distance(), _definition.range->near);
}

}
