#include "engine/network/Worker.h"

#include "engine/base/Caches.h"
#include "engine/director/Director.h"

namespace cc::network {

void Worker::run(Job job, std::function<void()> then)
{
    if (!_thread.joinable()) {
        _thread = std::jthread([this](std::stop_token stop) { work(stop); });
        caches::onEnd([this] { end(); });
    }
    Task& task = _tasks[++_lastNumber];
    task = {_lastNumber, std::move(job), std::move(then), Director::getInstance()->getScheduler()};
    {
        std::lock_guard lock(_mutex);
        _waiting.push_back(&task);
    }
    _wakeUp.notify_one();
}

void Worker::post(std::function<void()> function)
{
    _running->scheduler->performFunctionInMainThread([this, number = _running->number, function = std::move(function)] {
        if (_tasks.contains(number)) function();
    });
}

void Worker::work(std::stop_token stop)
{
    std::unique_lock lock(_mutex);
    while (_wakeUp.wait(lock, stop, [this] { return !_waiting.empty(); }) && !stop.stop_requested()) {
        _running = _waiting.front();
        _waiting.pop_front();
        lock.unlock();
        _running->job(stop);
        post([this, number = _running->number] { _tasks.extract(number).mapped().then(); });
        lock.lock();
    }
}

void Worker::end()
{
    _thread = {};   // stops it and waits for it
    _waiting.clear();
    std::exchange(_tasks, {});   // first out of the map: what dies with a task may start another
}

}
