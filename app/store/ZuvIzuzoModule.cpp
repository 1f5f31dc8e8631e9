#include "app/store/ZuvIzuzoModule.h"

#include "app/store/CIAPMgr.h"
#include "script/host/NativeModules.h"

namespace app {
namespace {

CIAPMgr& purchases() { return *CIAPMgr::getInstance(); }

/// Raises Lua's own error for the first that is neither a text nor a number.
std::vector<std::string> checkTexts(lua_State* L, int count)
{
    std::vector<std::string> texts;
    for (int at = 1; at <= count; ++at) texts.emplace_back(luaL_checkstring(L, at));
    return texts;
}

int answer(lua_State* L, const auto& value)
{
    script::Lua lua{L};
    return script::give(lua, value);
}

int buyTool(lua_State* L)
{
    const auto texts = checkTexts(L, 5);
    purchases().buyTool(texts[0], texts[1], texts[2], texts[4]);
    return 0;
}

int channel(lua_State* L) { return answer(L, "app_store"); }

int notNeeded(lua_State*) { return 0; }

constexpr luaL_Reg functions[] = {
    {"initStore", [](lua_State*) { return purchases().initStore(), 0; }},
    {"buyTool", buyTool},
    {"restoreProducts", [](lua_State*) { return purchases().restoreProducts(), 0; }},
    {"getSN", [](lua_State* L) { return answer(L, purchases().getSN()); }},
    {"getRt", [](lua_State* L) { return answer(L, purchases().getRt()); }},
    {"getRecepit", [](lua_State* L) { return answer(L, purchases().getRecepit()); }},

    // Scripts are written for other stores as well, which have several channels, a farewell screen and a list to fill.
    {"getChannelById", [](lua_State* L) { return checkTexts(L, 1), channel(L); }},
    {"getPayChannel", channel},
    {"getPackageType", channel},
    {"isExitView", [](lua_State* L) { return answer(L, false); }},
    {"tryExit", notNeeded},
    {"regProduct", [](lua_State* L) { return checkTexts(L, 11), 0; }},
    {"regNorvaneProduct", notNeeded},
};

}

void init_ZuvIzuzo()
{
    for (auto [name, function] : functions) script::register_method("_ZuvIzuzo", name, function);
}

}
