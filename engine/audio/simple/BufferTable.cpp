#include "engine/audio/simple/BufferTable.h"

namespace ccaudio {

std::shared_ptr<SoundBuffer> BufferTable::at(int soundId) const
{
    return soundId >= 0 && soundId < size() && _sounds[soundId].valid() ? _sounds[soundId].get() : nullptr;
}

void BufferTable::put(int soundId, SoundToCome sound)
{
    if (soundId >= size()) _sounds.resize((std::size_t(soundId) / growth + 1) * growth);
    _sounds[soundId] = std::move(sound);
}

}
