#pragma once

#include "engine/audio/simple/CDBufferManager.h"
#include "engine/audio/simple/CDLongAudioSource.h"
#include "engine/audio/simple/CDSoundEngine.h"

namespace ccaudio {

/// Owns the sound engine for effects, and two channels for long sounds. The first channel plays the background music,
/// unless the player listens to the music of another program. Muting or disabling the manager affects the effects and
/// both channels.
class CDAudioManager : public CDAudioInterruptTargetGroup {
public:
    enum class Mode { effectsOnly, effectsAndMusic, musicUnlessOtherAudio, mediaPlayback, playAndRecord };
    enum class State { uninitialised, initialising, initialised };
    enum class ResignBehavior { none, pause, stop };

    static CDAudioManager* sharedManager();
    static CDAudioManager* existingManager();   // null as long as the game hasn't used any sound
    static State sharedManagerState();
    static void configure(Mode mode);   // sets the mode of the next manager that is created
    /// Creates the manager on another thread, and then calls `onInitialised` there. Without a mode, it uses the one
    /// that was set by `configure`.
    static void initAsynchronously(std::optional<Mode> mode = {}, std::function<void()> onInitialised = {});
    static void end();

    void setMode(Mode mode);
    bool isOtherAudioPlaying() const;
    bool isDeviceMuted() const { return !Mixer::open()->isAudible(); }

    CDSoundEngine* soundEngine() const { return _soundEngine; }
    CDBufferManager& buffers() { return _buffers; }   // of the sound engine
    CDLongAudioSource* backgroundMusic() const { return _channels[0].source; }
    CDLongAudioSource* audioSourceForChannel(int channel) const;   // null unless the channel is 0 or 1
    CDLongAudioSource* audioSourceLoad(const std::string& path, int channel);

    void preloadBackgroundMusic(const std::string& path) { backgroundMusic()->load(path); }
    void playBackgroundMusic(const std::string& path, bool loop);
    void stopBackgroundMusic() { backgroundMusic()->stop(); }
    void pauseBackgroundMusic() { backgroundMusic()->pause(); }
    void resumeBackgroundMusic();
    void rewindBackgroundMusic() { backgroundMusic()->rewind(); }
    bool isBackgroundMusicPlaying() const { return backgroundMusic()->isPlaying(); }
    bool willPlayBackgroundMusic() const { return _willPlayBackgroundMusic; }   // false during the player's own music
    void setBackgroundMusicCompletionListener(std::function<void()> listener);

    void audioSessionInterrupted();
    void audioSessionResumed();

    /// Sets what the channels do while the game is in the background. applicationWillResignActive and
    /// applicationDidBecomeActive do nothing until this was called once with `autoHandle`.
    void setResignBehavior(ResignBehavior behavior, bool autoHandle);
    void applicationWillResignActive();
    void applicationDidBecomeActive();

private:
    struct Channel {
        cc::RefPtr<CDLongAudioSource> source = cc::makeRef<CDLongAudioSource>();
        bool isSystemPaused = false;
    };

    explicit CDAudioManager(Mode mode);
    ~CDAudioManager() override;
    bool mayPlayMusic() const { return _willPlayBackgroundMusic && !mute(); }

    const cc::RefPtr<CDSoundEngine> _soundEngine = cc::makeRef<CDSoundEngine>();
    CDBufferManager _buffers{*_soundEngine};
    std::array<Channel, 2> _channels;
    Mode _mode;
    ResignBehavior _resignBehavior = ResignBehavior::none;
    bool _willPlayBackgroundMusic = true;
    bool _isInterrupted = false, _isResigned = false, _isObservingAppEvents = false;
};

}
