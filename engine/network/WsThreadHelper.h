#pragma once

#include "engine/network/WebSocket.h"
#include "engine/network/WsWorker.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>

namespace cc::network {

/// Serves the connection of one WebSocket on the thread of a WsWorker, with a queue of messages in each direction.
/// Looking up a host can block the thread for long, so the main thread never waits for it. Instead, both threads own
/// this object.
class WsThreadHelper {
public:
    struct Event {
        enum class Kind { OPENED, MESSAGE, CLOSED, FAILED } kind;   // CLOSED or FAILED is always the last event
        WebSocket::Data data = {};                                  // the message, or the reason of CLOSED or FAILED
    };
    static constexpr std::size_t longestMessage = 16 << 20;   // bytes; a longer one ends the connection

    static std::shared_ptr<WsThreadHelper> start(const std::string& url, const std::vector<std::string>& protocols);
    ~WsThreadHelper();

    WebSocket::State getState() const { return _state; }
    void send(WebSocket::Data message);
    std::optional<Event> takeEvent();
    std::size_t countEvents();
    void leave();   // the last call: in the background, sends all waiting messages, and then closes the connection

private:
    WsThreadHelper();

    // These functions run on the thread, except for a `finish` before it starts.
    bool run(const std::string& url, const std::vector<std::string>& protocols);   // false if libwebsockets has failed
    void serve(const std::string& url, const std::vector<std::string>& protocols);   // until the connection has ended
    static int onCallback(lws* connection, lws_callback_reasons reason, void* user, void* bytes, std::size_t size);
    bool handle(lws* connection, lws_callback_reasons reason, std::string_view bytes);   // false closes
    void wakeUp();
    bool receive(std::string_view piece);
    bool writeNext();
    void report(Event event);
    void finish(std::string problem);

    std::shared_ptr<WsWorker> _worker;   // null if too many files are open
    std::atomic<WebSocket::State> _state = WebSocket::State::CONNECTING;
    std::atomic<bool> _isLeaving = false;
    bool _isAwaited = false;   // the process doesn't end before this object is destroyed

    std::mutex _mutex;   // guards _outgoing, _events and _backlog
    std::deque<WebSocket::Data> _outgoing;
    std::deque<Event> _events;
    std::size_t _backlog = 0;   // the size of _events in bytes
    std::condition_variable _hasRoom;

    lws_vhost* _vhost = nullptr;
    lws* _connection = nullptr;   // until the library has destroyed it
    std::string _incoming;        // the part of the next message that has arrived
    bool _isLastTry = false;      // `serve` has no other address to try if the connection fails
    bool _isFinished = false;
    struct Deadline : lws_sorted_usec_list_t {
        WsThreadHelper* owner;
    } _deadline{{}, this};
};

}
