#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

struct CDBufferLoadRequest {
    int soundId;
    std::string filePath;
};

/// Runs on the mixer's queue, and counts sounds as they are decoded there.
struct CDAsynchBufferLoader {
    void operator()(std::stop_token stop) const;

    std::vector<SoundToCome> sounds;
    std::shared_ptr<std::atomic<float>> progress;   // from 0 to 1
    std::function<void()> onComplete;
};

}
