#pragma once

#include "engine/audio/event/EventSystem.h"
#include "engine/base/Data.h"

#include <set>

namespace ccaudio {

/// A service that can be handed around without its type.
class BaseClass {
public:
    virtual BaseClass* SB() { return this; }
    virtual ~BaseClass() = default;
};

/// Sound by events: the game says what happened and where, and a project file says how that sounds (docs/sound.md).
/// Any handle may be passed: with one that stands for no event, a function does nothing and answers false.
class SoundSystem : public BaseClass {
public:
    static SoundSystem* getInstance();           // begins to open the mixer, away from the main thread
    static SoundSystem* getExistingInstance();   // null before that
    static void destroyInstance();

    void update() { _eventSystem->update(); }   // once a frame
    void reload();                              // forgets events, sounds and categories

    /// The file of a project, which is read once and stays. `Null` while it can't be read.
    std::shared_ptr<const cc::Data> getSoundData(const std::string& name);
    void loadSound(const std::string& project);
    void loadFsb(const std::string& bank);   // a sound file, to have it ready before it is first needed
    EventHandle loadEvent(const std::string& event);
    EventHandle getGroup(const std::string& group, bool cacheEvents);

    EventHandle playSound(const std::string& event, float x, float y);
    bool playEvent(EventHandle event, float x, float y);
    bool start(EventHandle event);
    bool stop(EventHandle event, bool immediate);
    bool keyOff(EventHandle event, const std::string& parameter);
    bool release(EventHandle event, bool freeEventData, bool waitUntilReady);   // nothing is left to wait for
    bool freeEvent(EventHandle event);
    bool setMute(EventHandle event, bool mute);
    bool setVolume(EventHandle event, float volume);
    bool setEventPaused(EventHandle event, bool paused);

    float getVolume(EventHandle event);     // -1 for none
    unsigned getState(EventHandle event);   // the bits of SoundEvent; 0 for none
    bool isPlaying(EventHandle event) { return getState(event) & SoundEvent::playing; }
    bool isChannelsActive(EventHandle event) { return getState(event) & SoundEvent::channelsActive; }

    void setGroupvolume(const std::string& category, float volume);
    void setCategoryMute(const std::string& category, bool mute);
    void setCategoryPaused(const std::string& category, bool paused);
    void setSystemMute(bool mute) { switchAll(&EventCategory::mute, mute); }
    void pauseAll() { switchAll(&EventCategory::paused, true); }
    void resumeAll() { switchAll(&EventCategory::paused, false); }
    void setCenter(float x, float y);   // where the listener is

private:
    SoundSystem() { reload(); }
    bool onEvent(EventHandle event, std::invocable<SoundEvent&> auto act);   // false when there is none
    template<class T> void setCategory(const std::string& category, T EventCategory::*member, T value);
    void switchAll(bool EventCategory::*flag, bool value);

    const EventSystem::MixerToCome _mixer = std::async(std::launch::async, Mixer::open);
    std::map<std::string, std::shared_ptr<const cc::Data>> _soundDataMap;
    std::set<std::string> _loadedProjects;
    std::unique_ptr<EventSystem> _eventSystem;
};

}
