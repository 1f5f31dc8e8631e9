// Measures how many calls Lua can make per second, through the engine's binding and through handwritten functions that
// use Lua's C API. Also measures how fast Lua reads and writes the fields of objects and of tables.
#include "engine/base/AutoreleasePool.h"
#include "engine/scene/sprite/Sprite.h"
#include "script/host/LuaEngine.h"
#include "script/host/values.h"
#include "tests/support/Stage.h"

using namespace cc;

namespace {

constexpr const char *spriteType = "sprite by hand", *textureType = "texture by hand";

template<class T> T* objectAt(lua_State* L, int at, const char* type)
{
    return *static_cast<T**>(luaL_checkudata(L, at, type));
}
Sprite* self(lua_State* L) { return objectAt<Sprite>(L, 1, spriteType); }

/// Pushes the userdata of an object, and creates it when it is needed for the first time.
void push(lua_State* L, void* object, const char* type)
{
    lua_pushlightuserdata(L, object);
    lua_rawget(L, LUA_REGISTRYINDEX);
    if (!lua_isnil(L, -1)) return;
    lua_pop(L, 1);
    *static_cast<void**>(lua_newuserdata(L, sizeof object)) = object;
    luaL_getmetatable(L, type);
    lua_setmetatable(L, -2);
    lua_pushlightuserdata(L, object);
    lua_pushvalue(L, -2);
    lua_rawset(L, LUA_REGISTRYINDEX);
}

int getTag(lua_State* L)
{
    if (lua_gettop(L) != 1) return 0;
    lua_pushinteger(L, self(L)->getTag());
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
    push(L, self(L)->getTexture(), textureType);
    return 1;
}
int setTexture(lua_State* L)
{
    if (lua_gettop(L) != 2) return 0;
    self(L)->setTexture(objectAt<Texture2D>(L, 2, textureType));
    return 0;
}

void openByHand(lua_State* L)
{
    luaL_newmetatable(L, textureType);
    luaL_newmetatable(L, spriteType);
    const luaL_Reg functions[] = {{"getTag", getTag}, {"setTag", setTag}, {"setPosition", setPosition},
        {"getTexture", getTexture}, {"setTexture", setTexture}, {}};
    luaL_register(L, nullptr, functions);
    lua_pushvalue(L, -1);
    lua_setfield(L, -2, "__index");
    lua_pop(L, 2);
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

    local function countUp(create)
        local list = {}
        for i = 1, 1000 do
            list[i] = create()
            list[i].x = i
        end
        return millionPerSecond(function(n)
            for _ = 1, n / #list do
                for _, owner in ipairs(list) do owner.x = owner.x + 1 end
            end
        end)
    end
    local objects, tables = countUp(function() return cc.Node:create() end), countUp(function() return {} end)
    print('million fields per second  object   table  ratio')
    print(('%-24s %7.1f %8.1f %6.2f'):format('x = x + 1', objects, tables, objects / tables))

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
    push(L, byHand, spriteType);
    lua_setglobal(L, "byHand");
    return !LuaEngine::getInstance()->getLuaStack().executeString(benchmark);
}
