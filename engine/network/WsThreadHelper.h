#pragma once

#include "engine/network/WebSocket.h"
#include "engine/network/WsWorker.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>

namespace cc::network {

/// Serves the connection of one WebSocket on a thread of its own, with a queue in each direction. The thread may be stuck
/// in the look-up of a host, so nobody waits for it: it owns this as well, for as long as it runs.
class WsThreadHelper {
public:
    struct Event {
        enum class Kind { OPENED, MESSAGE, CLOSED, FAILED } kind;   // nothing follows the last two
        WebSocket::Data data = {};                                  // of a message, or else what went wrong
    };
    static constexpr std::size_t longestMessage = 16 << 20;   // a longer one from the server ends the connection

    static std::shared_ptr<WsThreadHelper> start(const std::string& url, const std::vector<std::string>& protocols);
    ~WsThreadHelper();

    WebSocket::State getState() const { return _state; }
    void send(WebSocket::Data message);
    std::optional<Event> takeEvent();
    std::size_t countEvents();
    void leave();   // comes last: in the background it sends what is waiting, and says goodbye

private:
    WsThreadHelper();

    // The rest runs on the thread.
    bool run(const std::string& url, const std::vector<std::string>& protocols);   // false if libwebsockets has failed
    void connect(const std::string& url, const std::vector<std::string>& protocols);
    static int onCallback(lws* connection, lws_callback_reasons reason, void* user, void* bytes, std::size_t size);
    bool handle(lws* connection, lws_callback_reasons reason, std::string_view bytes);   // false closes
    void wakeUp();
    bool receive(std::string_view piece);
    bool writeNext();
    void giveUpAfter(std::chrono::microseconds time);
    void report(Event event);
    void finish(std::string problem);

    std::shared_ptr<WsWorker> _worker;   // null if too many files are open
    std::atomic<WebSocket::State> _state = WebSocket::State::CONNECTING;
    std::atomic<bool> _isLeaving = false;
    bool _isAwaited = false;   // by the end of the process

    std::mutex _mutex;   // for the next three
    std::deque<WebSocket::Data> _outgoing;
    std::deque<Event> _events;
    std::size_t _backlog = 0;   // the memory that these events take

    lws_vhost* _vhost = nullptr;
    lws* _connection = nullptr;   // until the library has destroyed it
    std::string _incoming;        // what has come of the next message
    bool _isFinished = false;
    struct Deadline : lws_sorted_usec_list_t {
        WsThreadHelper* owner;
    } _deadline{{}, this};
};

}
