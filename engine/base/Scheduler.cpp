#include "engine/base/Scheduler.h"

#include <algorithm>
#include <chrono>

namespace cc {

void Timer::setupTimerWithInterval(float seconds, unsigned repeat, float delay)
{
    _elapsed = -1;
    _interval = seconds;
    _delay = delay;
    _useDelay = delay > 0;
    _repeat = repeat;
    _runForever = repeat == REPEAT_FOREVER;
}

void Timer::update(float dt)
{
    if (_elapsed < 0) {
        _elapsed = 0;
        _timesExecuted = 0;
        return;
    }
    _elapsed += dt;
    if (_elapsed < (_useDelay ? _delay : _interval)) return;

    // Cancel before the last call, because that may schedule the same function again.
    if (!_runForever && _timesExecuted++ >= _repeat) cancel();
    trigger();
    _elapsed = _useDelay ? _elapsed - _delay : 0;
    _useDelay = false;
}

void TimerTargetSelector::cancel() { _scheduler->unschedule(_selector, _target); }

Scheduler::Scheduler()
{
    _scriptTimers.reserve(20);
    _functionsToPerform.reserve(30);
    _performing.reserve(30);
}

Scheduler::~Scheduler() = default;

void Scheduler::update(float dt, float loading)
{
    dt *= _timeScale;
    _accumulatedTime += dt;

    runDeliveries();
    _updating = true;
    runFrameCallbacks(dt);
    runTimers(dt);
    removeFinished();
    _updating = false;

    runScriptTimers(dt + loading * _timeScale);
    runPostedFunctions();
}

void Scheduler::schedulePerFrame(const std::function<void(float)>& callback, void* target, int priority, bool paused)
{
    FrameCallback*& registered = _callbackByTarget[target];
    if (registered) {
        if (!registered->removed) return;
        // Registered again within one update: keep its position, or it could be called twice.
        registered->removed = false;
        registered->paused = paused;
        registered->call = callback;
        return;
    }

    const auto position = std::ranges::upper_bound(_frameCallbacks, priority, {}, &FrameCallback::priority);
    const std::size_t index = position - _frameCallbacks.begin();
    auto added = std::make_unique<FrameCallback>(target, priority, paused, false, callback);
    registered = _frameCallbacks.insert(position, std::move(added))->get();

    // A callback that is registered during an update still runs in it if its turn is yet to come. But it waits for the
    // next update if it directly follows the callback that registers it: otherwise objects that each create the next
    // one would block the game forever.
    if (index < _nextCallback ||
        (index == _nextCallback && index > 0 && _frameCallbacks[index - 1]->priority == priority))
        ++_nextCallback;
}

void Scheduler::unscheduleUpdate(void* target)
{
    const auto found = _callbackByTarget.find(target);
    if (found == _callbackByTarget.end()) return;
    found->second->removed = _hasFinished = true;
    if (!_updating) _callbackByTarget.erase(found);
}

void Scheduler::schedule(Selector selector, Ref* target, float interval, unsigned repeat, float delay, bool paused)
{
    if (!selector || !target) return;
    TimerList*& list = _timersByTarget[target];
    if (!list) list = _timerLists.emplace_back(std::make_unique<TimerList>(target, paused)).get();

    const auto found = std::ranges::find(list->timers, selector, &TimerTargetSelector::getSelector);
    if (found != list->timers.end()) {
        (*found)->setInterval(interval);
        return;
    }
    auto timer = makeRef<TimerTargetSelector>(this, selector, target);
    timer->setupTimerWithInterval(interval, repeat, delay);
    list->timers.push_back(std::move(timer));
}

void Scheduler::unschedule(Selector selector, Ref* target)
{
    const auto list = _timersByTarget.find(target);
    if (list == _timersByTarget.end()) return;
    auto& timers = list->second->timers;
    const auto found = std::ranges::find(timers, selector, &TimerTargetSelector::getSelector);
    if (found == timers.end()) return;

    if (list->second == _runningList && found - timers.begin() <= _runningTimer) --_runningTimer;
    timers.erase(found);
    if (timers.empty()) {
        _hasFinished = true;
        _timersByTarget.erase(list);
    }
}

void Scheduler::unscheduleAllForTarget(void* target)
{
    if (const auto list = _timersByTarget.find(target); list != _timersByTarget.end()) {
        list->second->timers.clear();
        _hasFinished = true;
        _timersByTarget.erase(list);
    }
    unscheduleUpdate(target);
}

void Scheduler::forget(void* target)
{
    unscheduleAllForTarget(target);
    _callbackByTarget.erase(target);
}

void Scheduler::unscheduleAllWithMinPriority(int minPriority)
{
    while (!_timersByTarget.empty()) unscheduleAllForTarget(_timersByTarget.begin()->first);
    for (auto& callback : _frameCallbacks)
        if (!callback->removed && callback->priority >= minPriority) unscheduleUpdate(callback->target);
    for (auto& timer : _scriptTimers) timer->cancel();
}

unsigned Scheduler::scheduleScriptFunc(std::function<void(float)> function, float interval, bool paused)
{
    _scriptTimers.push_back(makeRef<TimerFunction>(++_lastScriptTimer, std::move(function), interval, paused));
    return _lastScriptTimer;
}

void Scheduler::unscheduleScriptEntry(unsigned entryId)
{
    const auto timer = std::ranges::lower_bound(_scriptTimers, entryId, {}, &TimerFunction::getId);
    if (timer != _scriptTimers.end() && (*timer)->getId() == entryId) (*timer)->cancel();
}

void Scheduler::startDelivery(void* target, std::function<bool()> next)
{
    _deliveries.push_back(std::make_shared<Delivery>(target, std::move(next)));
}

void Scheduler::endDelivery(void* target)
{
    std::erase_if(_deliveries, [=](const auto& delivery) { return delivery->target == target; });
}

void Scheduler::performFunctionInMainThread(std::function<void()> function)
{
    std::lock_guard lock(_performMutex);
    _functionsToPerform.push_back(std::move(function));
    _hasFunctionsToPerform = true;
}

void Scheduler::setPaused(void* target, bool paused)
{
    if (const auto list = _timersByTarget.find(target); list != _timersByTarget.end()) list->second->paused = paused;
    if (const auto callback = _callbackByTarget.find(target); callback != _callbackByTarget.end())
        callback->second->paused = paused;
}

void Scheduler::runDeliveries()
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(4);   // short enough not to delay a frame visibly
    for (const auto& delivery : _deliveries) delivery->hasMore = true;
    bool hasMore;
    do {
        hasMore = false;
        // Iterate backwards, so that no delivery loses its turn when another one ends. New deliveries start in the next
        // round.
        for (std::size_t left = _deliveries.size(); left > 0; left = std::min(left - 1, _deliveries.size())) {
            const auto delivery = _deliveries[left - 1];
            if (!delivery->hasMore) continue;
            delivery->hasMore = delivery->next();
            hasMore |= delivery->hasMore;
        }
    } while (hasMore && Clock::now() < end);
}

void Scheduler::runFrameCallbacks(float dt)
{
    while (_nextCallback < _frameCallbacks.size()) {
        FrameCallback& callback = *_frameCallbacks[_nextCallback++];
        if (callback.paused || callback.removed) continue;
        // Taken out during the call, because the callback may register another one for the same target.
        auto call = std::exchange(callback.call, nullptr);
        call(dt);
        if (!callback.call) callback.call = std::move(call);
    }
    _nextCallback = 0;
}

void Scheduler::runTimers(float dt)
{
    for (std::size_t i = 0; i < _timerLists.size(); ++i) {   // a timer may add lists
        const TimerList& list = *_timerLists[i];
        _runningList = &list;
        for (_runningTimer = 0; _runningTimer < std::ssize(list.timers) && !list.paused; ++_runningTimer) {
            const RefPtr timer = list.timers[_runningTimer];   // a timer may unschedule itself
            timer->update(dt);
        }
    }
    _runningList = nullptr;
}

void Scheduler::removeFinished()
{
    if (!_hasFinished) return;
    _hasFinished = false;
    std::erase_if(_frameCallbacks, [this](const auto& callback) {
        if (!callback->removed) return false;
        const auto registered = _callbackByTarget.find(callback->target);
        if (registered != _callbackByTarget.end() && registered->second == callback.get())
            _callbackByTarget.erase(registered);
        return true;
    });
    std::erase_if(_timerLists, [](const auto& list) { return list->timers.empty(); });
}

void Scheduler::runScriptTimers(float dt)
{
    std::erase_if(_scriptTimers, [](const auto& timer) { return timer->isCancelled(); });
    for (std::size_t i = _scriptTimers.size(); i-- > 0;) {   // the newest first; a timer may add others
        TimerFunction& timer = *_scriptTimers[i];
        if (!timer.isCancelled() && !timer.isPaused()) timer.update(dt);
    }
}

void Scheduler::runPostedFunctions()
{
    if (!_hasFunctionsToPerform) return;
    {
        std::lock_guard lock(_performMutex);
        _performing.swap(_functionsToPerform);
        _hasFunctionsToPerform = false;
    }
    for (auto& function : _performing) function();
    _performing.clear();
}

}
