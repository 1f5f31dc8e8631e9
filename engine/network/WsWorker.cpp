#include "engine/network/WsWorker.h"

#include "engine/base/Permanent.h"

#include <thread>
#include <utility>
#include <vector>

namespace cc::network {
namespace {

/// The workers that no connection uses.
struct Pool : Permanent<Pool> {
    std::mutex mutex;
    std::vector<std::shared_ptr<WsWorker>> idle;
};

}

std::shared_ptr<WsWorker> WsWorker::take()
{
    Pool& pool = *Pool::getInstance();
    std::lock_guard lock(pool.mutex);
    if (pool.idle.empty()) {
        auto worker = std::make_shared<WsWorker>();
        return worker->context() ? worker : nullptr;
    }
    auto worker = std::move(pool.idle.back());
    pool.idle.pop_back();
    return worker;
}

WsWorker::WsWorker()
{
    startLibraries();
    lws_context_creation_info settings = newSettings();
    settings.options = LWS_SERVER_OPTION_EXPLICIT_VHOSTS;
    settings.gid = settings.uid = -1;
    settings.fd_limit_per_thread = 8;
    settings.timeout_secs = 30;
    _context.reset(lws_create_context(&settings));
}

void WsWorker::run(Job job)
{
    {
        std::lock_guard lock(_mutex);
        _job = std::move(job);
    }
    if (_hasThread) return wakeUp();
    _hasThread = true;
    std::thread(work, shared_from_this()).detach();
}

void WsWorker::wakeUp()
{
    std::lock_guard lock(_mutex);
    if (_context) lws_cancel_service(_context.get());
}

lws_context_creation_info WsWorker::newSettings()
{
    lws_context_creation_info settings{};
#if LWS_LIBRARY_VERSION_NUMBER >= 4003000
    settings.log_cx = &_log;   // the default log isn't thread-safe: it miscounts its users and aborts
#endif
    return settings;
}

void WsWorker::work(std::shared_ptr<WsWorker> worker)
{
    Pool& pool = *Pool::getInstance();
    for (;;) {
        std::unique_lock lock(worker->_mutex);
        Job job = std::exchange(worker->_job, nullptr);
        lock.unlock();
        if (!job) {
            // An idle context needs service, too. It has a table of network routes, and can't connect if that is
            // outdated.
            if (lws_service(worker->context(), 0) >= 0) continue;
            std::lock_guard idleLock(pool.mutex);
            if (std::erase(pool.idle, worker) > 0) return;   // otherwise, the worker was taken and gets a job soon
        } else if (job()) {
            job = nullptr;
            std::lock_guard idleLock(pool.mutex);
            pool.idle.push_back(worker);
        } else {
            lock.lock();
            // This closes the connection, whose last callback needs an object that the job owns. So the job must still
            // exist here.
            worker->_context = nullptr;
            return;
        }
    }
}

}
