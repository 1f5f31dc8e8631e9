#pragma once

#include "engine/base/Scheduler.h"

#include <condition_variable>
#include <deque>
#include <thread>

namespace cc {

/// Does slow jobs one after the other on a thread of its own, and leads each back to the main thread. When it is
/// destroyed, the running job is asked to stop and waited for, and the rest is dropped.
class JobQueue {
public:
    using Job = std::function<void(std::stop_token)>;

    explicit JobQueue(const char* label) : _label(label) {}   // of the thread, for debuggers
    ~JobQueue() { end(); }
    JobQueue(const JobQueue&) = delete;

    /// For a job that nobody waits for. It must not own objects: it dies on the thread.
    void run(Job job) { add(std::make_shared<Task>(std::move(job))); }
    /// `then` runs in an update of the scheduler after the job is done. Both die on the main thread: they may own objects.
    void run(Job job, std::function<void()> then, Scheduler* scheduler);
    /// For a running job of the second kind: runs the function in a later update, before the job's `then`.
    void post(std::function<void()> function);

    std::size_t size() const;   // of the jobs that run or wait
    void waitUntilIdle();
    void end();   // as if it were destroyed; the next job starts it anew

private:
    struct Task {
        Job job;
        std::function<void()> then{};
        RefPtr<Scheduler> scheduler{};
    };

    void add(std::shared_ptr<Task> task);
    void work(std::stop_token stop);
    void finish(const Task& task);

    const char* _label;
    std::vector<std::shared_ptr<Task>> _awaited;   // until their `then`; only the main thread touches it
    std::weak_ptr<Task> _running;                  // the thread's own

    mutable std::mutex _mutex;
    std::condition_variable_any _change;
    std::deque<std::shared_ptr<Task>> _waiting;   // the first stays, empty, while it runs
    std::jthread _thread;                         // starts with the first job
};

}
