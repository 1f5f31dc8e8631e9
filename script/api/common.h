// What several lists use.
#pragma once

#include "engine/2d/node/Node.h"
#include "script/api/api.h"
#include "script/host/ScriptHandlerMgr.h"
#include "script/host/values.h"

namespace script {

template<class T> void setBlendFunc(T& self, GLenum source, GLenum destination)
{
    self.setBlendFunc({source, destination});
}

/// An argument that has to be a function.
struct OnlyFunction : Callback {};
inline bool take(Lua& lua, int at, OnlyFunction& out)
{
    return lua_isfunction(lua.state, at) && take(lua, at, static_cast<Callback&>(out));
}
template<> inline constexpr TypeName nameOf<OnlyFunction>{"function"};

using HandlerType = cc::ScriptHandlerMgr::HandlerType;
template<HandlerType type> void addHandler(cc::Node& self, const Callback& handler)
{
    cc::ScriptHandlerMgr::getInstance()->addObjectHandler(&self, handler, type);
}
template<HandlerType type> void removeHandler(cc::Node& self)
{
    cc::ScriptHandlerMgr::getInstance()->removeObjectHandler(&self, type);
}

/// A control has a type of handler for each bit of its events.
template<class Use> void forEachEvent(int events, Use use)
{
    for (int i = 0; i < cc::ScriptHandlerMgr::CONTROL_EVENTS; ++i)
        if (events & 1 << i) use(HandlerType(int(HandlerType::CONTROL_FIRST) + i));
}

}
