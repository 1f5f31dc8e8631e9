#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

/// Decodes a long sound piece by piece, for one voice. In some formats, a place is only found by reading up to it, which
/// takes a while the first time.
class Stream {
public:
    explicit Stream(std::unique_ptr<SoundFile> file);

    int channels() const { return _file->channels(); }
    int frequency() const { return _file->frequency(); }
    double seconds() const { return _file->seconds(); }
    std::shared_ptr<SoundBuffer> next();   // null at the end
    void seek(double seconds);
    /// Finds a place on another thread. Until that is done, nobody else may call `next` or `seek`.
    static void find(std::shared_ptr<Stream> stream, double seconds, cc::JobQueue& queue);
    bool isFinding() const { return _isFinding; }
    void setNumberOfLoops(int loops) { _numberOfLoops = loops; }   // how often it starts again; below 0 for ever

private:
    const std::unique_ptr<SoundFile> _file;
    Samples _piece;
    int _numberOfLoops = 0, _loopsDone = 0;
    std::atomic<bool> _isFinding = false;
};

}
