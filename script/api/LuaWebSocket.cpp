#include "script/api/LuaWebSocket.h"

#include "engine/base/Log.h"
#include "script/host/values.h"

namespace cc {
namespace {

ScriptHandlerMgr::HandlerType typeOf(LuaWebSocket::Event event)
{
    using Type = ScriptHandlerMgr::HandlerType;
    return Type(unsigned(Type::WEB_SOCKET_FIRST) + unsigned(event));
}

}

LuaWebSocket::~LuaWebSocket()
{
    const bool expectsMessages = getReadyState() <= State::OPEN && handlerOf(Event::MESSAGE);
    if (expectsMessages)
        log("A WebSocket was closed, because no variable holds it any more: keep it in a global variable");
    ScriptHandlerMgr::getInstance()->removeObjectAllHandlers(this);
    close();   // while the delegate still exists
}

void LuaWebSocket::sendString(const std::string& bytes)
{
    if (const State state = getReadyState(); state != State::OPEN)
        script::warn("WebSocket:sendString sends nothing " +
                     std::string(state == State::CONNECTING ? "before the socket is open" : "on a closed socket"));
    else if (bytes.find('\0') == bytes.npos) send(bytes);
    else send(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
}

void LuaWebSocket::registerScriptHandler(const script::Callback& handler, Event event)
{
    if (hasEnded()) return;   // the handler would never be called, and never be removed
    ScriptHandlerMgr::getInstance()->addObjectHandler(this, handler, typeOf(event));
}

void LuaWebSocket::unregisterScriptHandler(Event event)
{
    ScriptHandlerMgr::getInstance()->removeObjectHandler(this, typeOf(event));
}

void LuaWebSocket::onMessage(WebSocket*, const Data& message)
{
    const script::Callback handler = handlerOf(Event::MESSAGE);
    if (!message.isBinary) handler(message.bytes);
    else handler(std::span(reinterpret_cast<const std::uint8_t*>(message.bytes.data()), message.bytes.size()));
}

/// Reports the last event. Removes all handlers first, because a handler that refers to the socket would keep it
/// forever.
void LuaWebSocket::reportLast(Event event)
{
    const script::Callback handler = handlerOf(event);
    ScriptHandlerMgr::getInstance()->removeObjectAllHandlers(this);
    handler("");
}

script::Callback LuaWebSocket::handlerOf(Event event)
{
    return ScriptHandlerMgr::getInstance()->getObjectHandler(this, typeOf(event));
}

}
