#include "platform/desktop/DesktopRunLoop.h"

#include <algorithm>
#include <atomic>
#include <csignal>
#include <ctime>
#include <utility>

#include <unistd.h>

namespace platform {

namespace {

std::atomic<bool> endRequested = false, wasStopped = false;

/// Handles signals until it is destroyed. After Ctrl-C, `kill`, or when the terminal is closed, the game can still
/// save, but is killed if it hangs for 5 seconds. SIGCONT means that the process was stopped for a while.
class SignalHandlers {
public:
    SignalHandlers()
    {
        for (const int signal : {SIGINT, SIGTERM, SIGHUP})
            listen(signal, [](int) {
                if (!endRequested.exchange(true)) alarm(5);
            });
        listen(SIGCONT, [](int) { wasStopped = true; });
    }
    ~SignalHandlers()
    {
        alarm(0);
        for (const auto& [signal, before] : _before) std::signal(signal, before);
    }
    SignalHandlers(const SignalHandlers&) = delete;

private:
    using Handler = void (*)(int);

    void listen(int signal, Handler handler)
    {
        const Handler before = std::signal(signal, handler);
        if (before == SIG_IGN) std::signal(signal, SIG_IGN);   // set by nohup, and has to stay so
        _before.emplace_back(signal, before);
    }

    std::vector<std::pair<int, Handler>> _before;
};

}

int DesktopRunLoop::run()
{
    using namespace std::chrono_literals;
    constexpr auto period = std::chrono::duration_cast<Clock::duration>(1s) / 60;
    constexpr auto periodInBackground = std::chrono::duration_cast<Clock::duration>(100ms);   // saves energy

    const SignalHandlers signalHandlers;
    while (!_status) {
        runPostedUntil(_nextRefresh);
        if (_status || Clock::now() < _nextRefresh) continue;
        refresh();
        const bool atOnce = _ticksAtOnce && _interval > 0;
        const auto pause = atOnce ? Clock::duration::zero() : _inBackground ? periodInBackground : period;
        _nextRefresh = std::max(_nextRefresh + pause, Clock::now());
    }
    const int status = *_status;
    _status.reset();
    return status;
}

void DesktopRunLoop::startDisplayLink(int interval)
{
    _interval = std::max(interval, 1);
    _untilTick = 1;
}

void DesktopRunLoop::post(std::function<void()> function)
{
    {
        std::lock_guard lock(_mutex);
        _posted.push_back(std::move(function));
    }
    _wake.notify_one();
}

void DesktopRunLoop::setInBackground(bool inBackground)
{
    if (inBackground == _inBackground) return;
    _inBackground = inBackground;
    if (inBackground && onLeave) onLeave();
    if (const auto& listener = inBackground ? onEnterBackground : onEnterForeground) listener();
}

void DesktopRunLoop::close()
{
    setInBackground(true);
    quit(0);
}

void DesktopRunLoop::beCalled(const std::string& link)
{
    if (onCall) onCall();
    setInBackground(false);
    if (!link.empty() && onOpenURL) onOpenURL(link);
}

void DesktopRunLoop::runPostedUntil(Clock::time_point refresh)
{
    std::vector<std::function<void()>> posted;
    {
        std::unique_lock lock(_mutex);
        if (Clock::now() < refresh) _wake.wait_until(lock, refresh, [this] { return !_posted.empty(); });
        posted.swap(_posted);
    }
    for (auto& function : posted) function();
}

void DesktopRunLoop::refresh()
{
    for (auto& poll : _polls) poll();
    // Handle the end first: a stopped process that is ended gets SIGCONT as well.
    if (endRequested.exchange(false)) close();
    // Resets the game's clock, because the time of the stop must not count.
    if (wasStopped.exchange(false) && !_inBackground) {
        setInBackground(true);
        setInBackground(false);
    }
    if (!_ticksAtOnce && hasStoodStill() && onTimeLost) onTimeLost();
    if (_status || _interval == 0) return;
    if (--_untilTick > 0) return;

    _untilTick = _interval;
    if (onTick) onTick();
}

/// Whether the process was suspended without a signal, as by a debugger or in a frozen container. It has then used
/// hardly any processor time, unlike a game that is only slow.
bool DesktopRunLoop::hasStoodStill()
{
    const double time = monotonicSeconds(), work = double(std::clock()) / CLOCKS_PER_SEC;
    const double elapsed = time - _lastTime, worked = work - _lastWork;
    _lastTime = time;
    _lastWork = work;
    return elapsed > 1 && worked < elapsed / 10;
}

}
