#pragma once

#include "engine/audio/mixer/Voice.h"
#include "engine/base/Data.h"

#include <array>
#include <atomic>
#include <functional>

namespace ccaudio {

/// Plays a long sound, and decodes only what comes next: less than a second of it.
class Stream {
public:
    /// Null, with a line in the log, when the file is no sound. `onFinished` runs on the main thread each time that it
    /// has played to its end, unless the stream is gone by then.
    static std::unique_ptr<Stream> open(const std::string& path, std::function<void()> onFinished);
    ~Stream();

    void play();   // from where it is; after its end that is the start
    void pause();
    void rewind();   // goes on playing if it did
    bool isPlaying() const { return _isPlaying; }
    void setVolume(float volume) { _voice.setGain(volume); }
    void setNumberOfLoops(int loops);   // how often it starts again; below 0 for ever

private:
    friend class Mixer;

    Stream(cc::Data bytes, std::unique_ptr<SoundFile> file, std::function<void()> onFinished);

    // These run under the mixer's lock, on its thread or the main one.
    void feed();
    bool fill(ALuint buffer);
    void goToStart();
    void finish();

    const std::shared_ptr<Mixer> _mixer = Mixer::open();
    const cc::Data _bytes;
    const std::unique_ptr<SoundFile> _file;
    const std::shared_ptr<std::function<void()>> _onFinished;
    Voice _voice;
    std::array<ALuint, 4> _buffers{};   // they are queued in turn
    std::size_t _nextBuffer = 0;
    std::vector<std::int16_t> _samples;   // room for one of them
    int _numberOfLoops = 0, _loopsDone = 0;
    std::atomic<bool> _isPlaying = false;
};

}
