#include "engine/audio/SoundSystem.h"

#include "engine/file/FileUtils.h"

#include <algorithm>

namespace ccaudio {
namespace {

std::unique_ptr<SoundSystem> instance;   // ends with the process at the latest, and closes the device in good order

/// Sound designers write names with backslashes, and with a separator in front.
std::string normalised(std::string name)
{
    std::ranges::replace(name, '\\', '/');
    return name.starts_with('/') ? name.substr(1) : name;
}

/// The screen is the floor of the listener's room.
cc::Vec3 placeOf(float x, float y) { return {x, 0, y}; }

}

SoundSystem* SoundSystem::getInstance()
{
    if (!instance) instance.reset(new SoundSystem);
    return instance.get();
}

SoundSystem* SoundSystem::getExistingInstance() { return instance.get(); }

void SoundSystem::destroyInstance() { instance.reset(); }

void SoundSystem::reload()
{
    _loadedProjects.clear();
    _eventSystem =
        std::make_unique<EventSystem>([this](const std::string& name) { return getSoundData(name).bytes(); });
}

const cc::Data& SoundSystem::getSoundData(const std::string& name)
{
    cc::Data& data = _soundDataMap[name];
    if (data.isNull())
        data = cc::FileUtils::getInstance()->getDataFromFile(name);   // it may have been downloaded since
    return data;
}

void SoundSystem::loadSound(const std::string& project)
{
    const std::string file = normalised(project);
    if (!_loadedProjects.contains(file) && _eventSystem->load(file)) _loadedProjects.insert(file);
}

void SoundSystem::loadFsb(const std::string& bank) { _eventSystem->loadSound(normalised(bank)); }

EventHandle SoundSystem::loadEvent(const std::string& event)
{
    return _eventSystem->getEvent(event, EventSystem::Use::kept);
}

EventHandle SoundSystem::getGroup(const std::string& group, bool cacheEvents)
{
    return _eventSystem->getGroup(group, cacheEvents);
}

EventHandle SoundSystem::playSound(const std::string& event, float x, float y)
{
    const EventHandle handle = _eventSystem->getEvent(event, EventSystem::Use::passing);
    playEvent(handle, x, y);
    return handle;
}

bool SoundSystem::playEvent(EventHandle event, float x, float y)
{
    SoundEvent* found = _eventSystem->find(event);
    if (!found) return false;
    found->setPosition(placeOf(x, y));
    return start(event);
}

bool SoundSystem::start(EventHandle event) { return _eventSystem->start(event); }

bool SoundSystem::stop(EventHandle event, bool immediate)
{
    update();   // a fade begins now, not at the last frame
    SoundEvent* found = _eventSystem->find(event);
    if (found) found->stop(immediate);
    return found;
}

bool SoundSystem::keyOff(EventHandle event, const std::string& parameter)
{
    SoundEvent* found = _eventSystem->find(event);
    return found && found->keyOff(parameter);
}

bool SoundSystem::release(EventHandle event, bool freeEventData, bool)
{
    SoundEvent* found = _eventSystem->find(event);
    if (found && freeEventData) _eventSystem->unloadSound(found->definition().sound);
    return _eventSystem->release(event);
}

bool SoundSystem::freeEvent(EventHandle event) { return _eventSystem->freeEventData(event); }

bool SoundSystem::setMute(EventHandle event, bool mute)
{
    SoundEvent* found = _eventSystem->find(event);
    if (found) found->setMute(mute);
    return found;
}

bool SoundSystem::setVolume(EventHandle event, float volume)
{
    SoundEvent* found = _eventSystem->find(event);
    if (found) found->setVolume(volume);
    return found;
}

bool SoundSystem::setEventPaused(EventHandle event, bool paused)
{
    SoundEvent* found = _eventSystem->find(event);
    if (found) found->setPaused(paused);
    return found;
}

float SoundSystem::getVolume(EventHandle event)
{
    const SoundEvent* found = _eventSystem->find(event);
    return found ? found->volume() : -1;
}

unsigned SoundSystem::getState(EventHandle event)
{
    const SoundEvent* found = _eventSystem->find(event);
    return found ? found->state() : 0;
}

void SoundSystem::setGroupvolume(const std::string& category, float volume)
{
    if (auto* found = _eventSystem->getCategory(category)) found->volume = clampVolume(volume);
    update();
}

void SoundSystem::setCategoryMute(const std::string& category, bool mute)
{
    if (auto* found = _eventSystem->getCategory(category)) found->mute = mute;
    update();
}

void SoundSystem::setCategoryPaused(const std::string& category, bool paused)
{
    if (auto* found = _eventSystem->getCategory(category)) found->paused = paused;
    update();
}

void SoundSystem::setCenter(float x, float y)
{
    _eventSystem->setListener(placeOf(x, y));
    update();
}

void SoundSystem::switchTopCategories(bool EventCategory::*flag, bool value)
{
    for (auto* category : _eventSystem->getTopCategories()) category->*flag = value;
    update();   // a game that pauses its sound may pause its frames as well
}

}
