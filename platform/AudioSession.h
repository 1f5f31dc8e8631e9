#pragma once

#include <atomic>
#include <functional>

namespace platform {

/// How a game shares the speakers with other programs. On a phone, the system acts on these values and changes them. A
/// desktop mixes the sounds of all programs and interrupts none, so it ignores them.
struct AudioSession {
    enum class Category { ambient, soloAmbient, playback, playAndRecord };

    static AudioSession& shared()
    {
        static auto* session = new AudioSession;   // never destroyed: other static objects use it until the end
        return *session;
    }

    // The game sets these.
    Category category = Category::soloAmbient;
    std::function<void()> onBeginInterruption, onEndInterruption;   // for example by a phone call

    // The system sets this, and any thread may read it.
    std::atomic<bool> isOtherAudioPlaying = false;
};

}
