#pragma once

#include "engine/audio/event/SoundEvent.h"

#include <functional>
#include <future>
#include <set>

namespace ccaudio {

/// Stands for an event or a group. No number is given twice, so one that a script keeps too long finds nothing.
enum class EventHandle : std::uintptr_t { none };

/// Knows the events of the loaded projects, their categories and sounds, and owns the instances that it hands out.
class EventSystem {
public:
    using ReadProject = std::function<std::shared_ptr<const cc::Data>(const std::string& name)>;   // never answers null

    using MixerToCome = std::shared_future<std::shared_ptr<Mixer>>;

    /// How long an instance is wanted: the oldest passing one makes room first when an event has too many.
    enum class Use { passing, kept };

    EventSystem(MixerToCome mixer, ReadProject readProject)
        : _mixer(std::move(mixer)), _readProject(std::move(readProject))
    {}

    bool load(const std::string& projectFile);   // events that are known already stay as they are
    std::shared_ptr<const EventSound> loadSound(const std::string& file);   // once; null when it is no sound
    void preloadSound(const std::string& file);                             // the same, beside the game
    void unloadSound(const std::string& file) { _sounds.erase(file); }      // who plays it keeps it to the end
    EventHandle getGroup(const std::string& path, bool loadSounds);

    EventHandle getEvent(const std::string& path, Use use);   // a new instance
    SoundEvent* find(EventHandle handle);
    bool start(EventHandle handle);
    bool release(EventHandle handle);
    bool freeEventData(EventHandle handle);   // releases all instances of its event, and the sound

    // What is changed through these is heard after the next update.
    EventCategory* getCategory(const std::string& path);   // a new one if need be: settings come before projects
    void switchTopCategories(bool EventCategory::*flag, bool value);   // also those to come; "master" stays as it is
    void setListener(const cc::Vec3& position) { _surroundings.listener = position; }
    void update();

private:
    struct Instance {
        Instance(Use use, auto&... arguments) : event(arguments...), use(use) {}

        SoundEvent event;
        Use use;
    };

    using EventSoundToCome = std::shared_future<std::shared_ptr<const EventSound>>;

    void addGroups(const std::string& eventPath);
    EventCategory& addCategory(const std::string& path);
    void makeRoomFor(const EventDefinition& definition);
    void report(const std::string& name, const char* fault);

    const MixerToCome _mixer;
    SoundEvent::Surroundings _surroundings;   // without the mixer until the first sound is loaded
    const ReadProject _readProject;
    EventProject _definitions;
    std::map<std::string, EventHandle> _groups;
    std::map<std::string, EventCategory> _categories{{"master", {}}};
    EventCategory _newTopCategory{.parent = &_categories["master"]};
    std::map<std::string, EventSoundToCome> _sounds;
    std::set<std::pair<std::string, std::string_view>> _reported;
    std::map<EventHandle, Instance> _instances;   // the oldest first
    std::vector<std::tuple<float, EventHandle, SoundEvent*>> _audible;
};

}
