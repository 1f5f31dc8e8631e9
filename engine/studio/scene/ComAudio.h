#pragma once

#include "engine/audio/SimpleAudioEngine.h"
#include "engine/scene/node/Component.h"

namespace ccs {

/// The music or the sound effect of a game object. It only stores the name of a file. All components play through the
/// same SimpleAudioEngine, so pausing or stopping sounds affects the other components, too.
class ComAudio : public cc::Component {
public:
    static ComAudio* create() { return cc::autoreleased<ComAudio>(); }
    static cc::Ref* createInstance() { return create(); }
    ComAudio() { setName("CCComAudio"); }

    // ---- the default file for playing; preloading a file sets it, without a loop
    void setFile(const std::string& file) { _file = file; }
    const std::string& getFile() const { return _file; }
    void setLoop(bool loop) { _loop = loop; }
    bool isLoop() const { return _loop; }

    void preloadBackgroundMusic(const std::string& file);
    void playBackgroundMusic() { playBackgroundMusic(_file, _loop); }
    void playBackgroundMusic(const std::string& file, bool loop = false);
    void stopBackgroundMusic(bool releaseData = false) { audio().stopBackgroundMusic(releaseData); }
    void pauseBackgroundMusic() { audio().pauseBackgroundMusic(); }
    void resumeBackgroundMusic() { audio().resumeBackgroundMusic(); }
    void rewindBackgroundMusic() { audio().rewindBackgroundMusic(); }
    bool willPlayBackgroundMusic() { return audio().willPlayBackgroundMusic(); }
    bool isBackgroundMusicPlaying() { return audio().isBackgroundMusicPlaying(); }
    float getBackgroundMusicVolume() { return audio().getBackgroundMusicVolume(); }
    void setBackgroundMusicVolume(float volume) { audio().setBackgroundMusicVolume(volume); }

    void preloadEffect(const std::string& file);
    void unloadEffect(const std::string& file) { audio().unloadEffect(file); }
    unsigned playEffect() { return playEffect(_file, _loop); }
    unsigned playEffect(const std::string& file, bool loop = false) { return audio().playEffect(file, loop); }
    void pauseEffect(unsigned soundId) { audio().pauseEffect(soundId); }
    void resumeEffect(unsigned soundId) { audio().resumeEffect(soundId); }
    void stopEffect(unsigned soundId) { audio().stopEffect(soundId); }
    void pauseAllEffects() { audio().pauseAllEffects(); }
    void resumeAllEffects() { audio().resumeAllEffects(); }
    void stopAllEffects() { audio().stopAllEffects(); }
    float getEffectsVolume() { return audio().getEffectsVolume(); }
    void setEffectsVolume(float volume) { audio().setEffectsVolume(volume); }

    void end() { ccaudio::SimpleAudioEngine::end(); }

    /// Stops all effects, and also the music if this component has started it.
    void onExit() override;
    bool serialize(const cc::Json& json) override;   // background music starts immediately

private:
    static ccaudio::SimpleAudioEngine& audio() { return *ccaudio::SimpleAudioEngine::getInstance(); }

    std::string _file;
    bool _loop = false;
    int _startOfMusic = -1;   // startsOfBackgroundMusic() when this component last started music
};

}
