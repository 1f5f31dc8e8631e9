#include "engine/audio/simple/BufferTable.h"

namespace ccaudio {

int BufferTable::size() const
{
    std::lock_guard lock(_mutex);
    return int(_buffers.size());
}

std::shared_ptr<SoundBuffer> BufferTable::at(int soundId) const
{
    std::lock_guard lock(_mutex);
    return soundId >= 0 && soundId < std::ssize(_buffers) ? _buffers[soundId] : nullptr;
}

std::shared_ptr<SoundBuffer> BufferTable::put(int soundId, std::shared_ptr<SoundBuffer> buffer)
{
    std::lock_guard lock(_mutex);
    if (soundId >= std::ssize(_buffers)) _buffers.resize((std::size_t(soundId) / growth + 1) * growth);
    return std::exchange(_buffers[soundId], std::move(buffer));
}

}
