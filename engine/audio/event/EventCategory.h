#pragma once

namespace ccaudio {

/// Volume, mute and pause of its events and subcategories.
struct EventCategory {
    float loudness() const { return (mute ? 0 : volume) * (parent ? parent->loudness() : 1); }
    bool holdsEvents() const { return paused || (parent && parent->holdsEvents()); }

    const EventCategory* parent = nullptr;
    float volume = 1;
    bool mute = false, paused = false;
};

}
