#pragma once

#include "engine/base/Shared.h"

#include <string>

namespace ccaudio {

class CDSoundSource;

/// The everyday way to sound: one piece of background music and any number of short effects, by the names of their
/// files. Without speakers, all behaves the same in silence.
class SimpleAudioEngine : public cc::ScriptObject, public cc::Shared<SimpleAudioEngine> {
public:
    static SimpleAudioEngine* getInstance();   // begins to open the mixer, away from the main thread
    static void end();   // stops and forgets everything; the next call on the same object starts afresh

    void preloadBackgroundMusic(const std::string& file);
    void playBackgroundMusic(const std::string& file, bool loop = false);
    void stopBackgroundMusic(bool releaseData = false);   // the data stays either way
    void pauseBackgroundMusic();
    void resumeBackgroundMusic();   // after a pause, also what was loaded meanwhile
    void rewindBackgroundMusic();   // and plays
    bool willPlayBackgroundMusic();
    bool isBackgroundMusicPlaying();
    int startsOfBackgroundMusic() const { return _startsOfMusic; }   // tells who has started it of others since

    // Volumes go from 0 to 1.
    float getBackgroundMusicVolume();
    void setBackgroundMusicVolume(float volume);
    float getEffectsVolume();
    void setEffectsVolume(float volume);

    /// Answers the id of the sound, or one that stands for none. `pan` goes from -1, left, to 1, right.
    unsigned playEffect(const std::string& file, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
    void pauseEffect(unsigned soundId);
    void pauseAllEffects();
    void resumeEffect(unsigned soundId);
    void resumeAllEffects();
    void stopEffect(unsigned soundId);
    void stopAllEffects();
    void preloadEffect(const std::string& file);
    void unloadEffect(const std::string& file);
    cc::RefPtr<CDSoundSource> soundSourceForFile(const std::string& file);   // to steer an effect while it plays

    // Switches for music and effects together.
    bool mute();
    void setMute(bool mute);
    bool enabled();
    void setEnabled(bool enabled);

private:
    int _startsOfMusic = 0;
};

}
