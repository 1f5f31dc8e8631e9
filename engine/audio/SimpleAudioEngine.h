#pragma once

#include "engine/base/Shared.h"

#include <string>

namespace ccaudio {

class CDSoundSource;

/// Plays one piece of background music and any number of short effects, each by the name of its file. Without speakers,
/// everything works in the same way, but silently.
class SimpleAudioEngine : public cc::ScriptObject, public cc::Shared<SimpleAudioEngine> {
public:
    static SimpleAudioEngine* getInstance();   // the first call starts to open the sound device, on another thread
    static void end();                         // stops and unloads all sounds; the engine can still be used afterwards

    void preloadBackgroundMusic(const std::string& file);
    void playBackgroundMusic(const std::string& file, bool loop = false);
    void stopBackgroundMusic(bool releaseData = false);   // `releaseData` has no effect
    void pauseBackgroundMusic();
    void resumeBackgroundMusic();     // after a pause; also plays music that was preloaded during the pause
    void rewindBackgroundMusic();     // plays the music from its start
    bool willPlayBackgroundMusic();   // false while the player listens to the music of another program
    bool isBackgroundMusicPlaying();
    /// How many times music was started. If the number hasn't changed, no other music was started in between.
    int startsOfBackgroundMusic() const { return _startsOfMusic; }

    float getBackgroundMusicVolume();
    void setBackgroundMusicVolume(float volume);   // from 0 to 1
    float getEffectsVolume();
    void setEffectsVolume(float volume);   // from 0 to 1

    /// Returns an id for pauseEffect, resumeEffect and stopEffect. If the effect can't be played, they ignore the id.
    /// `pan` is from -1 (left) to 1 (right), `pitch` and `gain` are factors.
    unsigned playEffect(const std::string& file, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
    void pauseEffect(unsigned soundId);
    void pauseAllEffects();
    void resumeEffect(unsigned soundId);
    void resumeAllEffects();
    void stopEffect(unsigned soundId);
    void stopAllEffects();
    void preloadEffect(const std::string& file);
    void unloadEffect(const std::string& file);
    cc::RefPtr<CDSoundSource> soundSourceForFile(const std::string& file);   // to change an effect while it plays

    // These apply to the music and all effects. Muted sounds go on silently, disabled ones stop.
    bool mute();
    void setMute(bool mute);
    bool enabled();
    void setEnabled(bool enabled);

private:
    int _startsOfMusic = 0;
};

}
