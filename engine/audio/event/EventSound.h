#pragma once

#include "engine/audio/mixer/Voice.h"

namespace ccaudio {

/// The sound of an event. A short one is decoded once, on the mixer's queue; a long one by each voice as it plays.
class EventSound {
public:
    /// Null, with a line in the log, when it is no sound. It can be played at once.
    static std::shared_ptr<const EventSound> load(Mixer& mixer, const std::string& name);

    double seconds() const { return _seconds; }
    std::unique_ptr<Voice> newVoice() const;

private:
    std::string _name;
    double _seconds = 0;
    std::shared_ptr<SoundBuffer> _buffer;   // of a short one
    Bytes _bytes;                           // of a long one
};

}
