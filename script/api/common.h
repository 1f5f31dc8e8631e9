// Helpers for several lists.
#pragma once

#include "engine/scene/event/EventListener.h"
#include "engine/scene/node/Node.h"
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

/// A function whose first argument is the value before the colon, which may be nil.
template<class Engine, class Self, class... A> constexpr Binding takingSelf(Engine, With<Self, A...>)
{
    using Result = decltype(Engine{}(std::declval<Self&>(), std::declval<A&>()...));
    constexpr auto runWithSelf = [](Lua& lua, const void*) {
        lua = {.state = lua.state, .count = lua.count + 1, .allowsNil = true};
        return run(lua, Engine{}, With<Self, A...>{});
    };
    return {runWithSelf, nullptr, nullptr, overloadsOfMethod<Result, A...>, std::is_pointer_v<Self>};
}

/// A method that does nothing when it is called on nil or on a destroyed object.
template<class T, class Engine, class... A> constexpr Binding onSelfOrNil(Engine, With<A...>)
{
    return takingSelf([](T* self, auto&... a) { self ? void(Engine{}(*self, a...)) : void(); }, with<T*, A...>);
}

/// A number of repetitions. A negative number means never, although it stands for "forever" in other places.
struct Times {
    unsigned number;
    operator unsigned() const { return number; }
};
inline bool take(Lua& lua, int at, Times& out)
{
    if (lua_tonumber(lua.state, at) < 0)
        warn("A negative number of times means never: use cc.RepeatForever to repeat without end");
    return script::take(lua, at, out.number);
}
template<> inline constexpr TypeName nameOf<Times>{"number"};

/// A mask of 32 bits. Scripts can write all bits as -1, as the functions of `bit` do, or as 0xffffffff.
struct Bitmask {
    int bits;
    operator int() const { return bits; }
};
inline bool take(Lua& lua, int at, Bitmask& mask)
{
    double number;
    if (!script::take(lua, at, number)) return false;
    mask.bits = int(whole<long long>(number));
    return true;
}
template<> inline constexpr TypeName nameOf<Bitmask>{"number"};

using HandlerType = cc::ScriptHandlerMgr::HandlerType;
template<> inline constexpr TypeName nameOf<HandlerType>{"number"};   // EventOf lists the values for each listener
template<HandlerType type> void addHandler(cc::Node& self, const Callback& handler)
{
    cc::ScriptHandlerMgr::getInstance()->addObjectHandler(&self, handler, type);
}
template<HandlerType type> void removeHandler(cc::Node& self)
{
    cc::ScriptHandlerMgr::getInstance()->removeObjectHandler(&self, type);
}

/// The number of a handler type. `names` lists the valid numbers for the log and docs/api.
template<const char* names> struct EventOf {
    int number;
};
template<const char* names> bool take(Lua& lua, int at, EventOf<names>& event)
{
    return script::take(lua, at, event.number);
}
template<const char* names> inline constexpr TypeName nameOf<EventOf<names>>{.name = "number", .values = names};

/// Called when a script has handled an event. An overload for the arguments of an event can log an unexpected result.
void checkResult(const Call&, const auto&...) {}

/// Connects the callbacks of an event listener with the handlers of scripts. `slots` are the callbacks; their handler
/// types have consecutive numbers, beginning with `first`. Each event looks up its handler in the ScriptHandlerMgr,
/// because scripts may replace or remove it.
template<class Listener, const char* names, HandlerType first, auto... slots> struct ListenerHandlers {
    static_assert(10 * (names[0] - '0') + names[1] - '0' == int(first), "the names begin with another number");

    static void set(Listener& self, const Callback& handler, EventOf<names> event)
    {
        constexpr int end = int(first) + int(sizeof...(slots));
        if (event.number < int(first) || event.number >= end)
            warn("the listener has no event " + std::to_string(event.number) + ", only " + names);
        forEachSlot([&](auto slot, HandlerType type) {
            if (event.number == int(type)) connect(self, handler, slot, type);
        });
    }
    static cc::EventListener* clone(Listener& self)
    {
        auto* copy = static_cast<Listener*>(self.clone());
        forEachSlot([&](auto slot, HandlerType type) {
            if (self.*slot) connect(*copy, handlerOf(self, type), slot, type);
        });
        return copy;
    }

private:
    template<class Use> static void forEachSlot(Use use)
    {
        int type = int(first);
        (use(slots, HandlerType(type++)), ...);
    }
    static Callback handlerOf(Listener& self, HandlerType type)
    {
        return cc::ScriptHandlerMgr::getInstance()->getObjectHandler(&self, type);
    }
    template<class Slot> static void connect(Listener& self, const Callback& handler, Slot slot, HandlerType type)
    {
        cc::ScriptHandlerMgr::getInstance()->addObjectHandler(&self, handler, type);
        self.*slot = [&self, type](auto&&... a) {
            Call call(handlerOf(self, type).number());
            if (!call.run(toLua(a)...)) return false;
            checkResult(call, a...);
            return call.status() != 0;
        };
    }
    template<class T> static const T& toLua(const T& value) { return value; }
    template<std::derived_from<Object> T> static const T* toLua(const T& object) { return &object; }
};

}
