#pragma once

#include "engine/network/Libraries.h"

#include <libwebsockets.h>

#include <functional>
#include <mutex>

namespace cc::network {

/// A thread with a context of libwebsockets. It serves one connection at a time, and then waits for the next one. If
/// each connection had a new context, the game would run out of file descriptors: since version 4.3.4, libwebsockets
/// doesn't close the eventfd of a destroyed context.
class WsWorker : public std::enable_shared_from_this<WsWorker> {
public:
    using Job = std::function<bool()>;   // returns false if libwebsockets has failed, which ends the worker

    static std::shared_ptr<WsWorker> take();   // an idle worker or a new one; null if too many files are open
    WsWorker();

    void run(Job job);   // starts the job on the worker's thread; afterwards, the worker is idle again
    void wakeUp();       // makes lws_service return; any thread may call it at any time

    lws_context* context() const { return _context.get(); }
    lws_context_creation_info newSettings();   // to be completed, for the context or one of its vhosts

private:
    static void work(std::shared_ptr<WsWorker> worker);

    std::mutex _mutex;   // guards _job, and _context against being destroyed during a call of wakeUp
    Job _job;
    bool _hasThread = false;
#if LWS_LIBRARY_VERSION_NUMBER >= 4003000
    lws_log_cx_t _log{};
#endif
    Owned<lws_context, lws_context_destroy> _context;
};

}
