#include "script/host/LuaStack.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "script/api/api.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

#include <sys/resource.h>

extern "C" {
int luaopen_cjson(lua_State*);
int luaopen_socket_core(lua_State*);
int luaopen_mime_core(lua_State*);
}

namespace cc {
namespace {

/// Raises the limit of the C++ stack. Lua limits the depth of recursion only by the size of its own stack, but
/// recursion through string.gsub also needs 60 MB of the C++ stack. Some processes have only 120 MB of free addresses
/// there.
void growStack()
{
    constexpr rlim_t enough = 100 << 20;
    rlimit limit{};
    getrlimit(RLIMIT_STACK, &limit);
    limit.rlim_cur = std::min(std::max(limit.rlim_cur, enough), limit.rlim_max);
    setrlimit(RLIMIT_STACK, &limit);
}

/// Replaces a function that resumes a coroutine. Each coroutine has its own Lua stack. Without this limit, coroutines
/// that start each other would therefore overflow the C++ stack.
int resumeWithinLimit(lua_State* L)
{
    static int depth = 0;
    constexpr int deepest = 200;
    if (depth == deepest) return luaL_error(L, "stack overflow: coroutines start each other without end");
    const struct Level {
        Level() { ++depth; }
        ~Level() { --depth; }   // after an error too
    } level;
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    return lua_gettop(L);
}

int wrapWithinLimit(lua_State* L)
{
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, 1);
    lua_pushcclosure(L, resumeWithinLimit, 1);
    return 1;
}

void limitCoroutines(lua_State* L)
{
    lua_getglobal(L, "coroutine");
    for (auto [name, function] : std::initializer_list<std::pair<const char*, lua_CFunction>>{
             {"resume", resumeWithinLimit}, {"wrap", wrapWithinLimit}}) {
        lua_getfield(L, -1, name);
        lua_pushcclosure(L, function, 1);
        lua_setfield(L, -2, name);
    }
    lua_pop(L, 1);
}

/// Whether this LuaJIT is older than 5 November 2023. The version contains its time in seconds since 1970; before
/// August 2023, it has none.
bool isOldLuaJIT(lua_State* L)
{
    lua_getglobal(L, "jit");
    lua_getfield(L, -1, "version");
    const std::string version = lua_tostring(L, -1);
    lua_pop(L, 2);
    long time = 0;
    std::sscanf(version.c_str(), "LuaJIT 2.1.%ld", &time);
    return time < 1699142400;
}

/// Replaces `collectgarbage` for a collector that runs each cycle as a whole, when the memory has doubled. Scripts
/// can't tune it. A step counts like new memory of its size, and a restart counts like a step, because a game may call
/// them in every frame.
int collectInWholeCycles(lua_State* L)
{
    // In kilobytes: the used memory after the last cycle that a step has run, and the size of all steps since then.
    static int kept = 0, asked = 0;
    const std::string_view option = luaL_optstring(L, 1, "collect");
    if (option == "setpause" || option == "setstepmul") return lua_pushinteger(L, 200), 1;   // the default values

    if (option == "step" || option == "restart") {
        const int used = lua_gc(L, LUA_GCCOUNT, 0);
        kept = std::min(kept, used);
        asked += 1 + std::clamp(luaL_optint(L, 2, 0), 0, used);
        const bool isDue = used + asked >= 2 * kept;
        if (isDue) {
            lua_gc(L, LUA_GCSTEP, 0);
            kept = lua_gc(L, LUA_GCCOUNT, 0);
            asked = 0;
        } else if (!lua_gc(L, LUA_GCISRUNNING, 0)) {   // a step also ends a stop
            lua_gc(L, LUA_GCRESTART, -1);   // the next cycle starts when the memory has doubled, not immediately
        }
        if (option == "step") lua_pushboolean(L, isDue);
        else lua_pushinteger(L, 0);
        return 1;
    }
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, 1);
    return 1;
}

/// Old versions of LuaJIT compile an assignment to an upvalue without a write barrier. If the garbage collector is
/// marking at that time, it then frees the new value.
void keepAssignments(lua_State* L)
{
    lua_gc(L, LUA_GCSETSTEPMUL, 0);   // each step is a whole cycle
    lua_getglobal(L, "collectgarbage");
    lua_pushcclosure(L, collectInWholeCycles, 1);
    lua_setglobal(L, "collectgarbage");
}

void runCode(lua_State* L, const char* code)
{
    luaL_loadstring(L, code);
    lua_call(L, 0, 0);
}

/// Switches off two optimisations of old versions of LuaJIT. With `fwd`, a compiled loop doesn't see that a list gets
/// longer or shorter under another name. With `fuse`, `next` overwrites the key that it returned before.
void disableFaultyOptimisations(lua_State* L)
{
    runCode(L, R"lua(
        local start = jit.opt.start
        function jit.opt.start(...)
            local isValid, message = pcall(start, ...)
            start('-fwd', '-fuse')
            if not isValid then error(message, 2) end
        end
        jit.opt.start()
    )lua");
}

lua_CFunction originalTraceback;

/// When a compiled function overflows the stack, old versions of LuaJIT lose its position, and report line 0. They
/// crash if `debug.traceback` then looks there for the name of the error handler. So the text leaves the handler out.
int traceback(lua_State* L)
{
    lua_Debug call;
    const bool showsThisStack = lua_isnoneornil(L, 1) || lua_isstring(L, 1);   // otherwise a coroutine, or only a value
    const bool mayHaveOverflowed = showsThisStack && lua_getstack(L, 200, &call);
    for (int level = 1; mayHaveOverflowed && level < 20; ++level) {
        lua_getstack(L, level, &call);
        lua_getinfo(L, "Sl", &call);
        const bool hasNoLines = std::string_view(call.short_src) == "[C]";   // also functions of the binding in Lua
        if (call.currentline != 0 || hasNoLines) continue;
        luaL_traceback(L, L, lua_tostring(L, 1), level);
        return 1;
    }
    return originalTraceback(L);
}

void protectTraceback(lua_State* L)
{
    lua_getglobal(L, "debug");
    lua_getfield(L, -1, "traceback");
    originalTraceback = lua_tocfunction(L, -1);
    lua_pushcfunction(L, traceback);
    lua_setfield(L, -3, "traceback");
    lua_pop(L, 2);
}

int loadBuffer(lua_State* L, std::string_view code, const std::string& name)
{
    const int error = luaL_loadbuffer(L, code.data(), code.size(), name.c_str());
    const auto isBinary = [](unsigned char c) { return c < ' ' && !std::isspace(c); };
    if (error && std::ranges::any_of(code, isBinary)) {
        lua_pushfstring(L, "%s (is it damaged, or encrypted with another signature?)", lua_tostring(L, -1));
        lua_remove(L, -2);
    }
    return error;
}

std::string fileOf(std::string module)
{
    std::ranges::replace(module, '.', '/');
    return module + ".lua";
}

/// Finds a module in package.preload. `require` searches there first, so its error begins with the message of this
/// search. If the name of the module only lacks "src.", the message says so.
int loadPreloaded(lua_State* L)
{
    lua_pushvalue(L, lua_upvalueindex(1));   // Lua's own search
    lua_pushvalue(L, 1);
    lua_call(L, 1, 1);
    if (!lua_isstring(L, -1)) return 1;
    const char* module = lua_tostring(L, 1);
    const auto exists = [](const std::string& file) { return FileUtils::getInstance()->isFileExist(file); };
    if (!exists(fileOf(module)) && exists("src/" + fileOf(module)))
        lua_pushfstring(L, "\n\tit is in src: write require 'src.%s'%s", module, lua_tostring(L, -1));
    return 1;
}

/// Finds a module for `require` among the game's files.
int loadModule(lua_State* L)
{
    const std::string file = fileOf(luaL_checkstring(L, 1));
    if (!FileUtils::getInstance()->isFileExist(file)) {
        lua_pushfstring(L, "\n\tno file '%s' in the game", file.c_str());
        return 1;
    }
    const Data code = FileUtils::getInstance()->getDataFromFile(file);
    if (!code.getBytes()) return luaL_error(L, "%s can't be read", file.c_str());
    if (loadBuffer(L, code.text(), "@" + file)) return luaL_error(L, "%s", lua_tostring(L, -1));
    return 1;
}

/// Adds loadModule before Lua's own search for files, so that downloaded updates have priority.
void addLoaders(lua_State* L)
{
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "loaders");
    lua_rawgeti(L, -1, 1);
    lua_pushcclosure(L, loadPreloaded, 1);
    lua_rawseti(L, -2, 1);
    for (int i = lua_objlen(L, -1); i >= 2; --i) {
        lua_rawgeti(L, -1, i);
        lua_rawseti(L, -2, i + 1);
    }
    lua_pushcfunction(L, loadModule);
    lua_rawseti(L, -2, 2);
    lua_pop(L, 2);
}

void addPreloaded(lua_State* L)
{
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "preload");
    for (auto [name, open] : std::initializer_list<std::pair<const char*, lua_CFunction>>{
             {"cjson", luaopen_cjson}, {"socket.core", luaopen_socket_core}, {"mime.core", luaopen_mime_core}}) {
        lua_pushcfunction(L, open);
        lua_setfield(L, -2, name);
    }
    lua_pop(L, 2);
}

/// Gives scripts the results of Lua 5.1 where LuaJIT's library has others. The functions are written in Lua, because
/// LuaJIT compiles them. Their last call is a tail call, so that errors name the line of the game.
void restoreLua51(lua_State* L)
{
    runCode(L, R"lua(
        math.mod, string.gfind = math.fmod, string.gmatch

        local random, floor, ceil, remove = math.random, math.floor, math.ceil, table.remove
        local rawget, select, tonumber, type, unpack = rawget, select, tonumber, type, unpack

        local function dropFraction(limit)
            local number = tonumber(limit)
            return number and (number < 0 and ceil(number) or floor(number)) or limit
        end
        function math.random(...)
            local count, low, high = select('#', ...), ...
            if count == 0 then return random() end
            if count == 1 then return random(dropFraction(low)) end
            return random(dropFraction(low), dropFraction(high))
        end
        function table.remove(list, position) return remove(list, dropFraction(position)) end

        -- If one of two numbers is nan, or both are zeros, Lua 5.1 returns the first one, and LuaJIT mostly the second.
        -- Games rely on both, so these functions ignore nan and never return -0.
        local function clampWith(choose)
            return function(...)
                local a, b = ...
                if select('#', ...) ~= 2 or type(a) ~= 'number' or type(b) ~= 'number' then return choose(...) end
                local chosen = choose(a, b)
                if chosen ~= chosen then chosen = a == a and a or b end   -- one of them is nan
                return chosen + 0                                         -- 0 instead of -0
            end
        end
        math.max, math.min = clampWith(math.max), clampWith(math.min)

        -- Debian 14 adds features of Lua 5.2 to LuaJIT: `#` calls __len, and `rawlen` and `table.unpack` exist.
        local getLength = rawlen or function(list) return #list end

        -- The length of {1, nil, 3} can be 1. So this looks behind gaps of up to three nils.
        local function findLast(list, last)
            for i = last + 1, last + 4 do
                if rawget(list, i) ~= nil then return findLast(list, i) end
            end
            return last
        end
        function _G.unpack(list, first, last)
            if last == nil and type(list) == 'table' then last = findLast(list, getLength(list)) end
            return unpack(list, first, last)
        end
        table.unpack = table.unpack and _G.unpack
    )lua");
}

}

LuaStack::LuaStack() : _state(luaL_newstate())
{
    growStack();
    luaL_openlibs(_state);
    if (isOldLuaJIT(_state)) {
        keepAssignments(_state);
        disableFaultyOptimisations(_state);
        protectTraceback(_state);
    }
    restoreLua51(_state);
    limitCoroutines(_state);
    addPreloaded(_state);
    addLoaders(_state);
    script::start(_state);
    script::openAll();
}

bool LuaStack::executeString(const std::string& code) { return script::Call(load(code, code).number()).run(); }

bool LuaStack::executeScriptFile(const std::string& filename)
{
    return script::Call(loadScriptFile(filename).number()).run();
}

script::Callback LuaStack::loadScriptFile(const std::string& filename)
{
    const Data code = FileUtils::getInstance()->getDataFromFile(filename);
    if (!code.getBytes()) return log("%s can't be read", filename.c_str()), script::Callback();
    return load(code.text(), "@" + filename);
}

script::Callback LuaStack::load(std::string_view code, const std::string& name)
{
    script::Lua lua{_state};
    script::Callback chunk;
    if (!loadBuffer(_state, code, name)) take(lua, lua_gettop(_state), chunk);
    else script::report(lua_tostring(_state, -1));
    lua_pop(_state, 1);
    return chunk;
}

}
