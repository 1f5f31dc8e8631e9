#include "engine/director/Application.h"

#include "engine/director/CCDirectorCaller.h"
#include "engine/director/Director.h"
#include "platform/Platform.h"

#include <algorithm>
#include <array>

namespace cc {

Application* Application::s_instance = nullptr;

int Application::run()
{
    auto& runLoop = platform::Platform::getInstance()->runLoop();
    if (!applicationDidFinishLaunching()) {
        runLoop.quit(1);
        return 0;
    }
    runLoop.onEnterBackground = [this] {
        applicationDidEnterBackground();
        platform::Platform::getInstance()->storage().flush();   // a game in the background may be ended without a word
    };
    runLoop.onEnterForeground = [this] { applicationWillEnterForeground(); };
    runLoop.onLowMemory = [] { Director::getInstance()->purgeCachedData(); };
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

}
