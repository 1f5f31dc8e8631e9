#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

/// A table of sounds. Their ids are small numbers.
class BufferTable {
public:
    int size() const { return int(_sounds.size()); }
    std::shared_ptr<SoundBuffer> at(int soundId) const;   // null if there is no such sound
    void put(int soundId, SoundToCome sound);             // enlarges the table if necessary

private:
    static constexpr int firstSize = 64, growth = 16;

    std::vector<SoundToCome> _sounds{firstSize};
};

}
