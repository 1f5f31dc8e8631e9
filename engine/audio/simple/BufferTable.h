#pragma once

#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

/// Sounds, each under a small number. Any thread may put one there.
class BufferTable {
public:
    int size() const;
    std::shared_ptr<SoundBuffer> at(int soundId) const;   // null for none
    /// Grows as it has to. Answers what was there.
    std::shared_ptr<SoundBuffer> put(int soundId, std::shared_ptr<SoundBuffer> buffer);

private:
    static constexpr int firstSize = 64, growth = 16;

    mutable std::mutex _mutex;
    std::vector<std::shared_ptr<SoundBuffer>> _buffers{firstSize};
};

}
