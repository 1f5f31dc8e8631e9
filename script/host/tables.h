// Helpers for types that are tables with named fields in Lua.
#pragma once

#include "script/bind/bind.h"

#include <initializer_list>
#include <utility>

namespace script {

/// Reads numbers from named fields. A field that is missing or not a number gives 0. Returns false for a list without
/// any of these fields.
template<class T> bool takeNumbers(Lua& lua, int at, std::initializer_list<std::pair<const char*, T*>> fields)
{
    if (!lua_istable(lua.state, at)) return false;
    bool hasAny = false;
    for (auto [name, field] : fields) {
        lua_getfield(lua.state, at, name);
        hasAny |= !lua_isnil(lua.state, -1);
        const double number = lua_tonumber(lua.state, -1);
        if constexpr (std::is_integral_v<T>) *field = whole<T>(number);
        else *field = T(number);
        lua_pop(lua.state, 1);
    }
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
