#pragma once

#include "engine/base/Scheduler.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <thread>

namespace cc::network {

/// Does slow jobs one after the other on a thread of its own, and leads each back to the main thread. When the engine
/// ends, the running job is asked to stop and the rest is dropped. The scheduler keeps pointers to a worker, so it must
/// never be destroyed.
class Worker {
public:
    using Job = std::function<void(std::stop_token)>;

    /// `then` runs in a frame after the job is done. Both are destroyed on the main thread: they may own objects.
    void run(Job job, std::function<void()> then);
    /// For the running job: runs the function in a later frame, before the job's `then`.
    void post(std::function<void()> function);

private:
    struct Task {
        unsigned number;
        Job job;
        std::function<void()> then;
        RefPtr<Scheduler> scheduler;
    };

    void work(std::stop_token stop);
    void end();

    std::map<unsigned, Task> _tasks;   // that are not finished; only the main thread changes this
    unsigned _lastNumber = 0;
    const Task* _running = nullptr;   // the thread's own

    std::mutex _mutex;
    std::condition_variable_any _wakeUp;
    std::deque<const Task*> _waiting;
    std::jthread _thread;
};

}
