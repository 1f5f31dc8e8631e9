#pragma once

#include "engine/network/WebSocket.h"
#include "script/host/ScriptHandlerMgr.h"

namespace cc {

/// A WebSocket that calls the functions that a script has registered for its events.
class LuaWebSocket : public ScriptObject, public network::WebSocket, private network::WebSocket::Delegate {
public:
    enum class Event { OPEN, MESSAGE, CLOSE, ERROR };

    LuaWebSocket(const std::string& url, const std::vector<std::string>& protocols) { init(*this, url, protocols); }
    ~LuaWebSocket() override;   // closes the socket without calling a handler

    void sendString(const std::string& bytes);   // sends text, or binary data if there is a zero byte
    void registerScriptHandler(const script::Callback& handler, Event event);
    void unregisterScriptHandler(Event event);

private:
    void onOpen(WebSocket*) override { handlerOf(Event::OPEN)(""); }
    void onMessage(WebSocket*, const Data& message) override;
    void onClose(WebSocket*) override { reportLast(Event::CLOSE); }
    void onError(WebSocket*, ErrorCode) override { reportLast(Event::ERROR); }
    void reportLast(Event event);

    script::Callback handlerOf(Event event);
};

}
