#pragma once

#include "engine/base/Scheduler.h"

#include <condition_variable>
#include <deque>
#include <thread>

namespace cc {

/// Runs slow jobs one after another on a thread of its own. The destructor asks the running job to stop, waits for it,
/// and drops the other jobs.
class JobQueue {
public:
    using Job = std::function<void(std::stop_token)>;

    explicit JobQueue(const char* label) : _label(label) {}   // the thread's name, for debuggers
    ~JobQueue() { end(); }
    JobQueue(const JobQueue&) = delete;

    /// Runs a job without a callback. It must not own Ref objects, because it is destroyed on the job thread.
    void run(Job job) { add(std::make_shared<Task>(std::move(job))); }
    /// Runs a job, and then calls `then` on the main thread, in an update of the scheduler. Both functions are
    /// destroyed on the main thread, so they may own Ref objects.
    void run(Job job, std::function<void()> then, Scheduler* scheduler);
    /// Runs a function on the main thread, before the `then` of the running job. Only a job that has a `then` may call
    /// this.
    void post(std::function<void()> function);

    std::size_t size() const;   // the number of running and waiting jobs
    void waitUntilIdle();
    void end();   // like the destructor; the next job starts the thread again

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
    // The jobs whose `then` hasn't run yet. Only the main thread uses this list.
    std::vector<std::shared_ptr<Task>> _awaited;
    std::weak_ptr<Task> _running;   // only the job thread uses this

    mutable std::mutex _mutex;
    std::condition_variable_any _change;
    std::deque<std::shared_ptr<Task>> _waiting;   // the running job is still the first entry, but as a null pointer
    std::jthread _thread;                         // starts with the first job
};

}
