#pragma once

#include "engine/audio/event/EventCategory.h"
#include "engine/audio/event/EventProject.h"
#include "engine/audio/event/EventSound.h"
#include "engine/math/Vec.h"

namespace ccaudio {

/// One instance of an event of a project, with its own place, volume and switches. It has a voice only while it can be
/// heard; otherwise it keeps the time, and its sound goes on where it would be.
class SoundEvent {
public:
    // The bits of `state`.
    static constexpr unsigned ready = 0x01;            // always
    static constexpr unsigned playing = 0x08;          // started, and neither stopped nor over; it may be paused
    static constexpr unsigned channelsActive = 0x10;   // also while it fades out

    /// What all events of a system follow.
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
    bool keyOff(const std::string& parameter);   // false when it has no such

    float volume() const { return _volume; }
    void setVolume(float volume);
    void setMute(bool mute);
    void setPaused(bool paused);
    void setPosition(const cc::Vec3& position);

    // Its system gives the voices to those that are loudest.
    float loudness() const { return gain() * (_fade ? _fade->at(now()) : 1); }   // from 0, unheard, to 1
    void speak();
    void keepSilent();

private:
    /// Where its sound would be, while it has no voice.
    struct Clock {
        double at(double now) const { return place + (isHeld ? 0 : now - since); }

        double place = 0, since = 0;
        bool isHeld = false;
    };

    bool isSounding() const;
    void update();
    bool isHeld() const { return _paused || _category.holdsEvents(); }
    double now() const { return _surroundings.mixer->seconds(); }
    double placeInSound() const;
    float gain() const;   // loudness, but for the fade
    float distance() const;
    float nearness() const;
    float pan() const;

    const EventDefinition& _definition;
    const EventCategory& _category;
    const Surroundings& _surroundings;
    std::shared_ptr<const EventSound> _sound;   // from its start to its end
    bool _isLooping = false;
    std::unique_ptr<Voice> _voice;
    Clock _clock;
    std::optional<Fade> _fade;   // since it was stopped
    cc::Vec3 _position;
    float _volume;
    bool _mute = false, _paused = false;
};

}
