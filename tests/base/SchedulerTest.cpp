#include "engine/base/Scheduler.h"
#include "tests/base/FakeScriptEngine.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>

namespace cc {

namespace {

/// Records its calls, and then runs the function that the test has set.
struct Target : Ref {
    explicit Target(std::string name = "") : name(std::move(name)) {}

    void update(float dt) { call(dt); }
    void tick(float dt) { call(dt); }
    void tock(float dt)
    {
        calls.push_back(-dt);
        if (onTock) onTock();
    }
    void call(float dt)
    {
        calls.push_back(dt);
        order += name;
        if (onCall) onCall();
    }

    std::string name;
    std::vector<float> calls;
    std::function<void()> onCall, onTock;
    static inline std::string order;
};

class SchedulerTest : public testing::Test {
protected:
    void SetUp() override { Target::order.clear(); }
    void run(int updates, float dt = 0.25f)
    {
        while (updates-- > 0) scheduler.update(dt);
    }

    Scheduler scheduler;
    Target a{"a"}, b{"b"}, c{"c"}, d{"d"}, e{"e"};
    const Selector tick = selector(&Target::tick), tock = selector(&Target::tock);
};

}

TEST_F(SchedulerTest, CallsTargetsInOrderOfPriority)
{
    scheduler.scheduleUpdate(&a, 3, false);
    scheduler.scheduleUpdate(&b, 0, false);
    scheduler.scheduleUpdate(&c, -5, false);
    scheduler.scheduleUpdate(&d, 0, false);
    scheduler.scheduleUpdate(&e, Scheduler::PRIORITY_SYSTEM, false);
    scheduler.scheduleUpdate(&a, -9, false);   // ignored, because it is already scheduled
    run(1);
    EXPECT_EQ(Target::order, "ecbda");
}

TEST_F(SchedulerTest, DoesNotCallTargetsThatWereUnscheduledDuringAnUpdate)
{
    a.onCall = [&] {
        scheduler.unscheduleUpdate(&a);
        scheduler.unscheduleUpdate(&b);
    };
    for (auto* target : {&a, &b, &c}) scheduler.scheduleUpdate(target, 0, false);
    run(2);
    EXPECT_EQ(Target::order, "acc");
}

TEST_F(SchedulerTest, GivesANewTargetAtAReusedAddressItsOwnPriority)
{
    a.onCall = [&] {
        scheduler.forget(&b);
        scheduler.scheduleUpdate(&b, -5, false);
    };
    scheduler.scheduleUpdate(&a, 0, false);
    scheduler.scheduleUpdate(&b, 50, false);
    run(1);
    a.onCall = nullptr;
    run(1);
    EXPECT_EQ(Target::order, "aba");
}

TEST_F(SchedulerTest, KeepsThePriorityOfATargetThatIsRescheduledDuringAnUpdate)
{
    a.onCall = [&] {
        scheduler.unscheduleUpdate(&a);
        scheduler.schedulePerFrame([](float) { Target::order += "A"; }, &a, 9, false);
    };
    scheduler.scheduleUpdate(&a, 0, false);
    scheduler.scheduleUpdate(&b, 1, false);
    run(2);
    EXPECT_EQ(Target::order, "abAb");

    scheduler.unscheduleUpdate(&a);   // removed immediately, because no update is running
    scheduler.schedulePerFrame([](float) { Target::order += "Z"; }, &a, 9, false);
    run(1);
    EXPECT_EQ(Target::order, "abAbbZ");
}

TEST_F(SchedulerTest, CallsNewTargetsInTheSameUpdateIfTheyComeLater)
{
    a.onCall = [&] {
        scheduler.scheduleUpdate(&b, -1, false);
        scheduler.scheduleUpdate(&c, 0, false);
        scheduler.scheduleUpdate(&d, 1, false);
    };
    scheduler.scheduleUpdate(&a, 0, false);
    run(1);
    EXPECT_EQ(Target::order, "ad");
    run(1);
    EXPECT_EQ(Target::order, "adbacd");
}

TEST_F(SchedulerTest, TimersFireAfterTheirDelayAndRepeat)
{
    scheduler.schedule(tick, &a, 0.5f, 2, 1, false);
    run(20);
    EXPECT_EQ(a.calls, (std::vector{1.0f, 0.5f, 0.5f}));
}

TEST_F(SchedulerTest, TimersFireOncePerStep)
{
    scheduler.schedule(tick, &a, 0.5f, false);
    run(1);
    run(1, 2);
    run(2);
    EXPECT_EQ(a.calls, (std::vector{2.0f, 0.5f}));

    scheduler.schedule(tick, &a, 1, false);   // only changes the interval
    run(4);
    EXPECT_EQ(a.calls, (std::vector{2.0f, 0.5f, 1.0f}));
}

TEST_F(SchedulerTest, TimersCanRescheduleThemselvesInTheirLastCall)
{
    a.onCall = [&] { scheduler.schedule(tick, &a, 0, 0, 0.5f, false); };
    scheduler.schedule(tick, &a, 0, 0, 0.5f, false);
    run(9);
    EXPECT_EQ(a.calls.size(), 4u);
}

TEST_F(SchedulerTest, TimersCanUnscheduleEachOther)
{
    scheduler.schedule(tick, &a, 0, false);
    scheduler.schedule(tock, &a, 0, false);
    scheduler.schedule(tick, &b, 0, false);
    run(1);
    // Removes a timer that is called before the running timer. The timers after it must not be skipped.
    a.onTock = [&] { scheduler.unschedule(tick, &a); };
    run(2);
    EXPECT_EQ(a.calls, (std::vector{0.25f, -0.25f, -0.25f}));
    EXPECT_EQ(b.calls.size(), 2u);

    a.onTock = [&] {
        scheduler.unscheduleAllForTarget(&a);
        scheduler.unscheduleAllForTarget(&b);
    };
    run(2);
    EXPECT_EQ(a.calls.size(), 4u);
    EXPECT_EQ(b.calls.size(), 2u);
}

TEST_F(SchedulerTest, TargetsCanBeReleasedInTheirOwnCallback)
{
    for (const bool isTimer : {false, true}) {
        auto* mortal = new Target("m");
        mortal->onCall = [&, mortal] {
            scheduler.unscheduleAllForTarget(mortal);
            mortal->release();
            EXPECT_EQ(mortal->getReferenceCount(), 1u);   // the scheduler holds the target until this function returns
        };
        if (!isTimer) scheduler.scheduleUpdate(mortal, 0, false);
        scheduler.schedule(tick, mortal, 0, false);
        run(3);
    }
    EXPECT_EQ(Target::order, "mm");
}

TEST_F(SchedulerTest, PausedTimersKeepTheirElapsedTime)
{
    scheduler.schedule(tick, &a, 1, false);
    scheduler.scheduleUpdate(&a, 0, false);
    run(3);
    scheduler.pauseTarget(&a);
    run(9);
    EXPECT_EQ(a.calls.size(), 3u);
    scheduler.resumeTarget(&a);
    run(2);
    EXPECT_EQ(a.calls.back(), 1);
}

TEST_F(SchedulerTest, TheTimeScaleAppliesToAllCallbacks)
{
    scheduler.setTimeScale(0.5f);
    scheduler.scheduleUpdate(&a, 0, false);
    scheduler.schedule(tick, &b, 0, false);
    run(2, 1);
    EXPECT_EQ(a.calls, (std::vector{0.5f, 0.5f}));
    EXPECT_EQ(b.calls, (std::vector{0.5f}));
    EXPECT_EQ(scheduler.getAccumulatedTime(), 1);
}

TEST_F(SchedulerTest, UnschedulesByPriority)
{
    for (auto* target : {&a, &b}) scheduler.scheduleUpdate(target, -5, false);
    scheduler.schedule(tick, &b, 0, false);   // targets with a timer lose all their callbacks
    scheduler.scheduleUpdate(&c, 0, false);
    scheduler.scheduleUpdate(&d, 2, false);
    scheduler.unscheduleAllWithMinPriority(0);
    run(2);
    EXPECT_EQ(Target::order, "aa");
    scheduler.unscheduleAll();
    run(1);
    EXPECT_EQ(Target::order, "aa");
}

TEST_F(SchedulerTest, ScriptTimersFireUntilTheyAreUnscheduled)
{
    std::vector<std::pair<int, float>> calls;
    const auto alive = std::make_shared<int>();
    unsigned first = 0;
    const auto schedule = [&](int name, float interval, bool paused) {
        const auto call = [&, name, alive](float elapsed) {
            calls.emplace_back(name, elapsed);
            if (calls.size() == 4) scheduler.unscheduleScriptEntry(first);
            if (calls.size() == 7) scheduler.unscheduleAll();
        };
        return scheduler.scheduleScriptFunc(call, interval, paused);
    };
    first = schedule(11, 0.5f, false);
    schedule(12, 0, false);
    schedule(13, 0, true);
    scheduler.unscheduleScriptEntry(9999);
    run(6);
    EXPECT_EQ(calls, (std::vector<std::pair<int, float>>{
                         {12, 0.25f}, {12, 0.25f}, {11, 0.5f}, {12, 0.25f}, {12, 0.25f}, {12, 0.25f}}));
    EXPECT_EQ(alive.use_count(), 3);
    run(2);
    EXPECT_EQ(calls.size(), 7u);
    EXPECT_EQ(alive.use_count(), 1);
}

TEST_F(SchedulerTest, EndlessDeliveriesDoNotBlockTheFrame)
{
    for (Target* target : {&a, &b})
        scheduler.startDelivery(target, [target] {
            target->call(0);
            const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(2);
            while (std::chrono::steady_clock::now() < end) {}
            return true;
        });
    run(1);
    EXPECT_EQ(Target::order, "ba");
    b.onCall = [&] { scheduler.endDelivery(&b); };
    run(1);
    EXPECT_EQ(Target::order, "baba");
    scheduler.endDelivery(&a);
    run(1);
    EXPECT_EQ(Target::order, "baba");
}

TEST_F(SchedulerTest, DeliveriesRepeatUntilTheyReturnFalse)
{
    scheduler.startDelivery(&a, [&] {
        a.call(0);
        return a.calls.size() < 3;
    });
    scheduler.startDelivery(&b, [&] {
        b.call(0);
        return false;
    });
    run(1);
    EXPECT_EQ(Target::order, "baaa");
}

TEST_F(SchedulerTest, FunctionsFromOtherThreadsRunAtTheEndOfAnUpdate)
{
    scheduler.scheduleUpdate(&a, 0, false);
    std::jthread([&] {
        scheduler.performFunctionInMainThread([&] {
            Target::order += "1";
            scheduler.performFunctionInMainThread([] { Target::order += "3"; });
        });
        scheduler.performFunctionInMainThread([] { Target::order += "2"; });
    }).join();
    EXPECT_EQ(Target::order, "");
    run(1);
    EXPECT_EQ(Target::order, "a12");
    run(1);
    EXPECT_EQ(Target::order, "a12a3");
}

}
