#include "engine/studio/scene/ComAudio.h"

#include "engine/audio/simple/CDAudioManager.h"
#include "engine/studio/scene/ComponentEntry.h"

namespace ccs {

void ComAudio::preloadBackgroundMusic(const std::string& file)
{
    audio().preloadBackgroundMusic(file);
    _file = file;
    _loop = false;
}

void ComAudio::playBackgroundMusic(const std::string& file, bool loop)
{
    audio().playBackgroundMusic(file, loop);
    _startOfMusic = audio().startsOfBackgroundMusic();
}

void ComAudio::preloadEffect(const std::string& file)
{
    audio().preloadEffect(file);
    _file = file;
    _loop = false;
}

void ComAudio::onExit()
{
    if (!ccaudio::CDAudioManager::existingManager()) return;   // nothing is playing, and audio() would open the device
    if (_startOfMusic == audio().startsOfBackgroundMusic()) stopBackgroundMusic(true);
    stopAllEffects();
}

bool ComAudio::serialize(const cc::Json& json)
{
    const ComponentEntry entry(json);
    if (!entry.isValid()) return false;
    setName(entry.getName());
    if (!entry.namesFile()) return false;

    if (entry.getClassName() == "CCComAudio") {
        preloadEffect(entry.getFilePath());
        return true;
    }
    if (entry.getClassName() != "CCBackgroundAudio") return false;
    preloadBackgroundMusic(entry.getFilePath());
    setLoop(entry.integer("loop") != 0);
    playBackgroundMusic();
    return true;
}

}
