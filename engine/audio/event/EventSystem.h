#pragma once

#include "engine/audio/event/SoundEvent.h"

#include <functional>

namespace ccaudio {

/// Stands for an event or a group. No number is given twice, so one that a script keeps too long finds nothing.
enum class EventHandle : std::uintptr_t { none };

/// Knows the events of the loaded projects, their categories and sounds, and owns the instances that it hands out.
class EventSystem {
public:
    /// Answers the bytes of a file, none when it can't be read. They are used only until it is called again.
    using ReadFile = std::function<std::span<const std::uint8_t>(const std::string& name)>;

    /// How long an instance is wanted: the oldest passing one makes room first when an event has too many.
    enum class Use { passing, kept };

    explicit EventSystem(ReadFile readFile) : _readFile(std::move(readFile)) {}

    bool load(const std::string& projectFile);                         // events that are known already stay as they are
    std::shared_ptr<SoundBuffer> loadSound(const std::string& file);   // decoded once; null when it is no sound
    void unloadSound(const std::string& file) { _sounds.erase(file); }   // who plays it keeps it to the end
    EventHandle getGroup(const std::string& path, bool loadSounds);

    EventHandle getEvent(const std::string& path, Use use);   // a new instance
    SoundEvent* find(EventHandle handle);
    bool start(EventHandle handle);
    bool release(EventHandle handle);
    bool freeEventData(EventHandle handle);   // releases all instances of its event, and the sound

    // What is changed through these is heard after the next update.
    EventCategory* getCategory(const std::string& path);   // "master" is above all others
    std::vector<EventCategory*> getTopCategories();        // those right below it
    void setListener(const cc::Vec3& position) { _surroundings.listener = position; }
    void update();

private:
    struct Instance {
        Instance(Use use, auto&... arguments) : event(arguments...), use(use) {}

        SoundEvent event;
        Use use;
    };

    void addGroups(const std::string& eventPath);
    EventCategory& addCategory(const std::string& path);
    void makeRoomFor(const EventDefinition& definition);
    int countChannels() const;

    const std::shared_ptr<Mixer> _mixer = Mixer::open();
    const ReadFile _readFile;
    EventProject _definitions;
    std::map<std::string, EventHandle> _groups;
    std::map<std::string, EventCategory> _categories{{"master", {}}};
    std::map<std::string, std::shared_ptr<SoundBuffer>> _sounds;
    SoundEvent::Surroundings _surroundings;
    std::map<EventHandle, Instance> _instances;   // the oldest first
};

}
