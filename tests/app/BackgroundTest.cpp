#include "app/AppDelegate.h"
#include "engine/director/Director.h"
#include "script/host/NativeModules.h"
#include "tests/audio/Listening.h"

using namespace ccaudio;

namespace {

using Background = Listening;

TEST_F(Background, HoldsAllSoundAndBringsBackOnlyWhatPlayed)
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

    ASSERT_EQ(0, luaL_dostring(L,
                     "function onApplicationDidEnterBackground() cc.SimpleAudioEngine:getInstance():pauseMusic() end"));
    audio->resumeBackgroundMusic();
    EXPECT_NEAR(0, leaveAndReturn(), 0.001);
    ASSERT_EQ(0, luaL_dostring(L, "onApplicationDidEnterBackground = nil"));
    audio->resumeBackgroundMusic();
    EXPECT_NEAR(amplitude, listen().left(), 0.02);

    cc::Director::destroyInstance();
    delegate.reset();
    EXPECT_FALSE(Mixer::isOpen());
}

}
