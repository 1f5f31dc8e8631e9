#pragma once

#include "engine/audio/simple/BufferTable.h"

namespace ccaudio {

struct CDBufferLoadRequest {
    int soundId;
    std::string filePath;
};

/// Reads and decodes sounds into a table, one after the other, away from the main thread. What plays there goes on with
/// the sound that it has.
class CDAsynchBufferLoader {
public:
    explicit CDAsynchBufferLoader(BufferTable& buffers) : _buffers(buffers) {}

    void load(std::vector<CDBufferLoadRequest> requests, std::function<void()> onComplete);
    float progress() const { return _progress; }   // from 0 to 1

private:
    BufferTable& _buffers;
    std::atomic<float> _progress = 0;
    cc::JobQueue _queue{"sound loader"};
};

}
