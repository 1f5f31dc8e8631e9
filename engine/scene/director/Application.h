#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace cc {

enum class LanguageType {
    ENGLISH,
    CHINESE,
    FRENCH,
    ITALIAN,
    GERMAN,
    SPANISH,
    DUTCH,
    RUSSIAN,
    KOREAN,
    JAPANESE,
    HUNGARIAN,
    PORTUGUESE,
    ARABIC,
    NORWEGIAN,
    POLISH
};

/// The game as the operating system sees it: the system launches it, sends it to the background and brings it back.
/// There is only one instance.
class Application : public ScriptObject {
public:
    enum class Platform { PHONE = 4, TABLET = 5 };

    static Application* getInstance() { return s_instance; }   // null before it is created
    Application() { s_instance = this; }
    ~Application() override { s_instance = nullptr; }
    Application(const Application&) = delete;

    /// Launches the game and starts its frames, which need the platform's run loop. If the launch fails, this loop ends
    /// at once with the exit status 1. Always returns 0.
    int run();

    virtual bool applicationDidFinishLaunching() = 0;   // false if the game can't start, which is logged
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;
    virtual void applicationScreenSizeChanged(int /*width*/, int /*height*/) {}

    virtual void setAnimationInterval(double seconds);
    virtual LanguageType getCurrentLanguage() const;   // English if the system's language isn't in the list
    virtual std::string getCurrentLanguageCode() const;
    virtual Platform getTargetPlatform() const;

private:
    static Application* s_instance;
};

/// Calls Director::mainLoop at the refresh rate of the screen.
class CCDirectorCaller {
public:
    static CCDirectorCaller* sharedDirectorCaller();
    static void destroy();   // stops the frames, until sharedDirectorCaller is called again

    void startMainLoop();
    void setAnimationInterval(double seconds);      // cut to a multiple of 1/60 second, at least one
    int getInterval() const { return _interval; }   // screen refreshes per frame

private:
    CCDirectorCaller();

    int _interval = 1;
};

}
