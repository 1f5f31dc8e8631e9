#include "app/AppDelegate.h"

#include "engine/audio/SimpleAudioEngine.h"
#include "engine/audio/SoundSystem.h"
#include "engine/audio/simple/CDAudioManager.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/file/FileUtils.h"
#include "engine/file/XXTEAUtil.h"
#include "engine/image/ZipUtils.h"
#include "engine/network/AssetsManager.h"
#include "engine/scene/director/Director.h"
#include "platform/Platform.h"
#include "script/host/LuaEngine.h"
#include "script/host/NativeModules.h"
#include "script/host/TickerMgr.h"

#include <cstdio>

namespace app {
namespace {

/// Downloaded files take precedence over the files that the game was shipped with.
void setSearchPaths()
{
    auto* files = cc::FileUtils::getInstance();
    const std::string downloaded = files->getWritablePath() + "resource/";
    auto paths = files->getSearchPaths();
    paths.insert(paths.begin(), {downloaded, downloaded + "package/"});
    files->setSearchPaths(paths);
    files->addSearchPath("res");
    files->addSearchPath("package");
}

}

AppDelegate::~AppDelegate()
{
    ccaudio::SimpleAudioEngine::end();
    ccaudio::SoundSystem::destroyInstance();
}

bool AppDelegate::applicationDidFinishLaunching()
{
    _services.emplace(_config, *platform::Platform::getInstance());   // first, to report crashes in the following calls
    cc::Director::getInstance()->setAnimationInterval(1 / 60.0);
    cc::XXTEAUtil::getInstance()->setXXTEAKeyAndSign(_config.key, _config.sign);
    cc::ZipUtils::encryptedPvrKeyParts = _config.pictureKey;
    cc::extension::AssetsManager::finishInterrupted();
    setSearchPaths();
    if (cc::FileUtils::getInstance()->getDataFromFile(_config.entry).isNull()) {
        std::fprintf(stderr, "The game's '%s' is missing or empty, or can't be read.\n", _config.entry.c_str());
        return false;
    }
    TickerMgr::instance().init();

    cc::LuaEngine::getInstance();
    openServices();
    script::init();   // native modules register above this line
    runEntryScript();
    return true;
}

void AppDelegate::applicationDidEnterBackground()
{
    const auto* before = ccaudio::CDAudioManager::existingManager();
    _hadMusic = before && before->isBackgroundMusicPlaying();
    script::call("onApplicationDidEnterBackground");
    cc::Director::getInstance()->stopAnimation();
    ccaudio::Mixer::setActive(false);   // pauses music, effects and sound events
    if (auto* audio = ccaudio::CDAudioManager::existingManager()) audio->applicationWillResignActive();
}

void AppDelegate::applicationWillEnterForeground()
{
    cc::Director::getInstance()->startAnimation();
    ccaudio::Mixer::setActive(true);
    if (auto* audio = ccaudio::CDAudioManager::existingManager()) {
        audio->applicationDidBecomeActive();
        if (_hadMusic) audio->resumeBackgroundMusic();
    }
    script::call("onApplicationWillEnterForeground");
}

void AppDelegate::runEntryScript()
{
    const script::Callback entry = cc::LuaEngine::getInstance()->getLuaStack().loadScriptFile(_config.entry);
    _isPlayable = bool(entry);   // if it loads, the game goes on even after an error in the script
    bool isDone = script::Call(entry.number()).run();
    script::Call init("init");
    if (init) isDone = init.run();
    if (isDone) expectScene(bool(init));
}

/// Checks after the first frame whether there is a scene. Without `init`, the entry script has to show one itself.
void AppDelegate::expectScene(bool hasInit)
{
    auto* director = cc::Director::getInstance();
    const auto look = [this, director, hasInit](float) {
        if (director->getTotalFrames() < 2) return;
        director->getScheduler()->unscheduleUpdate(this);
        if (director->getRunningScene()) return;
        if (hasInit) return cc::log("There is no scene yet: 'runWithScene' of the Director shows the first one");
        _isPlayable = false;
        std::fprintf(stderr, "The game's '%s' has no function 'init', and shows no scene.\n", _config.entry.c_str());
    };
    director->getScheduler()->schedulePerFrame(look, this, 0, false);
}

}
