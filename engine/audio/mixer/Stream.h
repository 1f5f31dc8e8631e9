#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

/// Decodes a long sound piece by piece, for one voice. In some formats, the decoder has to read the whole file up to
/// the target of the first seek, which takes a while.
class Stream {
public:
    explicit Stream(std::unique_ptr<SoundFile> file);

    int channels() const { return _file->channels(); }
    int frequency() const { return _file->frequency(); }
    double seconds() const { return _file->seconds(); }
    std::shared_ptr<SoundBuffer> next();   // null at the end
    void seek(double seconds);
    /// Seeks on another thread. `next` and `seek` must not be called while `isFinding` is true.
    static void find(std::shared_ptr<Stream> stream, double seconds, cc::JobQueue& queue);
    bool isFinding() const { return _isFinding; }
    void setNumberOfLoops(int loops) { _numberOfLoops = loops; }   // repetitions; endless if below 0

private:
    const std::unique_ptr<SoundFile> _file;
    Samples _piece;
    int _numberOfLoops = 0, _loopsDone = 0;
    std::atomic<bool> _isFinding = false;
};

}
