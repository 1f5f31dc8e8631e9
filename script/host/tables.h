// Helpers for types that are tables with named fields in Lua.
#pragma once

#include "script/bind/bind.h"

#include <algorithm>
#include <utility>

namespace script {

/// The name of a field, as a template argument.
template<std::size_t size> struct FieldName {
    consteval FieldName(const char (&name)[size]) { std::copy_n(name, size, text); }
    char text[size];
};

/// Pushes the name as a Lua string. The first call keeps that string, because lua_getfield would hash the text in each
/// call.
template<FieldName name> void pushName(lua_State* L)
{
    static const int string = (lua_pushstring(L, name.text), luaL_ref(L, LUA_REGISTRYINDEX));
    lua_rawgeti(L, LUA_REGISTRYINDEX, string);
}

/// Reads numbers from named fields. A field that is missing or not a number gives 0. Returns false for a list without
/// any of these fields.
template<FieldName... names, Number... T> bool takeNumbers(Lua& lua, int at, T&... fields)
{
    if (!lua_istable(lua.state, at)) return false;
    bool hasAny = false;
    const auto takeNamed = [&](auto& field) {   // its name is on top of the stack
        lua_gettable(lua.state, at);
        field = {};
        hasAny |= take(lua, -1, field) || !lua_isnil(lua.state, -1);
        lua_pop(lua.state, 1);
    };
    ((pushName<names>(lua.state), takeNamed(fields)), ...);
    return hasAny || lua_objlen(lua.state, at) == 0;
}

/// Reads one field. Returns false if it is nil or has another type.
template<class T> bool takeField(Lua& lua, int table, const char* name, T& out)
{
    lua_getfield(lua.state, table, name);
    T value{};
    const bool isTaken = !lua_isnil(lua.state, -1) && take(lua, lua_gettop(lua.state), value);
    if (isTaken) out = std::move(value);
    lua_pop(lua.state, 1);
    return isTaken;
}

inline void setFields(Lua&) {}
template<class T, class... Rest> void setFields(Lua& lua, const char* name, const T& value, const Rest&... rest)
{
    give(lua, value);
    lua_setfield(lua.state, -2, name);
    setFields(lua, rest...);
}

/// Pushes a table. The arguments are its field names and values in turn.
template<class... Fields> int giveTable(Lua& lua, const Fields&... fields)
{
    lua_createtable(lua.state, 0, sizeof...(fields) / 2);
    setFields(lua, fields...);
    return 1;
}

}
