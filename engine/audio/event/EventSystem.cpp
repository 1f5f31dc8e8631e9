#include "engine/audio/event/EventSystem.h"

#include "engine/base/Log.h"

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
    auto project = readEventProject(_readProject(projectFile)->text(), projectFile);
    if (!project) return false;
    for (auto& [path, definition] : *project) {
        addGroups(path);
        addCategory(definition.category);
    }
    _definitions.merge(*project);
    return true;
}

std::shared_ptr<const EventSound> EventSystem::loadSound(const std::string& file)
{
    const bool isPreloaded = _sounds.contains(file);
    if (!isPreloaded) _sounds[file] = soundIn(file);
    auto sound = _sounds[file].get();   // opened on this thread, so that the log names the line of the script
    if (sound) return sound;
    _sounds.erase(file);
    return isPreloaded ? loadSound(file) : nullptr;   // the file may have been downloaded since it was preloaded
}

void EventSystem::preloadSound(const std::string& file)
{
    if (_sounds.contains(file)) return;
    const auto sound = _sounds[file] = soundIn(file);
    _surroundings.mixer->preload(sound);
}

EventHandle EventSystem::getGroup(const std::string& path, bool loadSounds)
{
    const auto group = _groups.find(path);
    if (group == _groups.end()) {
        report(path, "no such group of sound events");
        return EventHandle::none;
    }
    const std::string prefix = path + '/';
    for (auto& [eventPath, definition] : _definitions)
        if (loadSounds && eventPath.starts_with(prefix)) preloadSound(definition.sound);
    return group->second;
}

EventHandle EventSystem::getEvent(const std::string& path, Use use)
{
    const auto found = _definitions.find(path);
    if (found == _definitions.end()) report(path, "no such sound event");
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
    auto sound = loadSound(event->definition().sound);
    if (!sound) return false;
    event->start(std::move(sound));   // if too many events are playing now, the next update silences the quietest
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
    const bool isKnown = _categories.contains(path);
    if (!isKnown && !_definitions.empty()) report(path, "no sound event has this category");
    return isKnown || isName(path) ? &addCategory(path) : nullptr;
}

void EventSystem::switchTopCategories(bool EventCategory::*flag, bool value)
{
    _newTopCategory.*flag = value;
    for (auto& [path, category] : _categories)
        if (category.parent == _newTopCategory.parent) category.*flag = value;
}

void EventSystem::update()
{
    _audible.clear();
    for (auto& [handle, instance] : _instances) {
        SoundEvent& event = instance.event;
        if (const float loudness = event.loudness(); loudness > 0) _audible.emplace_back(loudness, handle, &event);
        else event.keepSilent();
    }
    const auto heardCount = std::min<std::size_t>(_audible.size(), maxEventChannels);
    // Puts the loudest events first. Of equally loud events, the newer ones come first.
    std::ranges::nth_element(_audible, _audible.begin() + heardCount, std::greater());
    for (std::size_t i = 0; i < _audible.size(); ++i) {
        auto [loudness, handle, event] = _audible[i];
        if (i < heardCount) event->speak();
        else event->keepSilent();
    }
}

EventSystem::EventSoundToCome EventSystem::soundIn(const std::string& file)
{
    if (!_surroundings.mixer) _surroundings.mixer = _mixer.get();
    return std::async(
        std::launch::deferred, [&mixer = *_surroundings.mixer, file] { return EventSound::load(mixer, file); });
}

void EventSystem::addGroups(const std::string& eventPath)
{
    for (auto end = eventPath.find('/'); end != eventPath.npos; end = eventPath.find('/', end + 1))
        _groups.try_emplace(eventPath.substr(0, end), newHandle());
}

EventCategory& EventSystem::addCategory(const std::string& path)
{
    if (const auto known = _categories.find(path); known != _categories.end()) return known->second;
    const auto slash = path.rfind('/');
    if (slash == path.npos) return _categories[path] = _newTopCategory;
    const EventCategory& parent = addCategory(path.substr(0, slash));
    return _categories[path] = {.parent = &parent};
}

void EventSystem::makeRoomFor(const EventDefinition& definition)
{
    auto worth = [](const Instance& instance) {
        return std::pair(instance.use == Use::kept, (instance.event.state() & SoundEvent::playing) != 0);
    };
    int count = 0;
    auto leastWorth = _instances.end();
    for (auto entry = _instances.begin(); entry != _instances.end(); ++entry) {
        if (&entry->second.event.definition() != &definition) continue;
        if (count == 0 || worth(entry->second) < worth(leastWorth->second)) leastWorth = entry;
        ++count;
    }
    if (count >= definition.instances) _instances.erase(leastWorth);
}

void EventSystem::report(const std::string& name, const char* fault)
{
    if (_reported.emplace(name, fault).second) cc::log("%s: %s", name.c_str(), fault);
}

}
