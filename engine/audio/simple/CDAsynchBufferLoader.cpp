#include "engine/audio/simple/CDAsynchBufferLoader.h"

#include "engine/audio/simple/CDOpenALSupport.h"
#include "engine/file/FileUtils.h"

namespace ccaudio {

void CDAsynchBufferLoader::load(std::vector<CDBufferLoadRequest> requests, std::function<void()> onComplete)
{
    cc::FileUtils::getInstance();   // only the main thread may make it
    _queue.run([this, requests = std::move(requests), onComplete = std::move(onComplete)](std::stop_token stop) {
        for (std::size_t i = 0; i < requests.size(); ++i) {
            if (stop.stop_requested()) return;
            _progress = float(i) / float(requests.size());
            const auto samples = CDGetOpenALAudioData(CDUtilities::fullPathFromRelativePath(requests[i].filePath));
            if (requests[i].soundId >= 0)
                _buffers.put(requests[i].soundId, samples ? SoundBuffer::create(*samples) : nullptr);
        }
        _progress = 1;
        if (onComplete) onComplete();
    });
}

}
