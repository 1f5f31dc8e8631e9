#pragma once

#include "engine/audio/mixer/Voice.h"

namespace ccaudio {

/// The sound of an event. A short sound is decoded once, in the background. A long one is decoded by each voice while
/// it plays.
class EventSound {
public:
    /// Opens a sound file. The result can be played at once. If the file has no sound, this logs the reason and returns
    /// null.
    static std::shared_ptr<const EventSound> load(Mixer& mixer, const std::string& name);

    double seconds() const { return _seconds; }
    std::unique_ptr<Voice> newVoice() const;

private:
    std::string _name;
    double _seconds = 0;
    std::shared_ptr<SoundBuffer> _buffer;   // of a short sound
    Bytes _bytes;                           // of a long sound
};

}
