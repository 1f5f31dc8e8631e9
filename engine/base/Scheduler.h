#pragma once

#include "engine/base/Current.h"
#include "engine/base/Selector.h"
#include "engine/base/Vector.h"

#include <atomic>
#include <concepts>
#include <functional>
#include <limits>
#include <memory>
#include <mutex>
#include <unordered_map>

namespace cc {

class Scheduler;

/// Triggers after a delay and then at every interval, but at most once in each update.
class Timer : public Ref {
public:
    void setupTimerWithInterval(float seconds, unsigned repeat, float delay);
    void update(float dt);
    float getInterval() const { return _interval; }
    void setInterval(float seconds) { _interval = seconds; }

    virtual void trigger() = 0;
    virtual void cancel() = 0;

protected:
    float _elapsed = -1;   // below 0 until the first update, which only starts the timer
    bool _runForever = false;
    bool _useDelay = false;
    unsigned _timesExecuted = 0;
    unsigned _repeat = 0;
    float _delay = 0;
    float _interval = 0;
};

class TimerTargetSelector : public Timer {
public:
    TimerTargetSelector(Scheduler* scheduler, Selector selector, Ref* target)
        : _scheduler(scheduler), _target(target), _selector(selector)
    {}
    Selector getSelector() const { return _selector; }
    void trigger() override
    {
        const RefPtr keep(_target);
        (_target->*_selector)(_elapsed);
    }
    void cancel() override;

private:
    Scheduler* _scheduler;
    Ref* _target;
    Selector _selector;
};

/// Calls a function until it is cancelled.
class TimerFunction : public Timer {
public:
    TimerFunction(unsigned id, std::function<void(float)> function, float seconds, bool paused)
        : _id(id), _isPaused(paused), _function(std::move(function))
    {
        setupTimerWithInterval(seconds, REPEAT_FOREVER, 0);
    }
    unsigned getId() const { return _id; }
    bool isPaused() const { return _isPaused; }
    bool isCancelled() const { return _isCancelled; }
    void trigger() override { _function(_elapsed); }
    void cancel() override { _isCancelled = true; }

private:
    unsigned _id;
    bool _isPaused, _isCancelled = false;
    std::function<void(float)> _function;
};

/// Calls functions in every frame, in the order of their priorities, or at intervals. Doesn't own its targets, but
/// holds a reference during each call, so that a callback may remove its own target.
class Scheduler : public Ref, public Current<Scheduler> {
public:
    static constexpr int PRIORITY_SYSTEM = std::numeric_limits<int>::min();

    Scheduler();
    ~Scheduler() override;

    /// `loading` is the time in seconds that dt leaves out because the game was loading. Only the timers of
    /// scheduleScriptFunc include it.
    void update(float dt, float loading = 0);

    /// Calls target->update(dt) each frame.
    template<std::derived_from<Ref> T> void scheduleUpdate(T* target, int priority, bool paused)
    {
        const auto update = [target](float dt) {
            const RefPtr keep(target);
            target->update(dt);
        };
        schedulePerFrame(update, target, priority, paused);
    }
    /// For targets that aren't reference-counted. The target is only a key: nothing keeps it alive during the call.
    void schedulePerFrame(const std::function<void(float)>& callback, void* target, int priority, bool paused);
    void unscheduleUpdate(void* target);

    void schedule(Selector selector, Ref* target, float interval, unsigned repeat, float delay, bool paused);
    void schedule(Selector selector, Ref* target, float interval, bool paused)
    {
        schedule(selector, target, interval, REPEAT_FOREVER, 0, paused);
    }
    void unschedule(Selector selector, Ref* target);

    void unscheduleAllForTarget(void* target);
    /// Removes all data of a target. Its destructor calls this, because a new object may get the same address.
    void forget(void* target);
    void unscheduleAllWithMinPriority(int minPriority);
    void unscheduleAll() { unscheduleAllWithMinPriority(PRIORITY_SYSTEM); }
    void pauseTarget(void* target) { setPaused(target, true); }
    void resumeTarget(void* target) { setPaused(target, false); }

    /// Calls a function at intervals in seconds, 0 for every frame. It goes on in later scenes, until you pass the
    /// returned ID to unscheduleScriptEntry. The function gets the seconds since its last call, which are up to a frame
    /// more than the interval. So for a clock, add them up.
    unsigned scheduleScriptFunc(std::function<void(float)> function, float interval, bool paused);
    void unscheduleScriptEntry(unsigned entryId);

    /// Hands over the results of another thread in small portions. Each update calls `next` once, and again while it
    /// returns true, for at most some milliseconds. All deliveries share this time and take turns.
    void startDelivery(void* target, std::function<bool()> next);
    void endDelivery(void* target);

    /// Runs a function on the main thread, at the end of the next update. Any thread may call this, but no other
    /// function of the scheduler.
    void performFunctionInMainThread(std::function<void()> function);

    float getTimeScale() const { return _timeScale; }
    void setTimeScale(float timeScale) { _timeScale = timeScale; }
    double getAccumulatedTime() const { return _accumulatedTime; }
    void resetAccumulatedTime() { _accumulatedTime = 0; }

private:
    /// The function that a target runs in every update.
    struct FrameCallback {
        void* target;
        int priority;
        bool paused;
        bool removed;
        std::function<void(float)> call;
    };
    /// The timers of one target. Removed when it has no more timers.
    struct TimerList {
        void* target;
        bool paused;
        std::vector<RefPtr<TimerTargetSelector>> timers;
    };

    struct Delivery {
        void* target;
        std::function<bool()> next;
        bool hasMore = true;   // in this update
    };

    void setPaused(void* target, bool paused);
    void runDeliveries();
    void runFrameCallbacks(float dt);
    void runTimers(float dt);
    void removeFinished();
    void runScriptTimers(float dt);
    void runPostedFunctions();

    float _timeScale = 1;
    double _accumulatedTime = 0;

    // An update iterates over _frameCallbacks and _timerLists by index. Unscheduled entries stay there until it ends.
    std::vector<std::unique_ptr<FrameCallback>> _frameCallbacks;   // sorted by priority
    std::vector<std::unique_ptr<TimerList>> _timerLists;
    std::unordered_map<void*, FrameCallback*> _callbackByTarget;
    std::unordered_map<void*, TimerList*> _timersByTarget;
    std::vector<RefPtr<TimerFunction>> _scriptTimers;
    unsigned _lastScriptTimer = 0;

    std::vector<std::shared_ptr<Delivery>> _deliveries;   // shared, because a call of `next` may end its own delivery

    bool _updating = false;
    bool _hasFinished = false;
    std::size_t _nextCallback = 0;
    const TimerList* _runningList = nullptr;
    std::ptrdiff_t _runningTimer = 0;

    std::mutex _performMutex;
    // Swapped in each update, so that both keep their capacity.
    std::vector<std::function<void()>> _functionsToPerform, _performing;
    std::atomic<bool> _hasFunctionsToPerform = false;
};

}
