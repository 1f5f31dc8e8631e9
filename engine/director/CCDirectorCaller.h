#pragma once

namespace cc {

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
