#pragma once

#include "engine/audio/mixer/Mixer.h"
#include "engine/audio/file/SoundFile.h"

namespace ccaudio {

/// A whole sound in the memory of the mixer. Any number of voices can play it at once. Whoever holds one holds the
/// mixer, too.
class SoundBuffer {
public:
    static std::shared_ptr<SoundBuffer> create(const Samples& samples);   // null where OpenAL refuses them
    /// Decodes the file on the mixer's queue. Voices that play the sound meanwhile begin when it is there.
    static std::shared_ptr<SoundBuffer> load(Mixer& mixer, std::shared_ptr<SoundFile> file);
    ~SoundBuffer() { alDeleteBuffers(1, &_name); }
    SoundBuffer(const SoundBuffer&) = delete;

    bool isLoading() const { return _isLoading; }
    ALuint name() const { return _name; }
    int channels() const { return _channels; }
    int sizeInBytes() const { return get(AL_SIZE); }   // 0 for one that loads, or that could not be decoded
    int frequency() const { return get(AL_FREQUENCY); }
    float seconds() const;

private:
    explicit SoundBuffer(int channels) : _channels(channels) { alGenBuffers(1, &_name); }
    void fill(const Samples& samples);
    int get(ALenum property) const;

    const int _channels;
    ALuint _name = 0;
    std::atomic<bool> _isLoading = false;
};

}
