#pragma once

#include "engine/base/Ref.h"

#include <memory>
#include <string>
#include <vector>

namespace cc {
class Scheduler;
}

namespace cc::network {

class WsThreadHelper;

/// A connection on which a game and a server send each other messages. It works in the background, and calls its
/// delegate for one event in each frame, or for more while over 10 events are waiting.
class WebSocket {
public:
    enum class State { CONNECTING, OPEN, CLOSING, CLOSED };   // after a failure to connect, the state stays CLOSING
    enum class ErrorCode { CONNECTION_FAILURE = 1 };

    /// A complete message.
    struct Data {
        std::string bytes;
        bool isBinary = false;
    };

    /// Its functions are called on the main thread, and may close or destroy the socket.
    class Delegate {
    public:
        virtual ~Delegate() = default;
        virtual void onOpen(WebSocket* socket) = 0;
        virtual void onMessage(WebSocket* socket, const Data& message) = 0;
        virtual void onClose(WebSocket* socket) = 0;
        virtual void onError(WebSocket* socket, ErrorCode error) = 0;   // it can't connect; no other function is called
    };

    WebSocket();
    virtual ~WebSocket();   // calls `close`

    /// Begins to connect to a "ws://" or "wss://" URL. The certificate of a "wss://" server is verified like that of an
    /// HttpTransfer. Without protocols, the socket offers "default-protocol".
    void init(Delegate& delegate, const std::string& url, const std::vector<std::string>& protocols = {});

    // These do nothing unless the socket is open.
    void send(const std::string& text);
    void send(const unsigned char* bytes, unsigned length);

    /// Reports the event "close" at once, and drops all events that are waiting. Does nothing after the event "close" or
    /// "error". Messages that were sent before still go out in the background.
    void close();
    State getReadyState() const;
    bool hasEnded() const { return !_thread; }   // the delegate won't be called any more

private:
    struct Connected;

    bool deliverNext();
    void endThread();

    Delegate* _delegate = nullptr;
    RefPtr<Scheduler> _scheduler;
    std::shared_ptr<WsThreadHelper> _thread;
    State _stateWithoutThread = State::CONNECTING;
};

}
