#include "engine/base/JobQueue.h"

#include "engine/base/Log.h"

#include <pthread.h>

namespace cc {

void JobQueue::run(Job job, std::function<void()> then, Scheduler* scheduler)
{
    const auto task = std::make_shared<Task>(std::move(job), std::move(then), scheduler);
    _awaited.push_back(task);
    add(task);
}

void JobQueue::post(std::function<void()> function)
{
    Scheduler* const scheduler = _running.lock()->scheduler;
    scheduler->performFunctionInMainThread([task = _running, function = std::move(function)] {
        if (!task.expired()) function();   // a job that still exists has not been dropped, so its queue exists, too
    });
}

std::size_t JobQueue::size() const
{
    std::lock_guard lock(_mutex);
    return _waiting.size();
}

void JobQueue::waitUntilIdle()
{
    std::unique_lock lock(_mutex);
    _change.wait(lock, [this] { return _waiting.empty(); });
}

void JobQueue::end()
{
    if (_thread.joinable()) {
        _thread.request_stop();
        // Keep _thread joinable until the running job ends: if that adds another job, `add` must not start a second
        // thread.
        _thread.join();
    }
    _waiting.clear();
    // Empty the list before the jobs are destroyed, because their destructors may add new ones.
    const auto dropped = std::exchange(_awaited, {});
}

void JobQueue::add(std::shared_ptr<Task> task)
{
    std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(task));
    if (!_thread.joinable()) _thread = std::jthread([this](std::stop_token stop) { work(stop); });
    _change.notify_all();
}

void JobQueue::work(std::stop_token stop)
{
    pthread_setname_np(pthread_self(), _label);
    std::unique_lock lock(_mutex);
    while (_change.wait(lock, stop, [this] { return !_waiting.empty(); }) && !stop.stop_requested()) {
        auto task = std::move(_waiting.front());
        lock.unlock();
        _running = task;
        try {
            task->job(stop);
        } catch (const std::exception& exception) {
            log("exception = %s", exception.what());
        }
        Task* const awaited = task->then ? task.get() : nullptr;
        task = nullptr;   // before the main thread is notified, because the job must be destroyed there
        lock.lock();      // held until the job has left the queue, so that size() in `then` doesn't include it
        if (awaited) post([this, awaited] { finish(*awaited); });
        _waiting.pop_front();
        _change.notify_all();
    }
}

void JobQueue::finish(const Task& task)
{
    const auto found = std::ranges::find(_awaited, &task, &std::shared_ptr<Task>::get);
    const auto finished = std::move(*found);
    _awaited.erase(found);
    finished->then();
}

}
