#include "engine/audio/simple/CDAsynchBufferLoader.h"

namespace ccaudio {

void CDAsynchBufferLoader::operator()(std::stop_token stop) const
{
    *progress = 0;
    for (std::size_t i = 0; i < sounds.size(); ++i) {
        if (const auto sound = sounds[i].get()) sound->decode(stop);
        if (stop.stop_requested()) return;
        *progress = float(i + 1) / float(sounds.size());
    }
    *progress = 1;
    if (onComplete) onComplete();
}

}
