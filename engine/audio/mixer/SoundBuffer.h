#pragma once

#include "engine/audio/mixer/Mixer.h"
#include "engine/audio/mixer/SoundFile.h"

namespace ccaudio {

/// A whole sound in the memory of the mixer. Any number of voices can play it at once.
class SoundBuffer {
public:
    static std::shared_ptr<SoundBuffer> create(const Samples& samples);   // null where OpenAL refuses them
    ~SoundBuffer() { alDeleteBuffers(1, &_name); }
    SoundBuffer(const SoundBuffer&) = delete;

    ALuint name() const { return _name; }
    int sizeInBytes() const { return get(AL_SIZE); }
    int frequency() const { return get(AL_FREQUENCY); }
    float seconds() const;

private:
    SoundBuffer() { alGenBuffers(1, &_name); }
    int get(ALenum property) const;

    const std::shared_ptr<Mixer> _mixer = Mixer::open();
    ALuint _name = 0;
};

}
