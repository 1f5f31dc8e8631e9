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

/// A connection on which a game and a server send each other messages. It is made and served in the background, and
/// tells its delegate of one event in each frame, or of more while many wait.
class WebSocket {
public:
    enum class State { CONNECTING, OPEN, CLOSING, CLOSED };   // one that could not be made stays CLOSING
    enum class ErrorCode { CONNECTION_FAILURE = 1 };

    /// A whole message.
    struct Data {
        std::string bytes;
        bool isBinary = false;
    };

    /// Is called on the main thread, and may close or destroy the socket.
    class Delegate {
    public:
        virtual ~Delegate() = default;
        virtual void onOpen(WebSocket* socket) = 0;
        virtual void onMessage(WebSocket* socket, const Data& message) = 0;
        virtual void onClose(WebSocket* socket) = 0;
        virtual void onError(WebSocket* socket, ErrorCode error) = 0;   // in place of all the others
    };

    WebSocket();
    virtual ~WebSocket();   // closes

    /// Begins to connect to a "ws://" or "wss://" URL, whose server is verified like that of an HttpTransfer. Without
    /// protocols it offers "default-protocol".
    void init(Delegate& delegate, const std::string& url, const std::vector<std::string>& protocols = {});

    // These do nothing unless the socket is open.
    void send(const std::string& text);
    void send(const unsigned char* bytes, unsigned length);

    /// Drops the events that are waiting, and lets the messages that are go out in the background. Calls onClose unless the
    /// connection had ended.
    void close();
    State getReadyState() const;
    bool hasEnded() const { return !_thread; }   // no event follows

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
