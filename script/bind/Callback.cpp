#include "script/bind/Callback.h"

#include "engine/base/Log.h"

#include <algorithm>

namespace script {
namespace {

constexpr const char* errorHandler = "__G__TRACKBACK__";

/// The message of an error, which can be any Lua value.
std::string messageAt(lua_State* L, int at)
{
    const char* message = lua_tostring(L, at);
    if (!message && luaL_callmeta(L, at, "__tostring")) message = lua_tostring(L, -1);
    return message ? message : luaL_typename(L, at);
}

/// The calls that led here, as " [file:line in function, ...]".
std::string trace(lua_State* L)
{
    constexpr int longest = 20;
    std::string text;
    lua_Debug call;
    for (int level = 1; level <= longest && lua_getstack(L, level, &call); ++level) {
        lua_getinfo(L, "Sln", &call);
        if (call.currentline <= 0) continue;   // a function that isn't written in Lua
        text += text.empty() ? " [" : ", ";
        text += call.short_src + (":" + std::to_string(call.currentline));
        if (call.name) text += std::string(" in ") + call.name;
    }
    return text.empty() ? text : text + "]";
}

/// Passes the error to the scripts' own handler. If there is none, logs it in one line.
int onError(lua_State* L)
{
    pushGlobal(L, errorHandler);
    lua_pushvalue(L, 1);
    const bool hasHandler = lua_isfunction(L, -2);
    if (hasHandler && !lua_pcall(L, 1, 1, 0)) return 1;
    std::string line = messageAt(L, 1) + trace(L);
    if (hasHandler) line += std::string(", and then in ") + errorHandler + ": " + messageAt(L, 2);
    std::replace_if(
        line.begin(), line.end(), [](char c) { return c == '\n' || c == '\t'; }, ' ');
    if (!isRepeated(line)) cc::log("%s", line.c_str());
    return 1;
}

/// Pushes the table of stored functions, which is created at its first use.
void pushFunctions(lua_State* L)
{
    static const int functions = [L] {
        lua_newtable(L);
        return luaL_ref(L, LUA_REGISTRYINDEX);
    }();
    lua_rawgeti(L, LUA_REGISTRYINDEX, functions);
}

}

void pushGlobal(lua_State* L, const char* name)
{
    lua_pushstring(L, name);
    lua_rawget(L, LUA_GLOBALSINDEX);   // scripts may guard their globals with a metatable that raises errors
}

int pushMessageHandler(lua_State* L)
{
    static const int handler = [L] {   // created once, because each push of a C function allocates memory
        lua_pushcfunction(L, onError);
        return luaL_ref(L, LUA_REGISTRYINDEX);
    }();
    lua_checkstack(L, LUA_MINSTACK);
    lua_rawgeti(L, LUA_REGISTRYINDEX, handler);
    return lua_gettop(L);
}

bool callProtected(lua_State* L, int arguments, int handler)
{
    // A function that calls itself through the engine would use up the stack of C++. If it calls itself twice, there
    // would still be 2^200 calls. So after many refused calls, all others are refused, too, until the outermost call has
    // returned. A function that calls itself once causes only a few refused calls, and its other calls still work.
    constexpr int deepest = 200, mostRefused = 1000;
    static int depth = 0, refused;
    if (depth == 0) refused = 0;
    if (depth == deepest || refused >= mostRefused) {
        if (refused++ == 0) report("stack overflow: the engine and scripts call each other without end");
        return false;
    }
    ++depth;
    const int error = lua_pcall(L, arguments, LUA_MULTRET, handler);
    --depth;
    // Lua doesn't call the handler for these errors.
    if (error == LUA_ERRERR || error == LUA_ERRMEM) cc::log("%s", lua_tostring(L, -1));
    return !error;
}

Call::Call(const char* global) : _lua{mainState()}, _bottom(pushMessageHandler(_lua.state))
{
    pushGlobal(_lua.state, global);
    _isFunction = lua_isfunction(_lua.state, -1);
}

Call::Call(int function) : _lua{mainState()}, _bottom(pushMessageHandler(_lua.state))
{
    pushFunctions(_lua.state);
    lua_rawgeti(_lua.state, -1, function);
    lua_remove(_lua.state, -2);
    _isFunction = lua_isfunction(_lua.state, -1);
}

Call::~Call() { lua_settop(_lua.state, _bottom - 1); }

int Call::status() const
{
    const int at = _bottom + 1;
    return lua_type(_lua.state, at) == LUA_TNUMBER ? whole<int>(lua_tonumber(_lua.state, at))
                                                   : lua_isboolean(_lua.state, at) && lua_toboolean(_lua.state, at);
}

int keepFunction(lua_State* L, int at)
{
    if (!lua_isfunction(L, at)) return 0;
    pushFunctions(L);
    lua_pushvalue(L, at);
    const int number = luaL_ref(L, -2);   // reuses free numbers, because a table that only grows is often reallocated
    lua_pop(L, 1);
    return number;
}

int keepFunctionAgain(int number)
{
    lua_State* L = mainState();
    pushFunctions(L);
    lua_rawgeti(L, -1, number);
    int again = keepFunction(L, lua_gettop(L));
    lua_pop(L, 2);
    return again;
}

void dropFunction(int number)
{
    lua_State* L = mainState();
    pushFunctions(L);
    luaL_unref(L, -1, number);
    lua_pop(L, 1);
}

bool take(Lua& lua, int at, Callback& out)
{
    const int number = keepFunction(lua.state, at);
    lua.lacksFunction = !number;
    if (number)
        out._function = {new int(number), [](const int* function) {
                             dropFunction(*function);
                             delete function;
                         }};
    return true;
}

void report(const char* message)
{
    lua_State* L = mainState();
    lua_pushcfunction(L, onError);
    lua_pushstring(L, message);
    if (lua_pcall(L, 1, 0, 0)) lua_pop(L, 1);
}

}
