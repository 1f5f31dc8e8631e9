#include "app/SerialQueue.h"

#include "engine/base/Log.h"

#include <pthread.h>

namespace app {

bool SerialQueue::add(Job job)
{
    std::lock_guard lock(_mutex);
    if (_jobs.size() >= mostJobs) return false;
    _jobs.push_back(std::move(job));
    if (!_thread.joinable()) _thread = std::jthread([this](std::stop_token stop) { work(stop); });
    _change.notify_all();
    return true;
}

void SerialQueue::waitUntilIdle()
{
    std::unique_lock lock(_mutex);
    _change.wait(lock, [this] { return _jobs.empty(); });
}

void SerialQueue::work(std::stop_token stop)
{
    pthread_setname_np(pthread_self(), _label);
    std::unique_lock lock(_mutex);
    while (_change.wait(lock, stop, [this] { return !_jobs.empty(); }) && !stop.stop_requested()) {
        const Job job = std::move(_jobs.front());
        lock.unlock();
        try {
            job(stop);
        } catch (const std::exception& exception) {
            cc::log("exception = %s", exception.what());
        }
        lock.lock();
        _jobs.pop_front();
        _change.notify_all();
    }
}

}
