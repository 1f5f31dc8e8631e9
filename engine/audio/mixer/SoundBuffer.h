#pragma once

#include "engine/audio/file/SoundFile.h"
#include "engine/audio/mixer/Mixer.h"

namespace ccaudio {

/// A whole sound in the memory of the mixer. Any number of voices can play it at once. Whoever holds one holds the
/// mixer, too.
class SoundBuffer {
public:
    static std::shared_ptr<SoundBuffer> create(const Samples& samples);   // null where OpenAL refuses them
    /// Decodes the file behind all others that are loaded. Who plays the sound earlier calls `decode` on another thread, and
    /// begins when it is there.
    static std::shared_ptr<SoundBuffer> load(Mixer& mixer, std::unique_ptr<SoundFile> file);
    ~SoundBuffer() { alDeleteBuffers(1, &_name); }
    SoundBuffer(const SoundBuffer&) = delete;

    bool isLoading() const { return _isLoading; }
    void decode(std::stop_token stop);   // unless somebody has begun to
    ALuint name() const { return _name; }
    int channels() const { return _channels; }
    int sizeInBytes() const { return get(AL_SIZE); }   // 0 for one that loads, or that could not be decoded
    int frequency() const { return get(AL_FREQUENCY); }
    double seconds() const;

private:
    explicit SoundBuffer(int channels) : _channels(channels) { alGenBuffers(1, &_name); }
    void fill(const Samples& samples);
    int get(ALenum property) const;

    const int _channels;
    ALuint _name = 0;
    std::unique_ptr<SoundFile> _file;   // of whoever decodes it
    std::atomic<bool> _isLoading = false, _isBegun = false;
};

/// One that is opened when it is first asked for, on whatever thread that is. Null when it is no sound.
using SoundToCome = std::shared_future<std::shared_ptr<SoundBuffer>>;

}
