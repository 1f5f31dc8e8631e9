#include "platform/AudioSession.h"
#include "tests/audio/Listening.h"

#include <complex>
#include <cstring>
#include <future>

using namespace ccaudio;

namespace {

class SimpleAudio : public Listening {
protected:
    SimpleAudio()
    {
        record("low.wav", {});
        record("high.wav", {.hertz = {1000}});
        record("tune.ogg", {.seconds = 3, .hertz = {400, 800, 1200}, .format = ogg, .channels = 2});
    }

    SimpleAudioEngine* audio = SimpleAudioEngine::getInstance();
};

TEST_F(SimpleAudio, CanBeUsedAfterItsEnd)
{
    audio->setEffectsVolume(0.5);
    audio->playEffect("low.wav");
    for (int round = 0; round < 2; ++round) SimpleAudioEngine::end();
    EXPECT_FALSE(Mixer::isOpen());
    EXPECT_EQ(1, audio->getEffectsVolume());
    for (const char* file : {"low.wav", "high.wav"}) EXPECT_GT(0xFEEDu, audio->playEffect(file));
    EXPECT_FALSE(listen().isSilent());
}

TEST_F(SimpleAudio, AppliesPitchPanAndGain)
{
    struct Case {
        float pitch, pan, gain, hertz, left, right;
    };
    for (auto [pitch, pan, gain, hertz, left, right] : std::initializer_list<Case>{
             {1, 0, 1, 400, amplitude, amplitude},
             {2, 0, 0.5, 800, amplitude / 2, amplitude / 2},
             {1, -1, 1, 400, amplitude, 0},
             {1, -2, 7, 400, amplitude / 2, 0},
             {1, 0.2, 1, 400, 0.146, 0.25},
             {-1, NAN, NAN, 400, amplitude, amplitude},
         }) {
        SCOPED_TRACE(pan);
        audio->stopAllEffects();
        audio->playEffect("low.wav", false, pitch, pan, gain);
        const Heard heard = listen();
        EXPECT_NEAR(hertz, heard.hertz(), 15);
        EXPECT_NEAR(left, heard.left(), 0.02);
        EXPECT_NEAR(right, heard.right(), 0.02);
    }
}

TEST_F(SimpleAudio, PausesResumesAndStopsEffects)
{
    const unsigned once = audio->playEffect("low.wav");
    audio->pauseEffect(once);
    wait(2);
    EXPECT_TRUE(listen().isSilent());
    audio->resumeEffect(once);
    EXPECT_FALSE(listen().isSilent());
    wait(1);
    audio->resumeEffect(once);
    EXPECT_TRUE(listen().isSilent());

    const unsigned looping = audio->playEffect("low.wav", true);
    audio->pauseAllEffects();
    EXPECT_TRUE(listen().isSilent());
    audio->resumeAllEffects();
    wait(3);
    EXPECT_NEAR(amplitude, listen().left(), 0.02);
    audio->stopEffect(looping);
    EXPECT_TRUE(listen().isSilent());

    audio->playEffect("low.wav", true);
    audio->unloadEffect("low.wav");
    EXPECT_TRUE(listen().isSilent());
}

TEST_F(SimpleAudio, ReplacesTheOldestEffectByThe33rd)
{
    std::set<unsigned> ids;
    const unsigned first = audio->playEffect("low.wav");
    for (int i = 1; i < 32; ++i) ids.insert(audio->playEffect("low.wav"));
    EXPECT_EQ(31u, ids.size());
    audio->pauseAllEffects();
    EXPECT_EQ(first, audio->playEffect("high.wav"));
    EXPECT_NEAR(1000, listen().hertz(), 15);
}

TEST_F(SimpleAudio, KeepsALoopWhileOtherSourcesAreFree)
{
    const unsigned loop = audio->playEffect("low.wav", true), paused = audio->playEffect("low.wav");
    audio->pauseEffect(paused);
    for (int i = 0; i < 40; ++i) {
        const unsigned other = audio->playEffect("high.wav");
        EXPECT_TRUE(other != loop && other != paused);
        audio->stopEffect(other);
    }
    EXPECT_NEAR(400, listen().hertz(), 15);
}

TEST_F(SimpleAudio, StillPlaysAfterAThousandEffects)
{
    for (int i = 0; i < 1100; ++i) {
        audio->playEffect("low.wav");
        wait(0.001);   // so that the effect has to fade out
        audio->stopAllEffects();
    }
    audio->playEffect("low.wav");
    EXPECT_NEAR(amplitude, listen().left(), 0.02);
}

TEST_F(SimpleAudio, ContinuesExactlyWhereItWasPaused)
{
    record("slow.wav", {.hertz = {400, 500}, .channels = 2, .rate = 22050});
    auto music = [&](const char* file) { audio->playBackgroundMusic(file, true); };
    for (auto& start : std::initializer_list<std::function<void()>>{
             [&] { music("tune.ogg"); },
             [&] { music("slow.wav"); },
             [&] { audio->playEffect("slow.wav", true); },
             [&] { audio->playEffect("low.wav"); },
         }) {
        constexpr int parts = 9, frames = 3969, fade = 600;
        auto play = [&](bool pauses) {
            Heard heard;
            SimpleAudioEngine::end();
            start();
            for (int i = 0; i < parts; ++i) {
                Mixer::step(double(frames) / 44100, &heard.samples);
                if (!pauses) continue;
                audio->pauseAllEffects();
                audio->pauseBackgroundMusic();
                EXPECT_TRUE(listen().isSilent());
                audio->resumeAllEffects();
                audio->resumeBackgroundMusic();
            }
            return heard.samples;
        };
        const auto whole = play(false), pieces = play(true);
        float max = 0;
        for (int i = 0; i < 2 * parts * frames; ++i)
            if (i % (2 * frames) > 2 * fade) max = std::max(max, std::abs(whole[i] - pieces[i]));
        EXPECT_LT(max, 0.001);
    }
}

TEST_F(SimpleAudio, ResamplesAndMixesWithoutDistortion)
{
    record("bright.wav", {.hertz = {7000}, .rate = 22050});
    auto loudnessOf = [](const Heard& heard, double hertz) {
        std::complex<double> sum;
        const auto frames = heard.samples.size() / 2;
        for (std::size_t i = 0; i < frames; ++i) {
            const double window = 1 - std::cos(2 * std::numbers::pi * i / frames);
            sum += std::polar(window * heard.samples[2 * i], 2 * std::numbers::pi * hertz * i / 44100);
        }
        return 2 * std::abs(sum) / frames;
    };
    audio->playEffect("bright.wav");
    Heard heard = listen();
    EXPECT_NEAR(amplitude, loudnessOf(heard, 7000), 0.01);
    EXPECT_LT(loudnessOf(heard, 22050 - 7000), amplitude / 1000);

    audio->stopAllEffects();
    for (int i = 0; i < 8; ++i) audio->playEffect("low.wav");
    heard = listen();
    EXPECT_LE(heard.left(), 1);
    EXPECT_LT(loudnessOf(heard, 1200), 0.01);   // clipped waves would contain this overtone
}

TEST_F(SimpleAudio, FindsFilesThatWereMissingBeforeAndKeepsLoadedFiles)
{
    EXPECT_EQ(0xFEEDBABu, audio->playEffect("late.wav"));
    audio->playBackgroundMusic(game / "late.wav");
    EXPECT_FALSE(audio->isBackgroundMusicPlaying());
    EXPECT_EQ(2u, logged.size());

    record("late.wav", {});
    audio->playBackgroundMusic(game / "late.wav");
    EXPECT_TRUE(audio->isBackgroundMusicPlaying());
    record("late.wav", {.hertz = {1000}});
    std::filesystem::last_write_time(game / "late.wav", {});   // both may have been written in the same millisecond
    audio->preloadBackgroundMusic(game / "late.wav");
    EXPECT_NEAR(1000, listen().hertz(), 15) << "music that is played continues with the new file";
    audio->stopBackgroundMusic();
    audio->preloadEffect("late.wav");
    wait(0);
    game.write("late.wav", "spoilt");
    EXPECT_NE(0xFEEDBABu, audio->playEffect("late.wav"));
    audio->unloadEffect("late.wav");
    EXPECT_EQ(0xFEEDBABu, audio->playEffect("late.wav"));
}

TEST_F(SimpleAudio, HasSeparateVolumesForMusicAndEffects)
{
    audio->setBackgroundMusicVolume(0.5);
    audio->setEffectsVolume(0);
    audio->playBackgroundMusic("tune.ogg");
    audio->playEffect("high.wav");
    for (unsigned id = 0; id < 100; ++id) audio->stopEffect(id);
    EXPECT_NEAR(amplitude / 2, listen().left(), 0.02);

    audio->setBackgroundMusicVolume(0);
    audio->playEffect("high.wav");
    audio->setEffectsVolume(0.5);
    EXPECT_NEAR(amplitude / 2, listen().left(), 0.02);
}

TEST_F(SimpleAudio, ReportsTheEndOfTheMusicOnTheMainThread)
{
    int ends = 0;
    CDAudioManager::sharedManager()->setBackgroundMusicCompletionListener([&] {
        SimpleAudioEngine::end();
        ++ends;
    });
    audio->playBackgroundMusic("tune.ogg");
    for (const float hertz : {400, 800, 1200}) {
        EXPECT_NEAR(hertz, listen().hertz(), 15);
        wait(0.88);
        EXPECT_TRUE(audio->isBackgroundMusicPlaying());
        wait(0.02);
    }
    EXPECT_TRUE(listen().isSilent());
    EXPECT_FALSE(audio->isBackgroundMusicPlaying());
    audio->pauseBackgroundMusic();
    audio->resumeBackgroundMusic();
    EXPECT_TRUE(listen().isSilent());

    audio->rewindBackgroundMusic();
    wait(3.1);   // the listener was removed at the first end, so it isn't called for this one
    platform->runLoop().post([&] { platform->runLoop().quit(0); });
    platform->runLoop().run();
    EXPECT_EQ(1, ends);
}

TEST_F(SimpleAudio, LoopsMusicWithoutAGap)
{
    for (const float seconds : {0.01f, 0.53f}) {
        const std::string file = std::to_string(seconds) + ".wav";
        record(file, {.seconds = seconds, .channels = 2});
        audio->playBackgroundMusic(file, true);
        Heard heard;
        wait(0.1);
        Mixer::step(3, &heard.samples);
        float steepest = 0;
        for (std::size_t i = 2; i < heard.samples.size(); ++i)
            steepest = std::max(steepest, std::abs(heard.samples[i] - heard.samples[i - 2]));
        EXPECT_LT(steepest, 0.016);   // not steeper than the tone itself
        EXPECT_NEAR(400, heard.hertz(), 0.5);

        audio->playBackgroundMusic(file, false);
        wait(seconds + 0.05);
        EXPECT_FALSE(audio->isBackgroundMusicPlaying());
    }
}

TEST_F(SimpleAudio, PausesResumesRewindsAndStopsMusic)
{
    audio->preloadBackgroundMusic("tune.ogg");
    audio->preloadBackgroundMusic("tune.ogg");
    audio->resumeBackgroundMusic();
    EXPECT_TRUE(listen().isSilent());
    audio->pauseBackgroundMusic();
    audio->resumeBackgroundMusic();
    EXPECT_NEAR(400, listen().hertz(), 15);
    audio->pauseBackgroundMusic();
    audio->preloadBackgroundMusic("high.wav");
    audio->resumeBackgroundMusic();
    EXPECT_NEAR(1000, listen().hertz(), 15);

    audio->playBackgroundMusic("tune.ogg", true);
    wait(4.2);
    audio->pauseBackgroundMusic();
    wait(1);
    EXPECT_FALSE(audio->isBackgroundMusicPlaying());
    EXPECT_TRUE(listen().isSilent());
    audio->resumeBackgroundMusic();
    EXPECT_NEAR(800, listen().hertz(), 15);

    audio->playBackgroundMusic("tune.ogg");
    EXPECT_NEAR(400, listen().hertz(), 15);
    wait(1);
    audio->stopBackgroundMusic();
    audio->pauseBackgroundMusic();
    audio->resumeBackgroundMusic();
    EXPECT_TRUE(listen().isSilent());
    audio->rewindBackgroundMusic();
    EXPECT_NEAR(400, listen().hertz(), 15);
    audio->playBackgroundMusic("high.wav");
    EXPECT_NEAR(1000, listen().hertz(), 15);
}

TEST_F(SimpleAudio, IsSilentWhileMutedOrDisabled)
{
    audio->playBackgroundMusic("tune.ogg", true);
    audio->playEffect("low.wav", true);
    audio->setMute(true);
    audio->setEffectsVolume(0.5);
    EXPECT_TRUE(listen().isSilent());
    audio->playBackgroundMusic("high.wav");
    EXPECT_FALSE(audio->isBackgroundMusicPlaying());
    audio->rewindBackgroundMusic();
    EXPECT_TRUE(listen().isSilent());
    audio->pauseBackgroundMusic();
    audio->setMute(false);
    EXPECT_NEAR(amplitude / 2, listen().left(), 0.02);

    audio->resumeBackgroundMusic();
    audio->setEnabled(false);
    EXPECT_EQ(0xFEEDBABu, audio->playEffect("low.wav"));
    audio->playBackgroundMusic("tune.ogg");
    EXPECT_TRUE(listen().isSilent());
}

TEST_F(SimpleAudio, PlaysMusicDuringOtherAudioOnlyIfTheModeAllowsIt)
{
    using enum CDAudioManager::Mode;
    platform::AudioSession::shared().isOtherAudioPlaying = true;
    CDAudioManager::end();
    audio->playBackgroundMusic("tune.ogg");
    EXPECT_TRUE(listen().isSilent());
    for (auto [mode, plays] : {std::pair(effectsOnly, false), {effectsAndMusic, true}, {musicUnlessOtherAudio, false},
             {mediaPlayback, true}, {playAndRecord, true}}) {
        CDAudioManager::sharedManager()->setMode(mode);
        EXPECT_EQ(plays, audio->willPlayBackgroundMusic());
    }
    platform::AudioSession::shared().isOtherAudioPlaying = false;
}

TEST_F(SimpleAudio, ContinuesAfterAnInterruption)
{
    auto& session = platform::AudioSession::shared();
    audio->playBackgroundMusic("tune.ogg");
    session.onBeginInterruption();
    session.onBeginInterruption();
    wait(1);
    EXPECT_TRUE(listen().isSilent());
    session.onEndInterruption();
    EXPECT_NEAR(400, listen().hertz(), 15);

    session.onBeginInterruption();
    EXPECT_EQ(0xFEEDFACu, audio->playEffect("low.wav"));   // the effect isn't played, but the interruption ends
    EXPECT_FALSE(listen().isSilent());
}

TEST_F(SimpleAudio, PausesOrStopsMusicInTheBackground)
{
    using enum CDAudioManager::ResignBehavior;
    auto* manager = CDAudioManager::sharedManager();
    for (auto [behavior, whileAway, afterwards] :
        {std::tuple(none, true, true), {pause, false, true}, {stop, false, false}}) {
        manager->setResignBehavior(behavior, true);
        audio->playBackgroundMusic("tune.ogg");
        manager->applicationWillResignActive();
        EXPECT_EQ(whileAway, audio->isBackgroundMusicPlaying());
        manager->applicationDidBecomeActive();
        EXPECT_EQ(afterwards, audio->isBackgroundMusicPlaying());
    }
}

TEST_F(SimpleAudio, StartsOnAnotherThread)
{
    std::promise<void> ready;
    CDAudioManager::end();
    CDAudioManager::initAsynchronously(CDAudioManager::Mode::effectsOnly, [&] { ready.set_value(); });
    ready.get_future().wait();
    EXPECT_FALSE(audio->willPlayBackgroundMusic());
    CDAudioManager::end();
    CDAudioManager::configure(CDAudioManager::Mode::musicUnlessOtherAudio);
}

TEST_F(SimpleAudio, OpensTheMixerInTheBackground)
{
    SimpleAudioEngine::end();
    SimpleAudioEngine::getInstance();
    while (CDAudioManager::sharedManagerState() != CDAudioManager::State::initialised) std::this_thread::yield();
    EXPECT_TRUE(Mixer::isOpen());
    SimpleAudioEngine::end();
    SoundSystem::getInstance();
    while (!Mixer::isOpen()) std::this_thread::yield();
}

/// The mixer's own thread plays the music, although no frames are drawn.
TEST_F(SimpleAudio, PlaysInRealTimeWithoutSpeakers)
{
    record("short.wav", {.seconds = 0.05});
    SimpleAudioEngine::end();
    Mixer::setOutput(Mixer::Output::silence);
    CDAudioManager::sharedManager()->setBackgroundMusicCompletionListener([&] { platform->runLoop().quit(0); });
    Mixer::setOutput(Mixer::Output::stepped);
    audio->playBackgroundMusic("short.wav");
    platform->runLoop().run();
    EXPECT_FALSE(audio->isBackgroundMusicPlaying());
}

TEST_F(SimpleAudio, AdvancesOnlyWhileTheGameIsActive)
{
    const auto wait = [](int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); };
    SimpleAudioEngine::end();
    Mixer::setActive(false);
    Mixer::setOutput(Mixer::Output::silence);
    const auto mixer = Mixer::open();
    Mixer::setOutput(Mixer::Output::stepped);
    constexpr int returns = 4;
    double present = 0;
    for (int i = 0; i < returns; ++i) {
        wait(70);
        const double begin = platform::monotonicSeconds();
        Mixer::setActive(true);
        wait(120);
        Mixer::setActive(false);
        present += platform::monotonicSeconds() - begin;
    }
    Mixer::setActive(true);
    constexpr double fade = 0.012;   // the duration of the fade-out after the game became inactive
    EXPECT_LT(mixer->seconds(), present + returns * fade);
}

TEST_F(SimpleAudio, ContinuesWhenSpeakersAreConnected)
{
    SimpleAudioEngine::end();
    setenv("SDL_AUDIODRIVER", "disk", true);
    setenv("SDL_DISKAUDIOFILE", "/dev/full", true);   // these speakers fail at once
    Mixer::setOutput(Mixer::Output::speakers);
    CDAudioManager::sharedManager()->setBackgroundMusicCompletionListener([&] { platform->runLoop().quit(0); });
    Mixer::setOutput(Mixer::Output::stepped);
    setenv("SDL_DISKAUDIOFILE", (game / "heard").c_str(), true);

    const double begin = platform::monotonicSeconds();
    audio->playBackgroundMusic("tune.ogg");
    while (Mixer::open()->seconds() < 0.1) std::this_thread::yield();
    Mixer::setActive(false);   // the player leaves the game, and comes back
    while (Mixer::open()->isAudible()) std::this_thread::yield();
    Mixer::setActive(true);
    platform->runLoop().run();
    EXPECT_GT(platform::monotonicSeconds() - begin, 2.8);
    SimpleAudioEngine::end();
    unsetenv("SDL_AUDIODRIVER");
    unsetenv("SDL_DISKAUDIOFILE");

    const std::string bytes = game.read("heard");
    Heard heard{std::vector<float>(bytes.size() / sizeof(float))};
    std::memcpy(heard.samples.data(), bytes.data(), heard.samples.size() * sizeof(float));
    EXPECT_NEAR(amplitude, heard.left(), 0.05);
    heard.samples.resize(4000);
    heard.samples.insert(heard.samples.begin(), 4, 0);
    EXPECT_LT(heard.sharpestBend(), 0.02);   // the music fades in, so there is no click
}

}
