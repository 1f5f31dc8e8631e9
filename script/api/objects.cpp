// Functions for all objects. They return the class of an object, and manage the table of fields that scripts add to it.
#include "script/api/api.h"
#include "script/host/values.h"

#include <algorithm>

namespace script {
namespace {

/// Returns the same object, because Lua already knows its class. Returns nil for a destroyed object, which scripts use
/// as a test.
Object* cast(OrEmpty<Object*> object, OrEmpty<std::string> name) { return name.value == "CC" ? nullptr : object.value; }

struct Table {};   // a type name for docs/api

// These functions accept any number of arguments. `type` and `getPeer` use the last one.

int type(Lua& lua, const void*) { return give(lua, typeAt(lua.state, std::max(lua.count, 1))); }

int getPeer(Lua& lua, const void*)
{
    if (!pushPeer(lua.state, std::max(lua.count, 1))) lua_pushnil(lua.state);
    return 1;
}

int setPeerOfObject(Lua& lua, const void*)
{
    lua_State* L = lua.state;
    lua_settop(L, 2);
    if (lua_isuserdata(L, 1) && handle(L, 1) && (lua_istable(L, 2) || lua_isnil(L, 2))) setPeer(L);
    return 0;
}

/// Lets scripts use a table as an object in calls.
int inherit(Lua& lua, const void*)
{
    lua_settop(lua.state, 2);
    if (!lua_istable(lua.state, 1)) return 0;
    lua_pushliteral(lua.state, ".c_instance");
    lua_insert(lua.state, 2);
    lua_rawset(lua.state, 1);
    return 0;
}

/// Doesn't change any ownership, because objects are reference-counted. Only stores the state, and returns whether it
/// has changed.
template<bool isOwned> int setOwned(Lua& lua, const void*)
{
    Handle* object = lua_isuserdata(lua.state, 1) ? handle(lua.state, 1) : nullptr;
    const bool changes = object && object->isCalledOwned != isOwned;
    if (changes) object->isCalledOwned = isOwned;
    return give(lua, changes);
}

}

const Classes objects = {
    TABLE(tolua, {"cast", calls<cast>},
        {"type", Binding{.run = type, .overloads = overloadsOfMethod<std::string, Any>}},
        {"getpeer", Binding{.run = getPeer, .overloads = overloadsOfMethod<Table, Object*>}},
        {"setpeer", Binding{.run = setPeerOfObject, .overloads = overloadsOfMethod<void, Object*, Table>}},
        {"inherit", Binding{.run = inherit, .overloads = overloadsOfMethod<void, Table, Object*>}},
        {"takeownership", Binding{.run = setOwned<true>, .overloads = overloadsOfMethod<bool, Object*>}},
        {"releaseownership", Binding{.run = setOwned<false>, .overloads = overloadsOfMethod<bool, Object*>}}),
};

}
