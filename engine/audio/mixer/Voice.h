#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

/// `volume` within 0 and 1. What is no number counts as 1.
inline float clampVolume(float volume) { return volume <= 0 ? 0 : volume < 1 ? volume : 1; }

/// An OpenAL source: plays one sound at a time. Its setters take any number and make sense of it.
class Voice {
public:
    enum class State { fresh = AL_INITIAL, playing = AL_PLAYING, paused = AL_PAUSED, stopped = AL_STOPPED };

    Voice();
    ~Voice() { alDeleteSources(1, &_name); }
    Voice(const Voice&) = delete;

    ALuint name() const { return _name; }   // 0 when the mixer had none left
    const SoundBuffer* buffer() const { return _buffer.get(); }
    void setBuffer(std::shared_ptr<SoundBuffer> buffer);   // ends what it played, and leaves it fresh

    State state() const { return State(get(AL_SOURCE_STATE)); }
    void play() { alSourcePlay(_name); }   // goes on after a pause; otherwise from the start
    void pause() { alSourcePause(_name); }
    void stop() { alSourceStop(_name); }
    void rewind() { alSourceRewind(_name); }

    void setGain(float gain);
    void setMasterGain(float gain);   // of the family that it belongs to; the two are multiplied
    float pitch() const { return _pitch; }
    void setPitch(float pitch);
    float pan() const { return _pan; }
    void setPan(float pan);   // from -1, left, to 1, right; further out it gets softer
    void panStereoSounds();   // which otherwise keep their two sides
    bool isLooping() const { return get(AL_LOOPING) == AL_TRUE; }
    void setLooping(bool looping) { alSourcei(_name, AL_LOOPING, looping); }

    int get(ALenum property) const;

private:
    const std::shared_ptr<Mixer> _mixer = Mixer::open();
    std::shared_ptr<SoundBuffer> _buffer;
    ALuint _name = 0;
    float _gain = 1, _masterGain = 1, _pitch = 1, _pan = 0;
};

}
