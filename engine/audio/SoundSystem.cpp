#include "engine/audio/SoundSystem.h"

#include "engine/file/FileUtils.h"

#include <algorithm>

namespace ccaudio {
namespace {

std::unique_ptr<SoundSystem> instance;   // a static object, so that the sound device is closed when the process ends

/// Sounds are placed in 3D. The screen is a horizontal plane there, at the height of the listener.
cc::Vec3 positionOf(float x, float y) { return {x, 0, y}; }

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
        std::make_unique<EventSystem>(_mixer, [this](const std::string& name) { return getSoundData(name); });
}

std::shared_ptr<const cc::Data> SoundSystem::getSoundData(const std::string& name)
{
    auto& data = _soundDataMap[name];
    if (!data || data->isNull())   // a missing file may have been downloaded since
        data = std::make_shared<const cc::Data>(cc::FileUtils::getInstance()->getDataFromFile(name));
    return data;
}

void SoundSystem::loadSound(const std::string& project)
{
    const std::string file = normalised(project);
    if (!_loadedProjects.contains(file) && _eventSystem->load(file)) _loadedProjects.insert(file);
}

void SoundSystem::loadFsb(const std::string& bank) { _eventSystem->preloadSound(normalised(bank)); }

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
    return onEvent(event, [&](SoundEvent& found) { found.setPosition(positionOf(x, y)); }) && start(event);
}

bool SoundSystem::start(EventHandle event) { return _eventSystem->start(event); }

bool SoundSystem::stop(EventHandle event, bool immediate)
{
    return onEvent(event, [&](SoundEvent& found) { found.stop(immediate); });
}

bool SoundSystem::keyOff(EventHandle event, const std::string& parameter)
{
    bool isDone = false;
    onEvent(event, [&](SoundEvent& found) { isDone = found.keyOff(parameter); });
    return isDone;
}

bool SoundSystem::release(EventHandle event, bool freeEventData, bool)
{
    onEvent(event, [&](SoundEvent& found) {
        if (freeEventData) _eventSystem->unloadSound(found.definition().sound);
    });
    return _eventSystem->release(event);
}

bool SoundSystem::freeEvent(EventHandle event) { return _eventSystem->freeEventData(event); }

bool SoundSystem::setMute(EventHandle event, bool mute)
{
    return onEvent(event, [&](SoundEvent& found) { found.setMute(mute); });
}

bool SoundSystem::setVolume(EventHandle event, float volume)
{
    return onEvent(event, [&](SoundEvent& found) { found.setVolume(volume); });
}

bool SoundSystem::setEventPaused(EventHandle event, bool paused)
{
    return onEvent(event, [&](SoundEvent& found) { found.setPaused(paused); });
}

float SoundSystem::getVolume(EventHandle event)
{
    float volume = -1;
    onEvent(event, [&](SoundEvent& found) { volume = found.volume(); });
    return volume;
}

unsigned SoundSystem::getState(EventHandle event)
{
    unsigned state = 0;
    onEvent(event, [&](SoundEvent& found) { state = found.state(); });
    return state;
}

void SoundSystem::setGroupvolume(const std::string& category, float volume)
{
    setCategory(category, &EventCategory::volume, clampVolume(volume));
}

void SoundSystem::setCategoryMute(const std::string& category, bool mute)
{
    setCategory(category, &EventCategory::mute, mute);
}

void SoundSystem::setCategoryPaused(const std::string& category, bool paused)
{
    setCategory(category, &EventCategory::paused, paused);
}

void SoundSystem::setCenter(float x, float y)
{
    _eventSystem->setListener(positionOf(x, y));
    update();
}

bool SoundSystem::onEvent(EventHandle event, std::invocable<SoundEvent&> auto act)
{
    SoundEvent* found = _eventSystem->find(event);
    if (found) act(*found);
    return found;
}

template<class T> void SoundSystem::setCategory(const std::string& category, T EventCategory::*member, T value)
{
    if (auto* found = _eventSystem->getCategory(category)) found->*member = value;
    update();
}

void SoundSystem::switchAll(bool EventCategory::*flag, bool value)
{
    _eventSystem->switchTopCategories(flag, value);
    update();   // at once, because a game that pauses its sounds may also stop its frames
}

}
