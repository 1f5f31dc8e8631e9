#include "engine/audio/mixer/Voice.h"

#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace ccaudio {

Voice::Voice()
{
    alGenSources(1, &_name);
    setPan(0);
}

void Voice::setBuffer(std::shared_ptr<SoundBuffer> buffer)
{
    rewind();   // OpenAL refuses a new buffer while the voice plays or pauses
    alSourcei(_name, AL_BUFFER, buffer ? ALint(buffer->name()) : 0);
    _buffer = std::move(buffer);
}

void Voice::setGain(float gain)
{
    _gain = clampVolume(gain);
    alSourcef(_name, AL_GAIN, _gain * _masterGain);
}

void Voice::setMasterGain(float gain)
{
    _masterGain = clampVolume(gain);
    setGain(_gain);
}

void Voice::setPitch(float pitch)
{
    _pitch = pitch > 0 && std::isfinite(pitch) ? pitch : 1;
    alSourcef(_name, AL_PITCH, _pitch);
}

void Voice::setPan(float pan)
{
    // OpenAL hears only the direction, so the sound moves on an arc around the listener. On a straight line
    // from ear to ear, the slightest pan would be all on one side.
    constexpr float widestAngle = std::numbers::pi_v<float> / 3;   // from here on, the other side is silent
    _pan = std::isfinite(pan) ? pan : 0;
    const float angle = std::clamp(_pan, -1.0f, 1.0f) * widestAngle;
    const float distance = std::clamp(std::abs(_pan), 1.0f, 1e6f);
    alSource3f(_name, AL_POSITION, distance * std::sin(angle), 0, -distance * std::cos(angle));
}

void Voice::panStereoSounds() { alSourcei(_name, AL_SOURCE_SPATIALIZE_SOFT, AL_TRUE); }

int Voice::get(ALenum property) const
{
    ALint value = 0;
    alGetSourcei(_name, property, &value);
    return value;
}

}
