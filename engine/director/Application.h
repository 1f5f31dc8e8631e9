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

/// The game as the system sees it: it is launched, sent to the background and brought back. There is one.
class Application : public ScriptObject {
public:
    enum class Platform { PHONE = 4, TABLET = 5 };

    static Application* getInstance() { return s_instance; }   // null before it is made
    Application() { s_instance = this; }
    ~Application() override { s_instance = nullptr; }
    Application(const Application&) = delete;

    /// Launches the game and starts its frames, which come once the platform's run loop runs. That loop ends at once,
    /// with status 1, when the launch fails. Always answers 0.
    int run();

    virtual bool applicationDidFinishLaunching() = 0;   // false when the game cannot start; says why
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;
    virtual void applicationScreenSizeChanged(int /*width*/, int /*height*/) {}

    virtual void setAnimationInterval(double seconds);
    virtual LanguageType getCurrentLanguage() const;   // English for one that is not listed
    virtual std::string getCurrentLanguageCode() const;
    virtual Platform getTargetPlatform() const;

private:
    static Application* s_instance;
};

/// Calls the Director's main loop at the pace of the screen.
class CCDirectorCaller {
public:
    static CCDirectorCaller* sharedDirectorCaller();
    static void destroy();   // no more frames, until it is asked for again

    void startMainLoop();
    void setAnimationInterval(double seconds);      // in whole sixtieths of a second, at least one
    int getInterval() const { return _interval; }   // refreshes of the screen to a frame

private:
    CCDirectorCaller();

    int _interval = 1;
};

}
