#include "engine/audio/simple/CDAudioManager.h"

#include "platform/AudioSession.h"

namespace ccaudio {
namespace {

using Category = platform::AudioSession::Category;

std::mutex sharedMutex;
cc::RefPtr<CDAudioManager> shared;   // a static object, so that the sound device is closed when the process ends
CDAudioManager::Mode configuredMode = CDAudioManager::Mode::musicUnlessOtherAudio;
std::atomic<CDAudioManager::State> state = CDAudioManager::State::uninitialised;
std::jthread initialiser;

/// Creates the shared manager on another thread, because opening the sound device would noticeably delay the game.
struct CDAsynchInitialiser {
    std::function<void()> onInitialised;

    void operator()() const
    {
        CDAudioManager::sharedManager();
        if (onInitialised) onInitialised();
    }
};

Category categoryFor(CDAudioManager::Mode mode, bool isOtherAudioPlaying)
{
    using enum CDAudioManager::Mode;
    switch (mode) {
    case effectsOnly: return Category::ambient;
    case effectsAndMusic: return Category::soloAmbient;
    case mediaPlayback: return Category::playback;
    case playAndRecord: return Category::playAndRecord;
    default: return isOtherAudioPlaying ? Category::ambient : Category::soloAmbient;
    }
}

}

CDAudioManager* CDAudioManager::sharedManager()
{
    std::lock_guard lock(sharedMutex);
    if (!shared) shared = cc::RefPtr<CDAudioManager>::adopt(new CDAudioManager(configuredMode));
    state = State::initialised;
    return shared;
}

CDAudioManager* CDAudioManager::existingManager() { return state == State::initialised ? sharedManager() : nullptr; }

CDAudioManager::State CDAudioManager::sharedManagerState() { return state; }

void CDAudioManager::configure(Mode mode)
{
    std::lock_guard lock(sharedMutex);
    configuredMode = mode;
}

void CDAudioManager::initAsynchronously(std::optional<Mode> mode, std::function<void()> onInitialised)
{
    if (state != State::uninitialised) return;
    state = State::initialising;
    if (mode) configure(*mode);
    initialiser = std::jthread(CDAsynchInitialiser{std::move(onInitialised)});
}

void CDAudioManager::end()
{
    initialiser = {};   // waits until the thread has ended
    std::lock_guard lock(sharedMutex);
    shared = nullptr;
    state = State::uninitialised;
}

void CDAudioManager::setMode(Mode mode)
{
    _mode = mode;
    const Category category = categoryFor(mode, isOtherAudioPlaying());
    platform::AudioSession::shared().category = category;
    _willPlayBackgroundMusic = category != Category::ambient;
}

bool CDAudioManager::isOtherAudioPlaying() const { return platform::AudioSession::shared().isOtherAudioPlaying; }

CDLongAudioSource* CDAudioManager::audioSourceForChannel(int channel) const
{
    return channel >= 0 && channel < std::ssize(_channels) ? _channels[channel].source.get() : nullptr;
}

CDLongAudioSource* CDAudioManager::audioSourceLoad(const std::string& path, int channel)
{
    auto* source = audioSourceForChannel(channel);
    if (source) source->load(path);
    return source;
}

void CDAudioManager::playBackgroundMusic(const std::string& path, bool loop)
{
    const cc::RefPtr music = backgroundMusic();
    const bool mayPlay = mayPlayMusic();
    music->setNumberOfLoops(loop ? -1 : 0);   // first, because `load` starts to decode if the same music is playing
    music->load(path);
    if (mayPlay) music->play();
}

void CDAudioManager::resumeBackgroundMusic()
{
    if (mayPlayMusic()) backgroundMusic()->resume();
}

void CDAudioManager::setBackgroundMusicCompletionListener(std::function<void()> listener)
{
    backgroundMusic()->onFinishedPlaying = std::move(listener);
}

void CDAudioManager::audioSessionInterrupted()
{
    if (_isInterrupted) return;
    _isInterrupted = true;
    Mixer::setActive(false);
}

void CDAudioManager::audioSessionResumed()
{
    if (!_isInterrupted) return;
    _isInterrupted = false;
    Mixer::setActive(true);
}

void CDAudioManager::setResignBehavior(ResignBehavior behavior, bool autoHandle)
{
    _resignBehavior = behavior;
    if (autoHandle) _isObservingAppEvents = true;
}

void CDAudioManager::applicationWillResignActive()
{
    if (!_isObservingAppEvents || _isResigned) return;
    _isResigned = true;
    platform::AudioSession::shared().category = Category::ambient;
    for (auto& [source, isSystemPaused] : _channels) {
        isSystemPaused = _resignBehavior == ResignBehavior::pause && source->isPlaying();
        if (isSystemPaused) source->pause();
        else if (_resignBehavior != ResignBehavior::none) source->stop();
    }
}

void CDAudioManager::applicationDidBecomeActive()
{
    if (!_isResigned) return;
    _isResigned = false;
    setMode(_mode);   // the player may have started or stopped other music
    for (auto& [source, isSystemPaused] : _channels) {
        if (isSystemPaused && _willPlayBackgroundMusic) source->resume();
        isSystemPaused = false;
    }
}

CDAudioManager::CDAudioManager(Mode mode)
{
    setMode(mode);
    addAudioInterruptTarget(_soundEngine);
    for (auto& channel : _channels) addAudioInterruptTarget(channel.source);

    auto& session = platform::AudioSession::shared();
    session.onBeginInterruption = [this] { audioSessionInterrupted(); };
    session.onEndInterruption = [this] { audioSessionResumed(); };
    // In case the system doesn't report the end of an interruption.
    _soundEngine->onBadAlContext = [this] { audioSessionResumed(); };
}

CDAudioManager::~CDAudioManager()
{
    auto& session = platform::AudioSession::shared();
    session.onBeginInterruption = session.onEndInterruption = _soundEngine->onBadAlContext = nullptr;
    setEnabled(false);                            // stops the sounds, because other code may still own their sources
    if (_isInterrupted) Mixer::setActive(true);   // or the mixer would stay paused for the next manager
}

}
