#pragma once

#include "engine/audio/event/EventCategory.h"
#include "engine/audio/event/EventProject.h"
#include "engine/audio/mixer/Voice.h"
#include "engine/math/Vec.h"

namespace ccaudio {

/// One instance of an event of a project: it has its own place, volume and switches, and a voice while it sounds.
class SoundEvent {
public:
    // The bits of `state`.
    static constexpr unsigned ready = 0x01;            // always
    static constexpr unsigned playing = 0x08;          // started, and neither stopped nor over; it may be paused
    static constexpr unsigned channelsActive = 0x10;   // also while it fades out

    /// What all events of a system follow.
    struct Surroundings {
        cc::Vec3 listener;
        double seconds = 0;
    };

    SoundEvent(const EventDefinition& definition, const EventCategory& category, const Surroundings& surroundings)
        : _definition(definition), _category(category), _surroundings(surroundings), _volume(definition.volume)
    {}

    const EventDefinition& definition() const { return _definition; }
    unsigned state() const;

    void start(std::shared_ptr<SoundBuffer> sound);   // from the beginning
    void stop(bool immediate);
    bool keyOff(const std::string& parameter);   // false when it has no such
    void update();                               // follows its category and its surroundings

    float volume() const { return _volume; }
    void setVolume(float volume);
    void setMute(bool mute);
    void setPaused(bool paused);
    void setPosition(const cc::Vec3& position);

private:
    bool isSounding() const { return _voice && _voice->state() != Voice::State::stopped; }
    float fade() const;
    float distance() const;
    float nearness() const;
    float pan() const;

    const EventDefinition& _definition;
    const EventCategory& _category;
    const Surroundings& _surroundings;
    std::optional<Voice> _voice;
    std::optional<double> _stoppedAt;   // while it fades out
    cc::Vec3 _position;
    float _volume;
    bool _mute = false, _paused = false;
};

}
