#include "engine/audio/simple/CDBufferManager.h"
#include "engine/audio/simple/CDPropertyModifier.h"
#include "tests/audio/Listening.h"

#include <future>

using namespace ccaudio;

namespace {

class SoundEngine : public Listening {
protected:
    SoundEngine()
    {
        record("tone.wav", {});
        engine->loadBuffer(0, "tone.wav");
    }
    unsigned play(int group) { return engine->playSound(0, group, 1, 0, 1, false); }

    CDSoundEngine* engine = CDAudioManager::sharedManager()->soundEngine();
};

TEST_F(SoundEngine, GivesEachGroupItsOwnSources)
{
    engine->defineSourceGroups({2, 1, 0, 100, 1});
    engine->setSourceGroupNonInterruptible(0, true);
    EXPECT_NE(play(0), play(0));
    EXPECT_EQ(play(1), play(1));
    for (const int full : {0, 2, 4}) EXPECT_EQ(CDSoundEngine::noSource, play(full));
    for (const int unknown : {-1, 5}) EXPECT_EQ(CDSoundEngine::notPlayed, play(unknown));

    engine->stopSourceGroup(0);
    EXPECT_NEAR(amplitude, listen().left(), 0.02);
    engine->setSourceGroupEnabled(1, true);
    EXPECT_EQ(CDSoundEngine::notPlayed, play(1));
    EXPECT_TRUE(listen().isSilent());
    EXPECT_NE(CDSoundEngine::noSource, play(0));
}

TEST_F(SoundEngine, DoesNotReuseASourceAtOnce)
{
    const unsigned ended = play(0);
    wait(1.1);
    play(0);
    engine->stopSound(ended);   // by a script that doesn't know that the sound has ended
    EXPECT_FALSE(listen().isSilent());
}

TEST_F(SoundEngine, EnlargesItsTableAndReusesIds)
{
    const Samples second{std::vector<std::uint8_t>(176400), AL_FORMAT_STEREO16, 44100};
    for (auto [id, total] : {std::pair(63, 64), {64, 80}, {80, 96}}) {
        EXPECT_TRUE(engine->loadBufferFromData(id, second));
        EXPECT_EQ(total, engine->bufferTotal());
        EXPECT_EQ(1, engine->bufferDurationInSeconds(id));
    }
    EXPECT_FALSE(engine->loadBufferFromData(-1, second));
    EXPECT_FALSE(engine->loadBufferFromData(63, {{1, 2, 3}, AL_FORMAT_STEREO16, 44100}));
    EXPECT_EQ(-1, engine->bufferSizeInBytes(63));

    CDBufferManager buffers(*engine);
    EXPECT_EQ(-1, buffers.bufferForFile("tone.wav", false));
    EXPECT_EQ(-1, buffers.bufferForFile("missing.wav", true));
    EXPECT_EQ(0, buffers.bufferForFile("tone.wav", true));
    EXPECT_EQ(1, buffers.bufferForFile("./tone.wav", true));
    buffers.releaseBufferForFile("tone.wav");
    EXPECT_EQ(0, buffers.bufferForFile("././tone.wav", true));
}

TEST_F(SoundEngine, LoadsSoundsInTheBackground)
{
    std::promise<void> done;
    engine->loadBuffersAsynchronously({{0, "tone.wav"}, {200, "tone.wav"}});
    engine->loadBuffersAsynchronously({{2, "missing.wav"}, {3, "tone.wav"}}, [&] { done.set_value(); });
    for (int i = 0; i < 100; ++i) play(0);
    done.get_future().wait();
    EXPECT_EQ(1, engine->asynchLoadProgress());
    for (const int id : {0, 2, 3, 200}) EXPECT_EQ(id != 2, engine->validateBufferId(id));
}

TEST_F(SoundEngine, LoadsAPlayedSoundBeforePreloadedSounds)
{
    std::promise<void> gate;
    Mixer::open()->preloader().run([opened = gate.get_future().share()](std::stop_token) { opened.wait(); });
    engine->preloadBuffer(1, "tone.wav");
    engine->playSound(1, 0, 1, 0, 1, false);
    while (engine->bufferSizeInBytes(1) < 0) std::this_thread::yield();
    gate.set_value();
}

TEST_F(SoundEngine, ReservesASourceForItsOwner)
{
    engine->defineSourceGroups({1});
    auto source = engine->soundSourceForSound(0, 0);
    EXPECT_EQ(CDSoundEngine::noSource, play(0));
    source = nullptr;
    EXPECT_NE(CDSoundEngine::noSource, play(0));

    source = engine->soundSourceForSound(0, 0);
    EXPECT_TRUE(listen().isSilent());
    CDAudioInterruptTargetGroup group;
    group.setMute(true);
    group.addAudioInterruptTarget(source);
    source->setGain(0.5);
    EXPECT_TRUE(source->play());
    EXPECT_TRUE(listen().isSilent());
    group.setMute(false);
    EXPECT_NEAR(amplitude / 2, listen().left(), 0.02);

    SimpleAudioEngine::end();
    EXPECT_FALSE(source->isPlaying());
}

TEST_F(SoundEngine, FadesPansAndChangesThePitch)
{
    const auto source = engine->soundSourceForSound(0, 0);
    source->play();
    CDSoundSourcePitchBender(source, {.start = 1, .end = 3}).modify(0.5);
    CDSoundSourcePanner(source, {.start = 0, .end = -1}).modify(1);
    CDSoundSourceFader(source, {.start = 1, .end = 0}).modify(0.5);
    const Heard heard = listen();
    EXPECT_NEAR(800, heard.hertz(), 15);
    EXPECT_NEAR(amplitude / 2, heard.left(), 0.02);

    auto* music = CDAudioManager::sharedManager()->audioSourceLoad("tone.wav", 1);
    music->play();
    CDLongAudioSourceFader musicFader(music, {});
    CDSoundEngineFader effectsFader(engine, {});
    for (auto* fader : std::initializer_list<CDPropertyModifier*>{&musicFader, &effectsFader}) {
        fader->stopTargetWhenComplete = true;
        fader->modify(1);
    }
    EXPECT_TRUE(music->paused());
    EXPECT_TRUE(listen().isSilent());
}

TEST(FloatInterpolator, SupportsLinearSmoothAndExponentialCurves)
{
    using enum CDFloatInterpolator::Type;
    struct Case {
        CDFloatInterpolator interpolator;
        float progress, value;
    };
    for (auto [interpolator, progress, value] : std::initializer_list<Case>{{{linear}, 0.25, 0.25}, {{linear}, 1.5, 1},
             {{linear}, NAN, 1}, {{smooth}, 0.25, 0.15625}, {{exponential}, 0, 0}, {{exponential}, 0.5, 0.03025},
             {{exponential, 1, 0}, 0.5, 0.03125}})
        EXPECT_NEAR(value, interpolator.interpolate(progress), 1e-5);
}

}
