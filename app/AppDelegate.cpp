#include "app/AppDelegate.h"

#include "app/NativeBridge.h"
#include "engine/director/Director.h"
#include "engine/file/FileUtils.h"
#include "engine/file/XXTEAUtil.h"
#include "engine/image/ZipUtils.h"
#include "platform/Platform.h"
#include "script/host/LuaEngine.h"
#include "script/host/NativeModules.h"
#include "script/host/TickerMgr.h"

#include <cstdio>

namespace app {
namespace {

/// What was downloaded later comes before what the game was shipped with.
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

bool AppDelegate::applicationDidFinishLaunching()
{
    _services.emplace(_config, *platform::Platform::getInstance());   // first: what follows may crash
    cc::Director::getInstance()->setAnimationInterval(1 / 60.0);
    cc::XXTEAUtil::getInstance()->setXXTEAKeyAndSign(_config.key, _config.sign);
    cc::ZipUtils::encryptedPvrKeyParts = _config.pictureKey;
    setSearchPaths();
    if (cc::FileUtils::getInstance()->getDataFromFile(_config.entry).isNull()) {
        std::fprintf(stderr, "The game's '%s' is missing or can't be read.\n", _config.entry.c_str());
        return false;
    }
    TickerMgr::instance().init();

    auto* engine = cc::LuaEngine::getInstance();
    script::open("_G", nativeBridge);
    script::init();   // native modules register above this line
    engine->executeScriptFile(_config.entry.c_str());
    engine->executeGlobalFunction("init");
    return true;
}

void AppDelegate::applicationDidEnterBackground()
{
    script::call("onApplicationDidEnterBackground");
    cc::Director::getInstance()->stopAnimation();
}

void AppDelegate::applicationWillEnterForeground()
{
    cc::Director::getInstance()->startAnimation();
    script::call("onApplicationWillEnterForeground");
}

}
