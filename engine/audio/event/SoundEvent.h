#pragma once

#include "engine/audio/event/EventProject.h"
#include "engine/audio/event/EventSound.h"
#include "engine/math/Vec.h"

namespace ccaudio {

/// Volume, mute and pause of its events and subcategories.
struct EventCategory {
    float loudness() const { return (mute ? 0 : volume) * (parent ? parent->loudness() : 1); }
    bool holdsEvents() const { return paused || (parent && parent->holdsEvents()); }

    const EventCategory* parent = nullptr;
    float volume = 1;
    bool mute = false, paused = false;
};

/// An instance of an event, with its own position, volume, mute and pause. It has a voice only while it can be heard.
/// Otherwise it measures the time, so that the sound can continue later as if it had played all along.
class SoundEvent {
public:
    // Flags of `state`.
    static constexpr unsigned ready = 0x01;            // always set
    static constexpr unsigned playing = 0x08;          // started, and neither stopped nor over; it may be paused
    static constexpr unsigned channelsActive = 0x10;   // like `playing`, but still set while it fades out

    /// The mixer and the position of the listener, which all events of an EventSystem share.
    struct Surroundings {
        std::shared_ptr<Mixer> mixer;
        cc::Vec3 listener;
    };

    SoundEvent(const EventDefinition& definition, const EventCategory& category, const Surroundings& surroundings)
        : _definition(definition), _category(category), _surroundings(surroundings), _volume(definition.volume)
    {}

    const EventDefinition& definition() const { return _definition; }
    unsigned state() const;

    void start(std::shared_ptr<const EventSound> sound);   // from the beginning
    void stop(bool immediate);
    bool keyOff(const std::string& parameter);   // ends the loop; false if the event has no such parameter

    float volume() const { return _volume; }
    void setVolume(float volume);
    void setMute(bool mute);
    void setPaused(bool paused);
    void setPosition(const cc::Vec3& position);

    // The EventSystem calls `speak` for the loudest events, and `keepSilent` for the others.
    float loudness() const { return gain() * (_fade ? _fade->at(now()) : 1); }   // from 0 (silent) to 1
    void speak();
    void keepSilent();

private:
    /// Measures the position in the sound while the event has no voice, in seconds.
    struct Clock {
        double at(double now) const { return position + (isHeld ? 0 : now - since); }

        double position = 0, since = 0;
        bool isHeld = false;
    };

    bool isSounding() const;
    void update();
    bool isHeld() const { return _paused || _category.holdsEvents(); }
    double now() const { return _surroundings.mixer->seconds(); }
    double getSoundPosition() const;
    float gain() const;   // the loudness without the fade-out
    float distance() const;
    float nearness() const;
    float pan() const;

    const EventDefinition& _definition;
    const EventCategory& _category;
    const Surroundings& _surroundings;
    std::shared_ptr<const EventSound> _sound;   // null while the event isn't playing
    bool _isLooping = false;
    std::unique_ptr<Voice> _voice;
    Clock _clock;
    std::optional<Fade> _fade;   // set when the event is stopped
    cc::Vec3 _position;
    float _volume;
    bool _mute = false, _paused = false;
};

}
