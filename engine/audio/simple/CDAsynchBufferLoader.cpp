#include "engine/audio/simple/CDAsynchBufferLoader.h"

#include "engine/audio/simple/CDSoundEngine.h"
#include "engine/file/FileUtils.h"

namespace ccaudio {

CDAsynchBufferLoader::CDAsynchBufferLoader(CDSoundEngine& engine, std::vector<CDBufferLoadRequest> requests,
    std::function<void()> onComplete, std::unique_ptr<CDAsynchBufferLoader> before)
{
    cc::FileUtils::getInstance();   // only the main thread may make it
    _thread = std::jthread([this, &engine, requests = std::move(requests), onComplete = std::move(onComplete),
                               before = std::move(before)]() mutable {
        before.reset();
        load(engine, requests);
        if (onComplete) onComplete();
    });
}

void CDAsynchBufferLoader::load(CDSoundEngine& engine, const std::vector<CDBufferLoadRequest>& requests)
{
    for (std::size_t i = 0; i < requests.size(); ++i) {
        _progress = float(i) / float(requests.size());
        engine.loadBuffer(requests[i].soundId, requests[i].filePath);
    }
    _progress = 1;
}

}
