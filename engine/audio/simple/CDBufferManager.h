#pragma once

#include <string>
#include <unordered_map>
#include <vector>

namespace ccaudio {

class CDSoundEngine;

/// Gives each sound file an id in a sound engine. The engine must outlive this object.
class CDBufferManager {
public:
    static constexpr int noBuffer = -1;

    explicit CDBufferManager(CDSoundEngine& engine) : _engine(engine) {}

    int bufferForFile(const std::string& path, bool create);
    void preloadFile(const std::string& path);   // loads it in the background; it gets an id even if it has no sound
    void releaseBufferForFile(const std::string& path);

private:
    int newId();

    CDSoundEngine& _engine;
    std::unordered_map<std::string, int> _loadedBuffers;
    std::vector<int> _freedBuffers;   // ids that can be used again, the last one first
    int _nextBufferId = 0;
};

}
