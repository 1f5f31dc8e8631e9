#include "engine/audio/event/EventSystem.h"

#include <algorithm>

namespace ccaudio {
namespace {

EventHandle newHandle()
{
    static std::uintptr_t last = 0;
    return EventHandle(++last);
}

}

bool EventSystem::load(const std::string& projectFile)
{
    const auto bytes = _readFile(projectFile);
    auto project = readEventProject({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, projectFile);
    if (!project) return false;
    for (auto& [path, definition] : *project) {
        addGroups(path);
        addCategory(definition.category);
    }
    _definitions.merge(*project);
    return true;
}

std::shared_ptr<SoundBuffer> EventSystem::loadSound(const std::string& file)
{
    if (const auto found = _sounds.find(file); found != _sounds.end()) return found->second;
    const auto reader = SoundFile::open(_readFile(file), file);
    const auto samples = reader ? reader->readAll() : std::nullopt;
    const auto sound = samples ? SoundBuffer::create(*samples) : nullptr;
    if (sound) _sounds[file] = sound;
    return sound;
}

EventHandle EventSystem::getGroup(const std::string& path, bool loadSounds)
{
    const auto group = _groups.find(path);
    if (group == _groups.end()) return EventHandle::none;
    const std::string prefix = path + '/';
    for (auto& [eventPath, definition] : _definitions)
        if (loadSounds && eventPath.starts_with(prefix)) loadSound(definition.sound);
    return group->second;
}

EventHandle EventSystem::getEvent(const std::string& path, Use use)
{
    const auto found = _definitions.find(path);
    if (found == _definitions.end() || !loadSound(found->second.sound)) return EventHandle::none;
    const EventDefinition& definition = found->second;
    makeRoomFor(definition);
    const EventHandle handle = newHandle();
    _instances.try_emplace(handle, use, definition, _categories.at(definition.category), _surroundings);
    return handle;
}

SoundEvent* EventSystem::find(EventHandle handle)
{
    const auto found = _instances.find(handle);
    return found == _instances.end() ? nullptr : &found->second.event;
}

bool EventSystem::start(EventHandle handle)
{
    SoundEvent* event = find(handle);
    if (!event) return false;
    event->stop(true);
    update();   // takes the voices back from those that are over
    const auto sound = loadSound(event->definition().sound);
    if (!sound || countChannels() >= mostEventChannels) return false;
    event->start(sound);
    return true;
}

bool EventSystem::release(EventHandle handle) { return _instances.erase(handle) > 0; }

bool EventSystem::freeEventData(EventHandle handle)
{
    const SoundEvent* event = find(handle);
    if (!event) return false;
    const EventDefinition& definition = event->definition();
    std::erase_if(_instances, [&](auto& entry) { return &entry.second.event.definition() == &definition; });
    unloadSound(definition.sound);
    return true;
}

EventCategory* EventSystem::getCategory(const std::string& path)
{
    const auto found = _categories.find(path);
    return found == _categories.end() ? nullptr : &found->second;
}

std::vector<EventCategory*> EventSystem::getTopCategories()
{
    std::vector<EventCategory*> categories;
    for (auto& [path, category] : _categories)
        if (category.parent && !category.parent->parent) categories.push_back(&category);
    return categories;
}

void EventSystem::update()
{
    _surroundings.seconds = _mixer->seconds();
    for (auto& [handle, instance] : _instances) instance.event.update();
}

void EventSystem::addGroups(const std::string& eventPath)
{
    for (auto end = eventPath.find('/'); end != eventPath.npos; end = eventPath.find('/', end + 1))
        _groups.try_emplace(eventPath.substr(0, end), newHandle());
}

EventCategory& EventSystem::addCategory(const std::string& path)
{
    if (auto* known = getCategory(path)) return *known;
    const auto slash = path.rfind('/');
    const EventCategory& parent = addCategory(slash == path.npos ? "master" : path.substr(0, slash));
    return _categories[path] = {.parent = &parent};
}

void EventSystem::makeRoomFor(const EventDefinition& definition)
{
    auto worth = [](const Instance& instance) {
        return std::pair(instance.use == Use::kept, (instance.event.state() & SoundEvent::playing) != 0);
    };
    int count = 0;
    auto least = _instances.end();
    for (auto entry = _instances.begin(); entry != _instances.end(); ++entry) {
        if (&entry->second.event.definition() != &definition) continue;
        if (++count == 1 || worth(entry->second) < worth(least->second)) least = entry;
    }
    if (count >= definition.instances) _instances.erase(least);
}

int EventSystem::countChannels() const
{
    return int(std::ranges::count_if(
        _instances, [](auto& entry) { return (entry.second.event.state() & SoundEvent::channelsActive) != 0; }));
}

}
