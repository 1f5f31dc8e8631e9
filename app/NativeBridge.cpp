#include "app/NativeBridge.h"

#include "script/host/values.h"

#include <map>

namespace script {

static bool take(Lua& lua, int at, app::NativeArguments& out)
{
    lua_State* L = lua.state;
    if (!lua_istable(L, at)) return false;
    for (lua_pushnil(L); lua_next(L, at); lua_pop(L, 1)) {
        if (lua_type(L, -2) != LUA_TSTRING) continue;
        auto takeAs = [&](auto value) {
            if (take(lua, lua_gettop(L), value)) out[lua_tostring(L, -2)] = std::move(value);
        };
        switch (lua_type(L, -1)) {
        case LUA_TBOOLEAN: takeAs(false); break;
        case LUA_TNUMBER: takeAs(0.0f); break;
        case LUA_TFUNCTION: takeAs(Callback()); break;
        default: takeAs(std::string());
        }
    }
    return true;
}

}

namespace app {

using namespace script;
using std::string;

namespace {

std::map<string, std::map<string, NativeMethod>> classes;

enum Failure { badArguments = -1, noSuchClass = -2, noSuchMethod = -3, exceptionThrown = -4 };
using Outcome = std::pair<bool, cc::Value>;   // whether the call succeeded, and its result or a Failure

Outcome refuse(Failure failure, const string& problem)
{
    warn("callStaticMethod: " + problem);
    return {false, failure};
}

Outcome callMethod(const string& className, const string& name, const NativeArguments& arguments)
{
    auto found = classes.find(className);
    if (found == classes.end()) return refuse(noSuchClass, "there is no class '" + className + "'");
    auto method = found->second.find(name);
    if (method == found->second.end())
        return refuse(
            noSuchMethod, className + " has no method '" + name + "' (a colon at its end means that it takes a table)");
    try {
        return {true, method->second(arguments)};
    } catch (const std::exception& exception) {
        return refuse(exceptionThrown, className + " '" + name + "' fails: " + exception.what());
    }
}

/// The name of a class or method. Unlike other texts, it can't be nil.
struct NativeName : string {};
bool take(Lua& lua, int at, NativeName& out)
{
    return lua_isstring(lua.state, at) && script::take(lua, at, static_cast<string&>(out));
}

Outcome callStaticMethod(const string& className, const string& name, const NativeArguments& arguments)
{
    return callMethod(className, name + ":", arguments);
}
Outcome callStaticMethod(const string& className, const string& name, Any) { return callMethod(className, name, {}); }
Outcome callStaticMethod(const Rest<std::vector<int>>&)
{
    return refuse(badArguments, "it takes the names of a class and a method, and a table or nil");
}

}

void addNativeMethod(const string& className, const string& name, NativeMethod method)
{
    classes[className][name] = std::move(method);
}

const Classes nativeBridge = {
    /// Calls services such as sharing. See docs/services.md.
    TABLE(LuaObjcBridge, {"callStaticMethod", function([](auto&... a) { return callStaticMethod(a...); },
                                                  with<NativeName, NativeName, NativeArguments>,
                                                  with<NativeName, NativeName, Any>, with<Rest<std::vector<int>>>)}),
};

}
