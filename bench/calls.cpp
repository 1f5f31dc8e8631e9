// Calls from Lua per second: the binding frame against functions written by hand on classes of tolua++ that do the same.
#include "engine/2d/sprite/Sprite.h"
#include "engine/base/AutoreleasePool.h"
#include "script/host/LuaEngine.h"
#include "script/host/values.h"
#include "tests/support/Stage.h"

#include <tolua++.h>

using namespace cc;

namespace {

Sprite* self(lua_State* L) { return static_cast<Sprite*>(tolua_tousertype(L, 1, nullptr)); }

int getTag(lua_State* L)
{
    if (lua_gettop(L) != 1) return 0;
    tolua_pushnumber(L, self(L)->getTag());
    return 1;
}
int setTag(lua_State* L)
{
    if (lua_gettop(L) != 2 || !lua_isnumber(L, 2)) return 0;
    self(L)->setTag(int(lua_tonumber(L, 2)));
    return 0;
}
int setPosition(lua_State* L)
{
    if (lua_gettop(L) != 3 || !lua_isnumber(L, 2) || !lua_isnumber(L, 3)) return 0;
    self(L)->setPosition(float(lua_tonumber(L, 2)), float(lua_tonumber(L, 3)));
    return 0;
}
int getTexture(lua_State* L)
{
    if (lua_gettop(L) != 1) return 0;
    tolua_pushusertype(L, self(L)->getTexture(), "hand.Texture2D");
    return 1;
}
int setTexture(lua_State* L)
{
    tolua_Error error;
    if (lua_gettop(L) != 2 || !tolua_isusertype(L, 2, "hand.Texture2D", 0, &error)) return 0;
    self(L)->setTexture(static_cast<Texture2D*>(tolua_tousertype(L, 2, nullptr)));
    return 0;
}

void openByHand(lua_State* L)
{
    tolua_beginmodule(L, nullptr);
    tolua_module(L, "hand", 0);
    tolua_beginmodule(L, "hand");
    struct {
        const char *name, *path, *base;
    } const classes[] = {{"Ref", "hand.Ref", ""}, {"Node", "hand.Node", "hand.Ref"},
        {"Sprite", "hand.Sprite", "hand.Node"}, {"Texture2D", "hand.Texture2D", "hand.Ref"}};
    for (auto& c : classes) {
        tolua_usertype(L, c.path);
        tolua_cclass(L, c.name, c.path, c.base, nullptr);
    }
    tolua_beginmodule(L, "Node");
    tolua_function(L, "getTag", getTag);
    tolua_function(L, "setTag", setTag);
    tolua_function(L, "setPosition", setPosition);
    tolua_endmodule(L);
    tolua_beginmodule(L, "Sprite");
    tolua_function(L, "getTexture", getTexture);
    tolua_function(L, "setTexture", setTexture);
    tolua_endmodule(L);
    tolua_endmodule(L);
    tolua_endmodule(L);
}

constexpr const char* benchmark = R"lua(
    local function millionPerSecond(run)
        local n, best = 1e6, 0
        for _ = 1, 5 do
            local start = os.clock()
            run(n)
            best = math.max(best, n / 1e6 / (os.clock() - start))
        end
        return best
    end
    local calls = {
        {'getTag()', function(o) return function(n) for i = 1, n do o:getTag() end end end},
        {'setTag(1)', function(o) return function(n) for i = 1, n do o:setTag(1) end end end},
        {'setPosition(1, 2)', function(o) return function(n) for i = 1, n do o:setPosition(1, 2) end end end},
        {'getTexture()', function(o) return function(n) for i = 1, n do o:getTexture() end end end},
        {'setTexture(texture)', function(o)
            local texture = o:getTexture()
            return function(n) for i = 1, n do o:setTexture(texture) end end
        end},
    }
    print('million calls per second   frame  by hand  ratio')
    for _, call in ipairs(calls) do
        local frame, hand = millionPerSecond(call[2](framed)), millionPerSecond(call[2](byHand))
        print(('%-24s %7.1f %8.1f %6.2f'):format(call[1], frame, hand, frame / hand))
    end

    print('functions kept   one more, beside the first hundred')
    local node, kept, first = cc.Node:create(), {}
    for _, count in ipairs {100, 1000, 4090, 8180, 100000} do
        for i = #kept + 1, count do kept[i] = cc.CallFunc:create(function() end) kept[i]:retain() end
        collectgarbage()
        collectgarbage 'stop'
        local start = os.clock()
        for _ = 1, 2000 do node:registerScriptHandler(function() end) end
        local time = os.clock() - start
        collectgarbage 'restart'
        first = first or time
        print(('%14d %6.2f'):format(count, time / first))
    end
)lua";

}

int main()
{
    test::Stage stage;
    lua_State* L = LuaEngine::getInstance()->getLuaStack().getLuaState();
    openByHand(L);
    const RefPtr framed(Sprite::create()), byHand(Sprite::create());
    script::Lua lua{L};
    script::give(lua, framed.get());
    lua_setglobal(L, "framed");
    tolua_pushusertype(L, byHand, "hand.Sprite");
    lua_setglobal(L, "byHand");
    return !LuaEngine::getInstance()->getLuaStack().executeString(benchmark);
}
