#include "engine/audio/SimpleAudioEngine.h"

#include "engine/audio/simple/CDAudioManager.h"
#include "engine/audio/simple/CDSoundSource.h"
#include "engine/file/FileUtils.h"

namespace ccaudio {
namespace {

constexpr int onlyGroup = 0;

CDAudioManager& manager() { return *CDAudioManager::sharedManager(); }
CDSoundEngine& effects() { return *manager().soundEngine(); }
CDBufferManager& buffers() { return manager().buffers(); }
std::string fullPath(const std::string& file) { return cc::FileUtils::getInstance()->fullPathForFilename(file); }

}

SimpleAudioEngine* SimpleAudioEngine::getInstance()
{
    CDAudioManager::initAsynchronously();
    return Shared::getInstance();
}

void SimpleAudioEngine::end() { CDAudioManager::end(); }

void SimpleAudioEngine::preloadBackgroundMusic(const std::string& file)
{
    manager().preloadBackgroundMusic(fullPath(file));
}

void SimpleAudioEngine::playBackgroundMusic(const std::string& file, bool loop)
{
    ++_startsOfMusic;
    manager().playBackgroundMusic(fullPath(file), loop);
}

void SimpleAudioEngine::stopBackgroundMusic(bool) { manager().stopBackgroundMusic(); }
void SimpleAudioEngine::pauseBackgroundMusic() { manager().pauseBackgroundMusic(); }
void SimpleAudioEngine::resumeBackgroundMusic() { manager().resumeBackgroundMusic(); }
void SimpleAudioEngine::rewindBackgroundMusic() { manager().rewindBackgroundMusic(); }
bool SimpleAudioEngine::willPlayBackgroundMusic() { return manager().willPlayBackgroundMusic(); }
bool SimpleAudioEngine::isBackgroundMusicPlaying() { return manager().isBackgroundMusicPlaying(); }

float SimpleAudioEngine::getBackgroundMusicVolume() { return manager().backgroundMusic()->volume(); }

void SimpleAudioEngine::setBackgroundMusicVolume(float volume)
{
    manager().backgroundMusic()->setVolume(clampVolume(volume));
}

float SimpleAudioEngine::getEffectsVolume() { return effects().masterGain(); }
void SimpleAudioEngine::setEffectsVolume(float volume) { effects().setMasterGain(clampVolume(volume)); }

unsigned SimpleAudioEngine::playEffect(const std::string& file, bool loop, float pitch, float pan, float gain)
{
    return effects().playSound(buffers().bufferForFile(fullPath(file), true), onlyGroup, pitch, pan, gain, loop);
}

void SimpleAudioEngine::pauseEffect(unsigned soundId) { effects().pauseSound(soundId); }
void SimpleAudioEngine::pauseAllEffects() { effects().pauseAllSounds(); }
void SimpleAudioEngine::resumeEffect(unsigned soundId) { effects().resumeSound(soundId); }
void SimpleAudioEngine::resumeAllEffects() { effects().resumeAllSounds(); }
void SimpleAudioEngine::stopEffect(unsigned soundId) { effects().stopSound(soundId); }
void SimpleAudioEngine::stopAllEffects() { effects().stopAllSounds(); }
void SimpleAudioEngine::preloadEffect(const std::string& file) { buffers().preloadFile(fullPath(file)); }
void SimpleAudioEngine::unloadEffect(const std::string& file) { buffers().releaseBufferForFile(fullPath(file)); }

cc::RefPtr<CDSoundSource> SimpleAudioEngine::soundSourceForFile(const std::string& file)
{
    return effects().soundSourceForSound(buffers().bufferForFile(fullPath(file), true), onlyGroup);
}

bool SimpleAudioEngine::mute() { return manager().mute(); }
void SimpleAudioEngine::setMute(bool mute) { manager().setMute(mute); }
bool SimpleAudioEngine::enabled() { return manager().enabled(); }
void SimpleAudioEngine::setEnabled(bool enabled) { manager().setEnabled(enabled); }

}
