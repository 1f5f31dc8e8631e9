#pragma once

#include <atomic>
#include <functional>

namespace platform {

/// What a game and the system agree on about sharing the speakers with other programs. A desktop mixes all programs and
/// interrupts none, so it leaves these as they are.
struct AudioSession {
    enum class Category { ambient, soloAmbient, playback, playAndRecord };

    static AudioSession& shared()
    {
        static auto* session = new AudioSession;   // outlives whatever ends with the process
        return *session;
    }

    // The game sets these.
    Category category = Category::soloAmbient;
    std::function<void()> onBeginInterruption, onEndInterruption;   // such as by a phone call

    // The system sets this, while a thread may ask.
    std::atomic<bool> isOtherAudioPlaying = false;
};

}
