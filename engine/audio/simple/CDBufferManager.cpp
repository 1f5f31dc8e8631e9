#include "engine/audio/simple/CDBufferManager.h"

#include "engine/audio/simple/CDSoundEngine.h"

namespace ccaudio {

int CDBufferManager::bufferForFile(const std::string& path, bool create)
{
    if (const auto found = _loadedBuffers.find(path); found != _loadedBuffers.end()) return found->second;
    if (!create) return noBuffer;

    if (_freedBuffers.empty()) _freedBuffers.push_back(_nextBufferId++);
    const int soundId = _freedBuffers.back();
    if (!_engine.loadBuffer(soundId, path)) return noBuffer;
    _freedBuffers.pop_back();
    return _loadedBuffers[path] = soundId;
}

void CDBufferManager::releaseBufferForFile(const std::string& path)
{
    const auto released = _loadedBuffers.extract(path);
    if (!released) return;
    _engine.unloadBuffer(released.mapped());
    _freedBuffers.push_back(released.mapped());
}

}
