#pragma once

#include "engine/audio/simple/CDAudioInterruptTargetGroup.h"
#include "engine/audio/simple/CDBufferManager.h"
#include "engine/audio/simple/CDLongAudioSource.h"
#include "engine/audio/simple/CDSoundEngine.h"

namespace ccaudio {

/// Owns the engine for effects, knows which file is which of its sounds, and has two channels for long sounds, of which
/// the first is the background music. Shares the speakers with other programs. Its switches reach all three.
class CDAudioManager : public CDAudioInterruptTargetGroup {
public:
    enum class Mode { effectsOnly, effectsAndMusic, musicUnlessOtherAudio, mediaPlayback, playAndRecord };
    enum class State { uninitialised, initialising, initialised };
    enum class ResignBehavior { none, pause, stop };

    static CDAudioManager* sharedManager();
    static CDAudioManager* existingManager();   // null while the game has not asked for sound
    static State sharedManagerState();
    static void configure(Mode mode);   // for the next that is made
    /// Makes the manager on a thread of its own, where `onInitialised` then runs. Without a mode it is as configured.
    static void initAsynchronously(std::optional<Mode> mode = {}, std::function<void()> onInitialised = {});
    static void end();

    void setMode(Mode mode);
    bool isOtherAudioPlaying() const;
    bool isDeviceMuted() const { return !Mixer::open()->isAudible(); }

    CDSoundEngine* soundEngine() const { return _soundEngine; }
    CDBufferManager& buffers() { return _buffers; }   // of that engine
    CDLongAudioSource* backgroundMusic() const { return _channels[0].source; }
    CDLongAudioSource* audioSourceForChannel(int channel) const;   // null beyond 0 and 1
    CDLongAudioSource* audioSourceLoad(const std::string& path, int channel);

    void preloadBackgroundMusic(const std::string& path) { backgroundMusic()->load(path); }
    void playBackgroundMusic(const std::string& path, bool loop);
    void stopBackgroundMusic() { backgroundMusic()->stop(); }
    void pauseBackgroundMusic() { backgroundMusic()->pause(); }
    void resumeBackgroundMusic();
    void rewindBackgroundMusic() { backgroundMusic()->rewind(); }
    bool isBackgroundMusicPlaying() const { return backgroundMusic()->isPlaying(); }
    bool willPlayBackgroundMusic() const { return _willPlayBackgroundMusic; }   // not over the player's own
    void setBackgroundMusicCompletionListener(std::function<void()> listener);

    void audioSessionInterrupted();
    void audioSessionResumed();

    /// What the channels do while the player is away. The two below do nothing until `autoHandle` was true once.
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
