#pragma once

#include "engine/network/Libraries.h"
#include "engine/network/WebSocket.h"

#include <libwebsockets.h>

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

namespace cc::network {

/// The thread that serves the connection of one WebSocket, with a queue in each direction.
class WsThreadHelper {
public:
    struct Event {
        enum class Kind { OPENED, MESSAGE, CLOSED, FAILED } kind;   // nothing follows the last two
        WebSocket::Data data = {};                                  // of a message, or else what went wrong
    };
    static constexpr std::size_t longestMessage = 16 << 20;   // a longer one from the server ends the connection

    WsThreadHelper(const std::string& url, const std::vector<std::string>& protocols);
    ~WsThreadHelper();   // sends what is waiting and takes its leave, as far as the server lets it do so quickly

    WebSocket::State getState() const { return _state; }
    void send(WebSocket::Data message);
    std::optional<Event> takeEvent();

private:
    // The rest runs on the thread.
    void run(const std::string& url, const std::vector<std::string>& protocols);
    void connect(const std::string& url, const std::vector<std::string>& protocols);
    static int onCallback(lws* connection, lws_callback_reasons reason, void* user, void* bytes, std::size_t size);
    bool handle(lws* connection, lws_callback_reasons reason, std::string_view bytes);   // false closes
    void wakeUp();
    bool receive(std::string_view piece);
    bool writeNext();
    void giveUpAfter(std::chrono::microseconds time);
    void report(Event event);
    void finish(std::string problem);

    Owned<lws_context, lws_context_destroy> _context;
    std::atomic<WebSocket::State> _state = WebSocket::State::CONNECTING;
    std::atomic<bool> _isLeaving = false;

    std::mutex _mutex;   // for the next three
    std::deque<WebSocket::Data> _outgoing;
    std::deque<Event> _events;
    std::size_t _backlog = 0;   // the memory that these events take

    lws* _connection = nullptr;   // while it is open
    std::string _incoming;        // what has come of the next message
    bool _isFinished = false;
    struct Deadline : lws_sorted_usec_list_t {
        WsThreadHelper* owner;
    } _deadline{{}, this};

    std::thread _thread;
};

}
