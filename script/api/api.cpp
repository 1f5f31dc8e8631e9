#include "script/api/api.h"

#include <cstring>

namespace script {
namespace {

/// What is easier said in Lua.
constexpr const char* additions = R"lua(
PHYSICS_INFINITY = math.huge
cc.PhysicsDebugDraw = {}   -- a name without functions
for name, bits in pairs {NONE = 0, SHAPE = 1, JOINT = 2, CONTACT = 4, ALL = 7} do
    cc.PhysicsWorld['DEBUGDRAW_' .. name] = bits
end

for _, class in ipairs {CCPoint, CCRect, CCSize} do
    class.new_local = class.new
    setmetatable(class, {__call = class.new})
end

local inherit = tolua.inherit   -- it would take any value for a table
function tolua.inherit(heir, object)
    if type(heir) == 'table' then inherit(heir, object) end
end

local Request, isProperty = cc.XMLHttpRequest, {}   -- a property looks like a field, and is a function of the class
for name in ('responseType withCredentials timeout readyState status statusText responseText response'):gmatch '%a+' do
    isProperty[name] = true
end
local setField = Request.__newindex
function Request:__index(key)
    if isProperty[key] then return (Request[key](self)) else return Request[key] end
end
function Request:__newindex(key, value)
    if isProperty[key] then Request[key](self, value) else setField(self, key, value) end
end

local createCall = cc.CallFunc.create
function cc.CallFunc.create(class, ...)   -- a table goes along with the first call
    local call, value = ...
    if type(call) ~= 'function' or type(value) ~= 'table' or select('#', ...) > 2 then
        return createCall(class, ...)
    end
    return createCall(class, function(target)
        local first = value
        value = nil
        if first then call(target, first) else call(target) end
    end)
end
)lua";

}

void openAll()
{
    // A base comes before what derives from it.
    open("cc", events);
    open("cc", files);
    open("cc", audio);
    open("cc", shaders);
    open("cc", textures);
    open("cc", nodes);
    open("cc", layers);
    open("cc", sprites);
    open("cc", text);
    open("cc", menus);
    open("cc", drawing);
    open("cc", particles);
    open("cc", tilemaps);
    open("cc", models);
    open("sp", skeletons);
    open("cc", actions);
    open("cc", eases);
    open("cc", effects);
    open("cc", transitions);
    open("cc", widgetParts);
    open("ccui", widgets);
    open("ccs", studio);
    open("cc", controls);
    open("cc", builder);
    open("cc", network);
    open("cc", director);
    open("cc", physics);
    open("ccs", armatureRecords);
    open("ccs", armatures);
    open("_G", openGL);
    open("_G", handlers);
    open("_G", deprecated);
    lua_State* L = mainState();
    H3D::registerLuaBindings(L);
    luaL_loadbuffer(L, additions, std::strlen(additions), "=additions");
    lua_call(L, 0, 0);
}

}
