#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

/// Sounds, each under a small number.
class BufferTable {
public:
    int size() const { return int(_sounds.size()); }
    std::shared_ptr<SoundBuffer> at(int soundId) const;   // null for none
    void put(int soundId, SoundToCome sound);             // grows as it has to

private:
    static constexpr int firstSize = 64, growth = 16;

    std::vector<SoundToCome> _sounds{firstSize};
};

}
