#pragma once

#include "engine/audio/file/SoundFile.h"
#include "engine/audio/mixer/Mixer.h"

#include <future>

namespace ccaudio {

/// A whole sound in the memory of OpenAL. Any number of voices can play it at once. Its owner must also keep the mixer
/// alive.
class SoundBuffer {
public:
    static std::shared_ptr<SoundBuffer> create(const Samples& samples);   // null if OpenAL refuses them
    /// Decodes the file in the background, after all files that were loaded before. If a voice needs the sound earlier,
    /// it calls `decode` on another thread, and begins to play when that is done.
    static std::shared_ptr<SoundBuffer> load(Mixer& mixer, std::unique_ptr<SoundFile> file);
    ~SoundBuffer() { alDeleteBuffers(1, &_name); }
    SoundBuffer(const SoundBuffer&) = delete;

    bool isLoading() const { return _isLoading; }
    void decode(std::stop_token stop);   // does nothing if another thread has begun to decode it
    ALuint name() const { return _name; }
    int channels() const { return _channels; }
    int sizeInBytes() const { return get(AL_SIZE); }   // 0 while it is loading, or if it can't be decoded
    int frequency() const { return get(AL_FREQUENCY); }
    double seconds() const;

private:
    explicit SoundBuffer(int channels) : _channels(channels) { alGenBuffers(1, &_name); }
    void fill(const Samples& samples);
    int get(ALenum property) const;

    const int _channels;
    ALuint _name = 0;
    std::unique_ptr<SoundFile> _file;   // used only by the thread that decodes it
    std::atomic<bool> _isLoading = false, _isBegun = false;
};

/// A buffer that is opened when a thread first needs it, and on that thread. Null if the file has no sound.
using SoundToCome = std::shared_future<std::shared_ptr<SoundBuffer>>;

}
