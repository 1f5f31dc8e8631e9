#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

namespace ccaudio {

class CDSoundEngine;

struct CDBufferLoadRequest {
    int soundId;
    std::string filePath;
};

/// Loads sounds into an engine on a thread of its own. Its destructor waits until all are there.
class CDAsynchBufferLoader {
public:
    /// Begins once the loader `before` it, if any, is done.
    CDAsynchBufferLoader(CDSoundEngine& engine, std::vector<CDBufferLoadRequest> requests,
        std::function<void()> onComplete, std::unique_ptr<CDAsynchBufferLoader> before);

    float progress() const { return _progress; }   // from 0 to 1

private:
    void load(CDSoundEngine& engine, const std::vector<CDBufferLoadRequest>& requests);

    std::atomic<float> _progress = 0;
    std::jthread _thread;
};

}
