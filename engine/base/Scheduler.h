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

/// Counts time and fires: once after a delay, then at every interval, at most once a step.
class Timer : public Ref {
public:
    void setupTimerWithInterval(float seconds, unsigned repeat, float delay);
    void update(float dt);
    float getInterval() const { return _interval; }
    void setInterval(float seconds) { _interval = seconds; }

    virtual void trigger() = 0;
    virtual void cancel() = 0;

protected:
    float _elapsed = -1;   // below 0 until the first update, which only starts it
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

/// Calls game code as time passes: each frame in the order of priorities, or at intervals. It does not own the targets, but
/// holds each while it calls it, so that a handler may remove who has called it.
class Scheduler : public Ref, public Current<Scheduler> {
public:
    static constexpr int PRIORITY_SYSTEM = std::numeric_limits<int>::min();

    Scheduler();
    ~Scheduler() override;

    /// `loading` is what scenes have taken besides: only functions without a target count these seconds.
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
    /// For what has no counted owners. The target is only a key, and the function sees to its life.
    void schedulePerFrame(const std::function<void(float)>& callback, void* target, int priority, bool paused);
    void unscheduleUpdate(void* target);

    void schedule(Selector selector, Ref* target, float interval, unsigned repeat, float delay, bool paused);
    void schedule(Selector selector, Ref* target, float interval, bool paused)
    {
        schedule(selector, target, interval, REPEAT_FOREVER, 0, paused);
    }
    void unschedule(Selector selector, Ref* target);

    void unscheduleAllForTarget(void* target);
    void forget(void* target);   // which dies: its address may soon be that of another one
    void unscheduleAllWithMinPriority(int minPriority);
    void unscheduleAll() { unscheduleAllWithMinPriority(PRIORITY_SYSTEM); }
    void pauseTarget(void* target) { setPaused(target, true); }
    void resumeTarget(void* target) { setPaused(target, false); }

    /// Calls a function at intervals, without a target. Answers the id that ends it.
    unsigned scheduleScriptFunc(std::function<void(float)> function, float interval, bool paused);
    void unscheduleScriptEntry(unsigned entryId);

    /// For what other threads bring, however much that is. Each update calls `next` once, and again until it answers false
    /// or some milliseconds are over. All who deliver share these, and take turns.
    void startDelivery(void* target, std::function<bool()> next);
    void endDelivery(void* target);

    /// The one function here that any thread may call: runs it at the end of the next update.
    void performFunctionInMainThread(std::function<void()> function);

    float getTimeScale() const { return _timeScale; }
    void setTimeScale(float timeScale) { _timeScale = timeScale; }
    double getAccumulatedTime() const { return _accumulatedTime; }
    void resetAccumulatedTime() { _accumulatedTime = 0; }

private:
    /// What one object does at every update.
    struct FrameCallback {
        void* target;
        int priority;
        bool paused;
        bool removed;
        std::function<void(float)> call;
    };
    /// The timers of one object, as long as it has any.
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

    // An update walks these by index. What is unscheduled stays in its place until the update ends.
    std::vector<std::unique_ptr<FrameCallback>> _frameCallbacks;   // in the order of their priorities
    std::vector<std::unique_ptr<TimerList>> _timerLists;
    std::unordered_map<void*, FrameCallback*> _callbackByTarget;
    std::unordered_map<void*, TimerList*> _timersByTarget;
    std::vector<RefPtr<TimerFunction>> _scriptTimers;
    unsigned _lastScriptTimer = 0;

    std::vector<std::shared_ptr<Delivery>> _deliveries;   // shared with the call: it may end its own

    bool _updating = false;
    bool _hasFinished = false;
    std::size_t _nextCallback = 0;
    const TimerList* _runningList = nullptr;
    std::ptrdiff_t _runningTimer = 0;

    std::mutex _performMutex;
    std::vector<std::function<void()>> _functionsToPerform, _performing;   // two, so that both keep their room
    std::atomic<bool> _hasFunctionsToPerform = false;
};

}
