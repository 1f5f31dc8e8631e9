#include "app/crash/WreckWatchModule.h"

#include "app/crash/IOSCrashHandler.h"
#include "script/host/NativeModules.h"

namespace app {
namespace {

IOSCrashHandler& client() { return *IOSCrashHandler::getInstance(); }

MyPostEntity reportOf(const char* identity, const char* text, const char* extension)
{
    MyPostEntity report = client().getDefaultPostEntity();
    report.params["identify"] = identity;
    report.setFile(report.fileStem() + extension, text);
    return report;
}

// The last arguments count, so a call with a colon works too. Wrong ones raise no error: scripts call from within their
// handler of errors.

template<auto set> int setter(lua_State* L)
{
    if (lua_gettop(L) >= 1 && lua_isstring(L, -1)) set(lua_tostring(L, -1));
    return 0;
}

template<auto post> int poster(lua_State* L)
{
    const bool fits = lua_gettop(L) >= 2 && lua_isstring(L, -2) && lua_isstring(L, -1);
    lua_pushboolean(L, fits && post(lua_tostring(L, -2), lua_tostring(L, -1)));
    return 1;
}

constexpr luaL_Reg functions[] = {
    {"set_server_info", setter<wreckwatch_set_server_info>},
    {"set_user_uid", setter<wreckwatch_set_user_uid>},
    {"set_user_name", setter<wreckwatch_set_user_name>},
    {"post_script_error", poster<wreckwatch_post_script_error>},
    {"post_other_error", poster<wreckwatch_post_other_error>},
};

}

void init_wreck_watch()
{
    for (auto [name, function] : functions) script::register_method("_wreckwatch", name, function);
}

void wreckwatch_set_server_info(const char* serverName) { client().setParam("server_name", serverName); }

void wreckwatch_set_user_uid(const char* uid) { client().setParam("uid", uid); }

void wreckwatch_set_user_name(const char* name) { client().setParam("username", name); }

bool wreckwatch_post_script_error(const char* identity, const char* text)
{
    client().getNetworkUtils().postScriptError(reportOf(identity, text, ".script"));
    return true;
}

bool wreckwatch_post_other_error(const char* identity, const char* text)
{
    MyPostEntity report = reportOf(identity, text, ".other");
    report.params["error_type"] = "OTHER";
    client().getNetworkUtils().post(std::move(report));
    return true;
}

}
