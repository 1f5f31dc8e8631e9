#include "tests/audio/Listening.h"

using namespace ccaudio;

namespace {

class SoundEvents : public Listening {
protected:
    SoundEvents()
    {
        record("sound/tone.wav", {});
        record("sound/wide.wav", {.channels = 2});
        record("sound/rising.wav", {.seconds = 2, .hertz = {400, 1000}});
        game.write("sound/p.json", R"({
            "ui/click": {"sound": "tone.wav", "instances": 3},
            "ui/lost": {"sound": "missing.wav"},
            "ship/hum": {"sound": "tone.wav", "category": "effects/ships", "loop": true, "fadeOut": 1, "volume": 0.5},
            "ship/laser": {"sound": "tone.wav", "sustain": "trigger", "instances": 100},
            "ship/far/siren": {"sound": "\\rising.wav", "loop": true, "range": [100, 300], "instances": 100},
            "ship/far/horn": {"sound": "tone.wav", "loop": true, "range": [100, 300]},
            "ship/far/wide": {"sound": "wide.wav", "range": [100, 300]}
        })");
        sounds->loadSound("\\sound\\p.json");
    }

    SoundSystem* sounds = SoundSystem::getInstance();
};

TEST_F(SoundEvents, PlayToTheirEndAndCanBeRepeated)
{
    const auto click = sounds->loadEvent("p/ui/click");
    EXPECT_EQ(0x01u, sounds->getState(click));
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(sounds->playEvent(click, 5000, 0));
        EXPECT_EQ(0x19u, sounds->getState(click));
        EXPECT_NEAR(amplitude, listen().left(), 0.02);
        wait(1);
        EXPECT_EQ(0x01u, sounds->getState(click));
    }
    for (const char* path : {"p/ui/lost", "p/ui", "ui/click", ""})
        EXPECT_EQ(EventHandle::none, sounds->playSound(path, 0, 0));
}

TEST_F(SoundEvents, DependOnTheDistanceAndDirectionToTheListener)
{
    struct Case {
        float x, y, left, right;
    };
    sounds->setCenter(1000, 500);
    const auto horn = sounds->loadEvent("p/ship/far/horn");
    for (auto [x, y, left, right] : std::initializer_list<Case>{{1000, 500, amplitude, amplitude},
             {900, 500, amplitude, 0}, {1200, 500, 0, amplitude / 2}, {1000, 700, amplitude / 2, amplitude / 2},
             {1000, 200, 0, 0}, {NAN, 0, 0, 0}, {INFINITY, 0, 0, 0}}) {
        sounds->playEvent(horn, x, y);
        const Heard heard = listen();
        EXPECT_NEAR(left, heard.left(), 0.02) << x << ' ' << y;
        EXPECT_NEAR(right, heard.right(), 0.02) << x << ' ' << y;
    }

    sounds->playSound("p/ship/far/wide", 0, 0);
    EXPECT_TRUE(listen().isSilent());
    sounds->setCenter(100, 0);
    const Heard heard = listen();
    EXPECT_GT(heard.left(), 0.1);
    EXPECT_LT(heard.right(), 0.02);
}

TEST_F(SoundEvents, FollowTheirCategoryAndItsParents)
{
    const auto hum = sounds->playSound("p/ship/hum", 0, 0);
    EXPECT_EQ(0.5, sounds->getVolume(hum));
    sounds->setVolume(hum, 2);
    sounds->setGroupvolume("effects", 0.5);
    sounds->setGroupvolume("master", 0.5);
    sounds->setGroupvolume("general", 0);
    EXPECT_NEAR(amplitude / 4, listen().left(), 0.01);

    for (auto& silence : std::initializer_list<std::function<void(bool)>>{
             [&](bool on) { sounds->setMute(hum, on); },
             [&](bool on) { sounds->setEventPaused(hum, on); },
             [&](bool on) { sounds->setCategoryMute("effects/ships", on); },
             [&](bool on) { sounds->setCategoryPaused("effects", on); },
             [&](bool on) { sounds->setSystemMute(on); },
             [&](bool on) { on ? sounds->pauseAll() : sounds->resumeAll(); },
         }) {
        silence(true);
        EXPECT_TRUE(listen().isSilent());
        EXPECT_TRUE(sounds->isPlaying(hum));
        silence(false);
        EXPECT_NEAR(amplitude / 4, listen().left(), 0.01);
    }
}

TEST_F(SoundEvents, FollowSettingsThatWereMadeBeforeTheirProjectWasLoaded)
{
    for (auto& silence : std::initializer_list<std::function<void()>>{
             [&] { sounds->pauseAll(); },
             [&] { sounds->setSystemMute(true); },
             [&] { sounds->setCategoryMute("effects/ships", true); },
             [&] { sounds->setGroupvolume("effects", 0); },
         }) {
        sounds->reload();
        silence();
        sounds->loadSound("sound/p.json");
        sounds->playSound("p/ship/hum", 0, 0);
        EXPECT_TRUE(listen().isSilent());
    }
    EXPECT_EQ(0u, logged.size());
}

TEST_F(SoundEvents, WithUnknownNamesAreLoggedOnce)
{
    for (int round = 0; round < 2; ++round) {
        sounds->playSound("p/typo", 0, 0);
        sounds->setGroupvolume("typo", 0);
        sounds->getGroup("typo", false);
    }
    EXPECT_EQ(3u, logged.size());
}

TEST_F(SoundEvents, StartAfterAPause)
{
    sounds->pauseAll();
    sounds->playSound("p/ui/click", 0, 0);
    wait(2);
    EXPECT_TRUE(listen().isSilent());
    sounds->resumeAll();
    EXPECT_FALSE(listen().isSilent());
}

TEST_F(SoundEvents, FadeOutUnlessTheyAreStoppedImmediately)
{
    const auto hum = sounds->playSound("p/ship/hum", 0, 0);
    wait(3);
    sounds->stop(hum, false);
    wait(0.5);   // without updates, because the game may be loading
    EXPECT_NEAR(amplitude / 4, listen().left(), 0.01);
    EXPECT_EQ(0x11u, sounds->getState(hum));
    wait(0.5);
    EXPECT_TRUE(listen().isSilent());
    EXPECT_FALSE(sounds->isChannelsActive(hum));

    sounds->start(hum);
    EXPECT_NEAR(amplitude / 2, listen().left(), 0.01);
    sounds->stop(hum, true);
    EXPECT_TRUE(listen().isSilent());
}

TEST_F(SoundEvents, LoopUntilKeyOffEvenIfTheyAreMuted)
{
    for (const bool mute : {false, true}) {
        const auto laser = sounds->playSound("p/ship/laser", 0, 0);
        sounds->setMute(laser, mute);
        EXPECT_FALSE(sounds->keyOff(laser, "other"));
        wait(2.5);
        EXPECT_TRUE(sounds->keyOff(laser, "trigger"));
        EXPECT_EQ(mute, listen().isSilent());
        EXPECT_TRUE(sounds->isPlaying(laser));
        wait(0.5);
        EXPECT_FALSE(sounds->isPlaying(laser));
    }
}

TEST_F(SoundEvents, EndAfterKeyOffEvenIfTheirLoopIsAlreadyDecoded)
{
    record("sound/long.wav", {.seconds = 11, .hertz = {400, 1000}});
    game.write("sound/q.json", R"({"beam": {"sound": "long.wav", "sustain": "trigger"}})");
    sounds->loadSound("sound/q.json");
    const auto beam = sounds->playSound("q/beam", 0, 0);
    wait(21.5);
    sounds->keyOff(beam, "trigger");
    EXPECT_NEAR(1000, listen().hertz(), 15);
    wait(0.5);
    EXPECT_TRUE(listen().isSilent());
}

TEST_F(SoundEvents, ReplaceOldInstancesAndSilenceTheQuietestOnes)
{
    const auto kept = sounds->loadEvent("p/ui/click");
    const auto oldest = sounds->playSound("p/ui/click", 0, 0), over = sounds->playSound("p/ui/click", 0, 0);
    sounds->stop(over, true);
    sounds->playSound("p/ui/click", 0, 0);
    EXPECT_EQ(0u, sounds->getState(over));
    EXPECT_TRUE(sounds->isPlaying(oldest));
    sounds->playSound("p/ui/click", 0, 0);
    EXPECT_EQ(0u, sounds->getState(oldest));

    // If there are too many events, the quietest ones continue without a channel.
    sounds->setVolume(kept, 0.5);
    for (int i = 0; i < 100; ++i) {
        const auto laser = sounds->playSound("p/ship/laser", 0, 0);
        sounds->setVolume(laser, 0.001);
        EXPECT_TRUE(sounds->isPlaying(laser));
    }
    wait(1.1);
    EXPECT_TRUE(sounds->start(kept));
    sounds->update();
    EXPECT_NEAR(amplitude / 2, listen().left(), 0.04);
}

TEST_F(SoundEvents, AdvanceWithoutAChannelWhileTheyAreInaudible)
{
    EventHandle siren;
    for (int i = 0; i < 100; ++i) siren = sounds->playSound("p/ship/far/siren", 5000, 0);
    sounds->playSound("p/ui/click", 0, 0);
    sounds->update();
    EXPECT_NEAR(amplitude, listen().left(), 0.02);

    sounds->freeEvent(siren);
    wait(1);
    siren = sounds->playSound("p/ship/far/siren", 5000, 0);
    wait(1.1);
    sounds->setEventPaused(siren, true);
    wait(1.5);
    sounds->setEventPaused(siren, false);
    for (auto [x, hertz] : {std::pair(5000, 1000), {0, 0}, {5000, 400}}) {
        sounds->setCenter(x, 0);
        const Heard heard = listen();
        EXPECT_NEAR(hertz, heard.hertz(), 15);
        wait(0.4);
    }
}

TEST_F(SoundEvents, HaveHandlesThatAreIgnoredAfterTheirEnd)
{
    const auto released = sounds->playSound("p/ship/hum", 0, 0);
    const auto freed = sounds->playSound("p/ui/click", 0, 0), sibling = sounds->playSound("p/ui/click", 0, 0);
    EXPECT_TRUE(sounds->release(released, true, true));
    EXPECT_TRUE(sounds->freeEvent(freed));
    EXPECT_TRUE(listen().isSilent());
    const auto forgotten = sounds->playSound("p/ship/hum", 0, 0);

    game.write("sound/p.json", "spoilt");
    sounds->reload();
    EXPECT_TRUE(listen().isSilent());
    sounds->loadSound("sound/p.json");
    EXPECT_TRUE(sounds->isPlaying(sounds->playSound("p/ship/hum", 0, 0)));

    for (const auto handle : {released, freed, sibling, forgotten, sounds->getGroup("p", false), EventHandle::none}) {
        EXPECT_FALSE(sounds->playEvent(handle, 0, 0) || sounds->release(handle, true, true));
        EXPECT_EQ(-1, sounds->getVolume(handle));
    }
}

TEST_F(SoundEvents, CanBePreloadedByGroupOrByFile)
{
    EXPECT_EQ(EventHandle::none, sounds->getGroup("p/sh", true));
    EXPECT_EQ(sounds->getGroup("p/ship/far", false), sounds->getGroup("p/ship/far", true));
    record("sound/missing.wav", {});
    sounds->loadFsb("/sound/missing.wav");
    wait(0);
    std::filesystem::remove_all(game / "sound");
    for (const char* path : {"p/ship/far/wide", "p/ui/lost"})
        EXPECT_TRUE(sounds->isPlaying(sounds->playSound(path, 0, 0)));
}

TEST_F(SoundEvents, FromADamagedProjectAreRejectedWithOneLogLine)
{
    auto with = [](const std::string& bad) { return R"({"a": {"sound": "tone.wav"}, "b": )" + bad + "}"; };
    auto setting = [&](const std::string& bad) { return with(R"({"sound": "tone.wav", )" + bad + "}"); };
    int number = 0;
    for (const std::string& text :
        {std::string(), std::string("RIFF\0\1", 6), std::string("[]"), std::string(1'000'000, '['),
            with(std::string(500'000, '[') + std::string(500'000, ']')), with("7"), with("{}"), with(R"({"sound": 1})"),
            setting(R"("volume": 1e300)"), setting(R"("loop": 1)"), setting(R"("instances": 0)"),
            setting(R"("fadeOut": -1)"), setting(R"("range": [5, 5])"), setting(R"("range": [5])"),
            setting(R"("colour": 1)"), setting(R"("category": ")" + std::string(100'000, '/') + '"')}) {
        SCOPED_TRACE(text.substr(0, 80));
        const std::string name = std::to_string(++number);
        logged.clear();
        game.write("sound/" + name, text);
        sounds->loadSound("sound/" + name);
        EXPECT_EQ(1u, logged.size());
        EXPECT_EQ(EventHandle::none, sounds->loadEvent(name + "/a"));
    }
}

}
