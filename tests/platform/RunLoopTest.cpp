#include "platform/desktop/DesktopRunLoop.h"

#include <gtest/gtest.h>

#include <csignal>
#include <ctime>
#include <thread>

using namespace platform;

namespace {

constexpr double refresh = 1 / 60.0;

/// Runs for this number of ticks. Returns the time of each tick since the start.
std::vector<double> ticks(int count, int interval, std::function<void(int)> onTick = {})
{
    const double start = monotonicSeconds();
    DesktopRunLoop loop(false);
    std::vector<double> times;
    loop.onTick = [&] {
        times.push_back(monotonicSeconds() - start);
        if (onTick) onTick(times.size());
        if (int(times.size()) == count) loop.quit(0);
    };
    loop.startDisplayLink(4);
    loop.startDisplayLink(interval);   // replaces the previous interval
    loop.run();
    return times;
}

TEST(RunLoop, TicksAtEveryNthRefreshAndSleepsInBetween)
{
    for (const int interval : {1, 3}) {
        const std::clock_t work = std::clock();
        const auto times = ticks(7, interval);
        EXPECT_GT(times.back(), 6 * interval * refresh - 0.001);
        EXPECT_LT(double(std::clock() - work) / CLOCKS_PER_SEC, times.back() / 4);
    }
}

TEST(RunLoop, SkipsMissedRefreshes)
{
    const auto times = ticks(4, 1, [](int tick) {
        if (tick == 1) std::this_thread::sleep_for(std::chrono::milliseconds(100));
    });
    EXPECT_GT(times[3] - times[1], refresh);
}

TEST(RunLoop, TicksWithoutPausesIfRequested)
{
    DesktopRunLoop loop(true);
    int count = 0;
    loop.onTick = [&] {
        if (++count == 1000) loop.quit(0);
    };
    loop.startDisplayLink(1);
    const double start = monotonicSeconds();
    loop.run();
    EXPECT_LT(monotonicSeconds() - start, 1000 * refresh / 4);
}

TEST(RunLoop, RefreshesSeldomInTheBackground)
{
    const double start = monotonicSeconds();
    DesktopRunLoop loop(false);
    loop.setInBackground(true);
    int polls = 0;
    loop.atEveryRefresh([&] {
        if (++polls == 3) loop.quit(0);
    });
    loop.run();
    EXPECT_GT(monotonicSeconds() - start, 0.19);
}

TEST(RunLoop, RunsPostedFunctionsOnItsOwnThread)
{
    DesktopRunLoop loop(false);
    std::thread::id ranOn;
    std::thread([&] {
        loop.post([&] { ranOn = std::this_thread::get_id(); });
        loop.post([&] { loop.quit(7); });
    }).join();
    EXPECT_EQ(7, loop.run());
    EXPECT_EQ(std::this_thread::get_id(), ranOn);
}

TEST(RunLoop, TicksWhileFunctionsPostThemselvesAgain)
{
    DesktopRunLoop loop(false);
    std::function<void()> again = [&] { loop.post(again); };
    again();
    loop.onTick = [&] { loop.quit(0); };
    loop.startDisplayLink(1);
    EXPECT_EQ(0, loop.run());
}

TEST(RunLoop, EndsAtOnceIfItWasEndedBeforeItsStart)
{
    DesktopRunLoop loop(false);
    loop.onTick = [] { FAIL(); };
    loop.startDisplayLink(1);
    loop.quit(1);
    EXPECT_EQ(1, loop.run());
}

TEST(RunLoop, EntersTheBackgroundBeforeASignalEndsIt)
{
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        DesktopRunLoop loop(false);
        int left = 0;
        loop.onEnterBackground = [&] { ++left; };
        loop.post([&] {
            std::raise(signal);
            std::raise(SIGCONT);   // `timeout` sends this too, in case the game was stopped
        });
        EXPECT_EQ(0, loop.run());
        EXPECT_EQ(1, left);
    }
}

TEST(RunLoop, DoesNotHandleIgnoredSignals)
{
    const auto before = std::signal(SIGHUP, SIG_IGN);   // `nohup` does this
    DesktopRunLoop loop(false);
    loop.post([] { std::raise(SIGHUP); });
    loop.onTick = [&] { loop.quit(7); };
    loop.startDisplayLink(2);
    EXPECT_EQ(7, loop.run());
    EXPECT_EQ(SIG_IGN, std::signal(SIGHUP, before));
}

TEST(RunLoop, ReportsThatTheProcessWasSuspended)
{
    DesktopRunLoop loop(false);
    int ticks = 0, lost = 0;
    loop.onTimeLost = [&] { lost = ticks; };
    loop.onTick = [&] {
        const double start = monotonicSeconds();
        if (++ticks == 2)
            while (monotonicSeconds() < start + 1.1) {}   // a slow frame, not a suspended process
        if (ticks == 4) std::this_thread::sleep_for(std::chrono::milliseconds(1100));
        if (ticks == 6) loop.quit(0);
    };
    loop.startDisplayLink(1);
    loop.run();
    EXPECT_EQ(4, lost);
}

TEST(RunLoop, TreatsAStopBySignalAsAPause)
{
    DesktopRunLoop loop(false);
    std::string events;
    loop.onEnterBackground = [&] { events += "left "; };
    loop.onEnterForeground = [&] { events += "back "; };
    loop.onTick = [&] {
        events += "tick";
        loop.quit(0);
    };
    loop.post([] { std::raise(SIGCONT); });
    loop.startDisplayLink(1);
    loop.run();
    EXPECT_EQ("left back tick", events);
}

}
