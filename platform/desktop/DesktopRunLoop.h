#pragma once

#include "platform/Platform.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace platform {

/// Makes 60 refreshes per second, like a screen, and sleeps between them. If one takes too long, the missed ones are
/// skipped.
class DesktopRunLoop : public RunLoop {
public:
    explicit DesktopRunLoop(bool ticksAtOnce) : _ticksAtOnce(ticksAtOnce) {}

    int run() override;
    void quit(int status) override { _status = status; }
    void startDisplayLink(int interval) override;
    void stopDisplayLink() override { _interval = 0; }
    void post(std::function<void()> function) override;

    void setInBackground(bool inBackground);   // the player leaves the game or returns to it
    void close();                              // the player closes the game, which is first put into the background
    void beCalled(const std::string& link);    // the player has started the game a second time; the link may be empty

    std::function<void()> onLeave, onCall;   // for the window: called before the game is notified

    /// Adds a function that runs at every refresh, before the game's tick, for example to check for input.
    void atEveryRefresh(std::function<void()> poll) { _polls.push_back(std::move(poll)); }

private:
    using Clock = std::chrono::steady_clock;
    void runPostedUntil(Clock::time_point refresh);
    void refresh();
    bool hasStoodStill();

    const bool _ticksAtOnce;
    Clock::time_point _nextRefresh = Clock::now();   // past when the game has started, so the first frame comes at once
    std::optional<int> _status;
    int _interval = 0;   // refreshes per tick; 0 without a display link
    int _untilTick = 0;
    bool _inBackground = false;
    double _lastTime = monotonicSeconds(), _lastWork = 0;   // time and processor time at the last refresh, in seconds
    std::vector<std::function<void()>> _polls;

    std::mutex _mutex;   // guards _posted
    std::condition_variable _wake;
    std::vector<std::function<void()>> _posted;
};

}
