#include "tests/audio/Listening.h"

using namespace ccaudio;

namespace {

class Clicks : public Listening {
protected:
    Clicks()
    {
        record("tone.wav", {.seconds = 5});
        record("wide.wav", {.seconds = 5, .channels = 2});
        game.write(
            "p.json", R"({"a": {"sound": "tone.wav", "instances": 1}, "b": {"sound": "tone.wav", "instances": 100}})");
        sounds->loadSound("p.json");
    }
    ~Clicks() override { Mixer::setActive(true); }

    SimpleAudioEngine* audio = SimpleAudioEngine::getInstance();
    SoundSystem* sounds = SoundSystem::getInstance();
    unsigned effect = 0;
    EventHandle event{};
};

TEST_F(Clicks, AreAvoidedWhenASoundIsStoppedPausedOrReplaced)
{
    struct Case {
        const char* name;
        std::function<void()> start, act;
    };
    auto music = [&] { audio->playBackgroundMusic("wide.wav"); };
    auto playEffect = [&] { effect = audio->playEffect("tone.wav"); };
    auto playMany = [&] {
        for (int i = 0; i < 100; ++i) sounds->setVolume(sounds->playSound("p/b", 0, 0), 0.01);
    };
    auto playEvent = [&] { event = sounds->playSound("p/a", 0, 0); };
    for (auto& [name, start, act] : std::initializer_list<Case>{
             {"stopped music", music, [&] { audio->stopBackgroundMusic(); }},
             {"paused music", music, [&] { audio->pauseBackgroundMusic(); }},
             {"music from its start", music, [&] { audio->rewindBackgroundMusic(); }},
             {"other music", music, [&] { audio->playBackgroundMusic("tone.wav"); }},
             {"music that has looped", [&] { audio->playBackgroundMusic("wide.wav", true); },
                 [&] { CDAudioManager::sharedManager()->backgroundMusic()->setNumberOfLoops(0); }},
             {"stopped effect", playEffect, [&] { audio->stopEffect(effect); }},
             {"paused effect", playEffect, [&] { audio->pauseEffect(effect); }},
             {"unloaded effect", playEffect, [&] { audio->unloadEffect("tone.wav"); }},
             {"33rd effect", playEffect,
                 [&] {
                     for (int i = 0; i < 32; ++i) audio->pauseEffect(audio->playEffect("tone.wav"));
                 }},
             {"stopped event", playEvent, [&] { sounds->stop(event, true); }},
             {"paused event", playEvent, [&] { sounds->setEventPaused(event, true); }},
             {"paused events", playEvent, [&] { sounds->pauseAll(); }},
             {"released event", playEvent, [&] { sounds->release(event, false, false); }},
             {"event that replaces another", playEvent, [&] { sounds->playSound("p/a", 0, 0); }},
             {"many events", playMany, [&] { sounds->pauseAll(); }},
             {"end of all", playEvent, [&] { sounds->reload(); }},
             {"game in the background", music, [&] { Mixer::setActive(false); }},
         }) {
        SCOPED_TRACE(name);
        Heard heard;
        start();
        wait(0.1);
        do Mixer::step(0.0001, &heard.samples);   // advances to the peak of a wave, where a cut is loudest
        while (std::abs(heard.samples.back()) < 0.24 && heard.samples.size() < 100000);
        ASSERT_GE(std::abs(heard.samples.back()), 0.24);
        act();
        Mixer::step(0.1, &heard.samples);
        EXPECT_LT(heard.sharpestBend(), 0.02);   // the same as at the start of a tone

        // The sound continues at the same position.
        heard.samples.erase(heard.samples.begin(), heard.samples.end() - 4);
        Mixer::setActive(true);
        audio->resumeBackgroundMusic();
        audio->resumeEffect(effect);
        sounds->setEventPaused(event, false);
        sounds->resumeAll();
        Mixer::step(0.1, &heard.samples);
        EXPECT_LT(heard.sharpestBend(), 0.02);

        SimpleAudioEngine::end();
        sounds->reload();
        sounds->loadSound("p.json");
    }
}

TEST_F(Clicks, AreAvoidedWhileSoundsAreLoading)
{
    sounds->playSound("p/b", 0, 0);
    const auto mixer = Mixer::open();
    mixer->preloader().waitUntilIdle();
    mixer->decoder().waitUntilIdle();
    sounds->playSound("p/b", 0, 0);
    EXPECT_NEAR(2 * amplitude, listen().left(), 0.03);   // both sounds play from their start
}

/// The processor time of this thread. Other programs don't affect it.
double processorSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

double cost(const std::function<void()>& act)
{
    const double begin = processorSeconds();
    act();
    return processorSeconds() - begin;
}

TEST_F(Clicks, AndStallsAreAvoidedWhenALongSoundStarts)
{
    record("minute.ogg", {.seconds = 60, .format = ogg, .channels = 2});
    record("short.ogg", {.seconds = 9, .format = ogg, .channels = 2});
    game.write("q.json", R"({"long": {"sound": "minute.ogg"}, "short": {"sound": "short.ogg"}})");
    const double whole = cost([] { SoundFile::open("minute.ogg")->readAll(); });
    for (auto& [act, loudness] : std::initializer_list<std::pair<std::function<void()>, float>>{
             {[&] { sounds->getGroup("q", true); }, 0},
             {[&] { sounds->playSound("q/long", 0, 0); }, amplitude},
             {[&] { sounds->playSound("q/short", 0, 0); }, amplitude},
             {[&] { audio->preloadEffect("minute.ogg"); }, 0},
             {[&] { audio->playEffect("minute.ogg"); }, amplitude},
         }) {
        sounds->reload();
        sounds->loadSound("q.json");
        EXPECT_LT(cost(act), whole / 10);
        EXPECT_NEAR(loudness, listen().left(), 0.05);
    }
}

TEST_F(Clicks, AndStallsAreAvoidedWhenALongSoundIsUnmuted)
{
    record("long.mp3", {.seconds = 90, .hertz = {400, 800, 1200}, .format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III});
    game.write("q.json", R"({"long": {"sound": "long.mp3"}})");
    sounds->loadSound("q.json");
    event = sounds->playSound("q/long", 0, 0);
    wait(20);
    sounds->setMute(event, true);
    wait(60);
    const double search = cost([] { SoundFile::open("long.mp3")->seek(80); });
    EXPECT_LT(cost([&] { sounds->setMute(event, false); }), search / 2);
    EXPECT_NEAR(1200, listen().hertz(), 15);
}

}
