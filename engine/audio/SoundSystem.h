#pragma once

#include "engine/audio/event/EventSystem.h"
#include "engine/base/Data.h"

#include <set>

namespace ccaudio {

/// Base class of services that are passed around without their concrete type.
class BaseClass {
public:
    virtual BaseClass* SB() { return this; }
    virtual ~BaseClass() = default;
};

/// Plays sound events: the game gives the name and the position of an event, and a project file defines how the event
/// sounds (docs/sound.md). Any handle may be passed. If it belongs to no event, the function does nothing and returns
/// false.
class SoundSystem : public BaseClass {
public:
    static SoundSystem* getInstance();           // the first call starts to open the sound device, on another thread
    static SoundSystem* getExistingInstance();   // null before the first call of getInstance
    static void destroyInstance();

    void update() { _eventSystem->update(); }   // has to be called once a frame
    void reload();                              // removes all events, sounds and categories

    /// The content of a project file. It is read once, and then kept. The data is null if the file can't be read.
    std::shared_ptr<const cc::Data> getSoundData(const std::string& name);
    void loadSound(const std::string& project);
    void loadFsb(const std::string& bank);   // loads a sound file in the background, before it is needed
    EventHandle loadEvent(const std::string& event);
    EventHandle getGroup(const std::string& group, bool cacheEvents);

    EventHandle playSound(const std::string& event, float x, float y);
    bool playEvent(EventHandle event, float x, float y);
    bool start(EventHandle event);
    bool stop(EventHandle event, bool immediate);
    bool keyOff(EventHandle event, const std::string& parameter);
    bool release(EventHandle event, bool freeEventData, bool waitUntilReady);   // `waitUntilReady` has no effect
    bool freeEvent(EventHandle event);
    bool setMute(EventHandle event, bool mute);
    bool setVolume(EventHandle event, float volume);
    bool setEventPaused(EventHandle event, bool paused);

    float getVolume(EventHandle event);     // -1 if there is no such event
    unsigned getState(EventHandle event);   // flags of SoundEvent::state; 0 if there is no such event
    bool isPlaying(EventHandle event) { return getState(event) & SoundEvent::playing; }
    bool isChannelsActive(EventHandle event) { return getState(event) & SoundEvent::channelsActive; }

    void setGroupvolume(const std::string& category, float volume);
    void setCategoryMute(const std::string& category, bool mute);
    void setCategoryPaused(const std::string& category, bool paused);
    void setSystemMute(bool mute) { switchAll(&EventCategory::mute, mute); }
    void pauseAll() { switchAll(&EventCategory::paused, true); }
    void resumeAll() { switchAll(&EventCategory::paused, false); }
    void setCenter(float x, float y);   // the position of the listener

private:
    SoundSystem() { reload(); }
    bool onEvent(EventHandle event, std::invocable<SoundEvent&> auto act);   // false if there is no such event
    template<class T> void setCategory(const std::string& category, T EventCategory::*member, T value);
    void switchAll(bool EventCategory::*flag, bool value);

    const EventSystem::MixerToCome _mixer = std::async(std::launch::async, Mixer::open);
    std::map<std::string, std::shared_ptr<const cc::Data>> _soundDataMap;
    std::set<std::string> _loadedProjects;
    std::unique_ptr<EventSystem> _eventSystem;
};

}
