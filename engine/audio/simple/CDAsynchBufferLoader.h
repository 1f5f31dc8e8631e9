#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

struct CDBufferLoadRequest {
    int soundId;
    std::string filePath;
};

/// A job for the mixer's preloader. It decodes these sounds, and updates `progress` after each of them.
struct CDAsynchBufferLoader {
    void operator()(std::stop_token stop) const;

    std::vector<SoundToCome> sounds;
    std::shared_ptr<std::atomic<float>> progress;   // from 0 to 1
    std::function<void()> onComplete;
};

}
