#include "engine/studio/scene/ComAudio.h"

#include "engine/audio/simple/CDAudioManager.h"
#include "engine/studio/scene/ComponentEntry.h"

namespace ccs {
namespace {

/// What component has started the music last, and with which file. The game may have started another meanwhile.
struct {
    const ComAudio* component = nullptr;
    std::string file;
} started;

const std::string& currentMusic()
{
    return ccaudio::CDAudioManager::sharedManager()->backgroundMusic()->audioSourceFilePath();
}

}

void ComAudio::preloadBackgroundMusic(const std::string& file)
{
    audio().preloadBackgroundMusic(file);
    _file = file;
    _loop = false;
}

void ComAudio::playBackgroundMusic(const std::string& file, bool loop)
{
    audio().playBackgroundMusic(file, loop);
    started = {this, currentMusic()};
}

void ComAudio::preloadEffect(const std::string& file)
{
    audio().preloadEffect(file);
    _file = file;
    _loop = false;
}

void ComAudio::onExit()
{
    if (!ccaudio::CDAudioManager::existingManager()) return;   // nothing sounds, and asking would open the device
    if (started.component == this && started.file == currentMusic()) stopBackgroundMusic(true);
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
