#include "engine/scene/director/Application.h"

#include "engine/scene/director/Director.h"
#include "platform/Platform.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

namespace cc {

namespace {

std::unique_ptr<CCDirectorCaller> sharedCaller;

platform::RunLoop& runLoop() { return platform::Platform::getInstance()->runLoop(); }

}

Application* Application::s_instance = nullptr;

int Application::run()
{
    auto& loop = runLoop();
    if (!applicationDidFinishLaunching()) {
        loop.quit(1);
        return 0;
    }
    loop.onEnterBackground = [this] {
        applicationDidEnterBackground();
        // The system may end a game in the background without notice.
        platform::Platform::getInstance()->storage().flush();
    };
    loop.onEnterForeground = [this] { applicationWillEnterForeground(); };
    loop.onTimeLost = [] { Director::getInstance()->setNextDeltaTimeZero(true); };
    loop.onLowMemory = [] { Director::getInstance()->purgeCachedData(); };
    CCDirectorCaller::sharedDirectorCaller()->startMainLoop();
    return 0;
}

void Application::setAnimationInterval(double seconds)
{
    CCDirectorCaller::sharedDirectorCaller()->setAnimationInterval(seconds);
}

LanguageType Application::getCurrentLanguage() const
{
    // In the order of LanguageType.
    static constexpr std::array codes{
        "en", "zh", "fr", "it", "de", "es", "nl", "ru", "ko", "ja", "hu", "pt", "ar", "nb", "pl"};
    const auto found = std::ranges::find(codes, getCurrentLanguageCode());
    return found == codes.end() ? LanguageType::ENGLISH : LanguageType(found - codes.begin());
}

std::string Application::getCurrentLanguageCode() const
{
    return platform::Platform::getInstance()->device().language();
}

Application::Platform Application::getTargetPlatform() const
{
    return platform::Platform::getInstance()->device().isTablet() ? Platform::TABLET : Platform::PHONE;
}

CCDirectorCaller* CCDirectorCaller::sharedDirectorCaller()
{
    if (!sharedCaller) sharedCaller.reset(new CCDirectorCaller);
    return sharedCaller.get();
}

void CCDirectorCaller::destroy()
{
    if (!sharedCaller) return;
    runLoop().stopDisplayLink();
    sharedCaller = nullptr;
}

CCDirectorCaller::CCDirectorCaller()
{
    runLoop().onTick = [] {
        platform::Platform::getInstance()->surface().makeCurrent();
        Director::getInstance()->mainLoop();
    };
}

void CCDirectorCaller::startMainLoop() { runLoop().startDisplayLink(_interval); }

void CCDirectorCaller::setAnimationInterval(double seconds)
{
    if (!std::isfinite(seconds)) return;
    _interval = std::clamp(seconds * 60, 1.0, 1e9);
    startMainLoop();
}

}
