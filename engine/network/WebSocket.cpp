#include "engine/network/WebSocket.h"

#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Shared.h"
#include "engine/network/WsThreadHelper.h"

#include <set>

namespace cc::network {

/// All sockets that have a connection. The connections end with the engine.
struct WebSocket::Connected : Shared<Connected> {
    ~Connected()
    {
        for (WebSocket* socket : sockets) socket->endThread();
    }
    static void remove(WebSocket* socket)
    {
        if (s_instance) s_instance->sockets.erase(socket);
    }

    std::set<WebSocket*> sockets;
};

WebSocket::WebSocket() = default;

WebSocket::~WebSocket() { close(); }

void WebSocket::init(Delegate& delegate, const std::string& url, const std::vector<std::string>& protocols)
{
    endThread();
    _delegate = &delegate;
    _thread = WsThreadHelper::start(url, protocols);
    _scheduler = Scheduler::getInstance();
    _scheduler->startDelivery(this, [this] { return deliverNext(); });
    Connected::getInstance()->sockets.insert(this);
}

void WebSocket::send(const std::string& text)
{
    if (getReadyState() == State::OPEN) _thread->send({text, false});
}

void WebSocket::send(const unsigned char* bytes, unsigned length)
{
    if (getReadyState() == State::OPEN) _thread->send({{bytes, bytes + length}, true});
}

void WebSocket::close()
{
    if (!_thread) return;
    endThread();
    _delegate->onClose(this);
}

WebSocket::State WebSocket::getReadyState() const { return _thread ? _thread->getState() : _stateWithoutThread; }

/// Delivers one event. The scheduler calls this once a frame, because a game may change its scene for an event, or look
/// only at the latest one, and would miss further events in the same frame. But after a hitch the game has to catch up.
/// So while many events are waiting, this returns true, and the scheduler calls it again in the same frame.
bool WebSocket::deliverNext()
{
    constexpr std::size_t mostWaiting = 10;
    using Kind = WsThreadHelper::Event::Kind;
    const auto event = _thread->takeEvent();
    if (!event) return false;
    const bool isLate = _thread->countEvents() > mostWaiting;   // before the delegate, which may destroy this socket
    switch (event->kind) {
    case Kind::OPENED: _delegate->onOpen(this); break;
    case Kind::MESSAGE: _delegate->onMessage(this, event->data); break;
    case Kind::CLOSED:
        if (!event->data.bytes.empty()) log("A WebSocket was closed: %s", event->data.bytes.c_str());
        endThread();
        _delegate->onClose(this);
        break;
    case Kind::FAILED:
        log("A WebSocket could not connect: %s", event->data.bytes.c_str());
        endThread();
        _stateWithoutThread = State::CLOSING;
        _delegate->onError(this, ErrorCode::CONNECTION_FAILURE);
        break;
    }
    return isLate;
}

void WebSocket::endThread()
{
    if (!_thread) return;
    _stateWithoutThread = State::CLOSED;
    _scheduler->endDelivery(this);
    _thread->leave();
    _thread = nullptr;
    Connected::remove(this);
}

}
