#pragma once

#include "engine/audio/event/SoundEvent.h"

#include <functional>
#include <future>
#include <set>

namespace ccaudio {

/// Identifies an instance of an event, or a group. Numbers aren't reused, so the handle of a destroyed instance is
/// harmless.
enum class EventHandle : std::uintptr_t { none };

/// Manages the events of all loaded projects, with their categories and sounds. It owns all instances of events.
class EventSystem {
public:
    using ReadProject = std::function<std::shared_ptr<const cc::Data>(const std::string& name)>;   // never returns null

    using MixerToCome = std::shared_future<std::shared_ptr<Mixer>>;

    /// Whether the game keeps the handle of the instance (`kept`), or only plays it once (`passing`). If an event has
    /// too many instances, a passing one is removed first.
    enum class Use { passing, kept };

    EventSystem(MixerToCome mixer, ReadProject readProject)
        : _mixer(std::move(mixer)), _readProject(std::move(readProject))
    {}

    bool load(const std::string& projectFile);   // doesn't change events that are already loaded
    std::shared_ptr<const EventSound> loadSound(const std::string& file);   // loads it once; null if it has no sound
    void preloadSound(const std::string& file);                             // loads it in the background
    void unloadSound(const std::string& file) { _sounds.erase(file); }      // events that play it keep it to their end
    EventHandle getGroup(const std::string& path, bool loadSounds);

    EventHandle getEvent(const std::string& path, Use use);   // creates an instance
    SoundEvent* find(EventHandle handle);
    bool start(EventHandle handle);
    bool release(EventHandle handle);
    bool freeEventData(EventHandle handle);   // releases all instances of the same event, and its sound

    // Changes of categories and of the listener take effect with the next update.

    /// Creates the category if it doesn't exist: a game may set volumes before it loads the projects.
    EventCategory* getCategory(const std::string& path);
    /// Sets a flag of all top categories, also of those that are created later, but not of "master" itself.
    void switchTopCategories(bool EventCategory::*flag, bool value);
    void setListener(const cc::Vec3& position) { _surroundings.listener = position; }
    void update();

private:
    struct Instance {
        Instance(Use use, auto&... arguments) : event(arguments...), use(use) {}

        SoundEvent event;
        Use use;
    };

    /// A sound that is opened when a thread first needs it, and on that thread. Null if the file has no sound.
    using EventSoundToCome = std::shared_future<std::shared_ptr<const EventSound>>;

    EventSoundToCome soundIn(const std::string& file);
    void addGroups(const std::string& eventPath);
    EventCategory& addCategory(const std::string& path);
    void makeRoomFor(const EventDefinition& definition);
    void report(const std::string& name, const char* fault);

    const MixerToCome _mixer;
    SoundEvent::Surroundings _surroundings;   // its mixer is null until the first sound is loaded
    const ReadProject _readProject;
    EventProject _definitions;
    std::map<std::string, EventHandle> _groups;
    std::map<std::string, EventCategory> _categories{{"master", {}}};
    EventCategory _newTopCategory{.parent = &_categories["master"]};
    std::map<std::string, EventSoundToCome> _sounds;
    std::set<std::pair<std::string, std::string_view>> _reported;
    std::map<EventHandle, Instance> _instances;   // from the oldest to the newest, because handles count up
    std::vector<std::tuple<float, EventHandle, SoundEvent*>> _audible;
};

}
