#include "script/host/NativeModules.h"

#include "script/host/LuaEngine.h"

#include <map>

namespace script {
namespace {

std::map<std::string, std::map<std::string, lua_CFunction>> unpublished;   // by module, then by name

}

void register_method(const std::string& module, const std::string& name, lua_CFunction function)
{
    unpublished[module].try_emplace(name, function);
}

void init()
{
    lua_State* L = get_state();
    for (auto& [module, functions] : std::exchange(unpublished, {})) {
        lua_createtable(L, 0, int(functions.size()));
        for (auto& [name, function] : functions) {
            lua_pushcfunction(L, function);
            lua_setfield(L, -2, name.c_str());
        }
        lua_setglobal(L, module.c_str());
    }
}

lua_State* get_state() { return cc::LuaEngine::getInstance()->getLuaStack().getLuaState(); }

void push_funs(const std::string& name)
{
    lua_State* L = get_state();
    pushMessageHandler(L);
    pushGlobal(L, name.c_str());
}

void do_call(int count)
{
    lua_State* L = get_state();
    const int handler = lua_gettop(L) - count - 1;
    if (lua_isfunction(L, handler + 1)) callProtected(L, count, handler);
    lua_settop(L, handler - 1);
}

}
