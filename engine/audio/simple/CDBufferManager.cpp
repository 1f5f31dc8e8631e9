#include "engine/audio/simple/CDBufferManager.h"

#include "engine/audio/simple/CDSoundEngine.h"

namespace ccaudio {

int CDBufferManager::bufferForFile(const std::string& path, bool create)
{
    if (const auto found = _loadedBuffers.find(path); found != _loadedBuffers.end()) {
        if (_engine.validateBufferId(found->second)) return found->second;
        releaseBufferForFile(path);   // the file had no sound when it was preloaded, but may have been replaced
    }
    if (!create) return noBuffer;
    const int soundId = newId();
    _loadedBuffers[path] = soundId;
    if (_engine.loadBuffer(soundId, path)) return soundId;
    releaseBufferForFile(path);
    return noBuffer;
}

void CDBufferManager::preloadFile(const std::string& path)
{
    if (_loadedBuffers.contains(path)) return;
    const int soundId = newId();
    _loadedBuffers[path] = soundId;
    _engine.preloadBuffer(soundId, path);
}

void CDBufferManager::releaseBufferForFile(const std::string& path)
{
    const auto released = _loadedBuffers.extract(path);
    if (!released) return;
    _engine.unloadBuffer(released.mapped());
    _freedBuffers.push_back(released.mapped());
}

int CDBufferManager::newId()
{
    if (_freedBuffers.empty()) return _nextBufferId++;
    const int soundId = _freedBuffers.back();
    _freedBuffers.pop_back();
    return soundId;
}

}
