#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace app {

/// Does one job after the other on a thread of its own. When it is destroyed, the job that runs is asked to stop and
/// those that wait are dropped.
class SerialQueue {
public:
    using Job = std::function<void(std::stop_token)>;
    static constexpr std::size_t mostJobs = 256;

    explicit SerialQueue(const char* label) : _label(label) {}

    bool add(Job job);   // false when it is full
    void waitUntilIdle();

private:
    void work(std::stop_token stop);

    const char* _label;   // of the thread, for debuggers
    std::mutex _mutex;
    std::condition_variable_any _change;
    std::deque<Job> _jobs;   // the first stays while it runs
    std::jthread _thread;    // starts with the first job
};

}
