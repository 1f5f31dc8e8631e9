#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

/// Decodes a long sound piece by piece, for one voice.
class Stream {
public:
    explicit Stream(std::unique_ptr<SoundFile> file);

    int channels() const { return _file->channels(); }
    double seconds() const { return _file->seconds(); }
    std::shared_ptr<SoundBuffer> next();   // null at the end
    void seek(double seconds);
    void setNumberOfLoops(int loops) { _numberOfLoops = loops; }   // how often it starts again; below 0 for ever

private:
    const std::unique_ptr<SoundFile> _file;
    Samples _piece;
    int _numberOfLoops = 0, _loopsDone = 0;
};

}
