#include "app/AppDelegate.h"
#include "engine/scene/director/Director.h"
#include "script/host/NativeModules.h"
#include "tests/audio/Listening.h"

using namespace ccaudio;

namespace {

using Background = Listening;

TEST_F(Background, PausesAllSoundsAndResumesOnlyPlayingOnes)
{
    record("tone.wav", {});
    lua_State* L = script::get_state();
    auto delegate = std::make_unique<app::AppDelegate>(app::Config());
    auto leaveAndReturn = [&] {
        delegate->applicationDidEnterBackground();
        wait(2);
        EXPECT_TRUE(listen().isSilent());
        delegate->applicationWillEnterForeground();
        return listen().left();
    };
    leaveAndReturn();
    EXPECT_FALSE(Mixer::isOpen());

    auto* audio = SimpleAudioEngine::getInstance();
    audio->preloadBackgroundMusic("tone.wav");
    audio->playEffect("tone.wav");
    EXPECT_NEAR(amplitude, leaveAndReturn(), 0.02);
    audio->stopAllEffects();
    audio->playBackgroundMusic("tone.wav");
    EXPECT_NEAR(amplitude, leaveAndReturn(), 0.02);
    audio->pauseBackgroundMusic();
    EXPECT_NEAR(0, leaveAndReturn(), 0.001);

    constexpr auto pause = [](lua_State*) { return SimpleAudioEngine::getInstance()->pauseBackgroundMusic(), 0; };
    lua_register(L, "onApplicationDidEnterBackground", pause);
    EXPECT_NEAR(0, leaveAndReturn(), 0.001);
    audio->playBackgroundMusic("tone.wav", true);
    EXPECT_NEAR(amplitude, leaveAndReturn(), 0.02);
    lua_register(L, "onApplicationWillEnterForeground", pause);
    EXPECT_NEAR(0, leaveAndReturn(), 0.001);
    for (const char* name : {"onApplicationDidEnterBackground", "onApplicationWillEnterForeground"})
        lua_pushnil(L), lua_setglobal(L, name);

    cc::Director::destroyInstance();
    delegate.reset();
    EXPECT_FALSE(Mixer::isOpen());
}

}
