#pragma once

#include <string>
#include <unordered_map>
#include <vector>

namespace ccaudio {

class CDSoundEngine;

/// Gives each file a sound id in an engine, which must outlive it.
class CDBufferManager {
public:
    static constexpr int noBuffer = -1;

    explicit CDBufferManager(CDSoundEngine& engine) : _engine(engine) {}

    int bufferForFile(const std::string& path, bool create);
    void preloadFile(const std::string& path);   // which then has an id, though it may be no sound
    void releaseBufferForFile(const std::string& path);

private:
    int newId();

    CDSoundEngine& _engine;
    std::unordered_map<std::string, int> _loadedBuffers;
    std::vector<int> _freedBuffers;   // the last is used first
    int _nextBufferId = 0;
};

}
