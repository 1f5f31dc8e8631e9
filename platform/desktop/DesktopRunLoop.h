#pragma once

#include "platform/Platform.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace platform {

/// Keeps sixty refreshes a second like a screen, and sleeps between them. What comes too late is left out, not made up.
class DesktopRunLoop : public RunLoop {
public:
    explicit DesktopRunLoop(bool ticksAtOnce) : _ticksAtOnce(ticksAtOnce) {}

    int run() override;
    void quit(int status) override { _status = status; }
    void startDisplayLink(int interval) override;
    void stopDisplayLink() override { _interval = 0; }
    void post(std::function<void()> function) override;

    /// The player leaves the game, returns to it, or closes it, which is to leave it first.
    void setInBackground(bool inBackground);
    void close();
    void beCalled(const std::string& link);   // by the player, who has started the game again; the link may be empty

    std::function<void()> onLeave, onCall;   // for the window, which hears of it before the game

    /// For what has to be looked at again and again, such as input. Runs ahead of the tick.
    void atEveryRefresh(std::function<void()> poll) { _polls.push_back(std::move(poll)); }

private:
    using Clock = std::chrono::steady_clock;
    void runPostedUntil(Clock::time_point refresh);
    void refresh();
    bool hasStoodStill();

    const bool _ticksAtOnce;
    Clock::time_point _nextRefresh = Clock::now();   // a game that was slow to start is late for its first frame
    std::optional<int> _status;
    int _interval = 0;   // refreshes to a tick; 0 without a display link
    int _untilTick = 0;
    bool _inBackground = false;
    double _lastTime = monotonicSeconds(), _lastWork = 0;   // of a refresh, and what the processor had done by then
    std::vector<std::function<void()>> _polls;

    std::mutex _mutex;   // for what is below
    std::condition_variable _wake;
    std::vector<std::function<void()>> _posted;
};

}
