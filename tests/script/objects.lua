-- The functions of `tolua`, and the type names in the errors of the older interface.

local gone = cc.Label:create()
stage.step()
local hero = cc.Sprite:create()
hero.lives = 3

local cases = {   -- a value, its type, and whether it is an object
    {hero, 'cc.Sprite', true}, {gone, 'cc.Label', true}, {io.stdout, '[undefined]'}, {newproxy(), 'userdata'},
    {cc.Sprite, 'class cc.Sprite'}, {CCArray, 'class CCArray'}, {cc, 'table'}, {{}, 'table'}, {print, 'function'},
    {'x', 'string'}, {true, 'boolean'}, {nil, 'nil'},
}
for _, case in ipairs(cases) do
    local value, type, isObject = unpack(case, 1, 3)
    assert(tolua.type(value) == type and tolua.type(1, value) == type, type)
    for _, change in ipairs {tolua.takeownership, tolua.releaseownership} do
        assert(change(value) == (isObject or false) and change(value) == false)
    end
    local _, message = pcall(CCPoint.new, CCPoint, 1, value)
    assert(message == "error in function 'new'.\n     argument #3 is '" .. type .. "'; 'number' expected.\n", message)
end
local _, message = pcall(gl.activeTexture)
assert(message == "error in function 'glActiveTexture'.\n     argument #1 is '[no object]'; 'number' expected.\n", message)

-- The text of an object contains its class, even if the object is destroyed.
for value, name in pairs {[hero] = 'Sprite', [gone] = 'Label', [setmetatable({}, cc.Sprite)] = 'table'} do
    assert(tostring(value):match '^(%a+): 0x%x+$' == name, tostring(value))
end

-- The fields of an object are in a table, which scripts can replace.
assert(tolua.getpeer(hero).lives == 3 and tolua.getpeer(gone) == nil and tolua.getpeer {} == nil)
tolua.setpeer(hero, nil)
assert(hero.lives == nil and tolua.getpeer(hero) == nil)

-- A table can be used as an object.
local heir = {}
tolua.inherit(heir, hero)
assert(rawget(heir, '.c_instance') == hero and tolua.cast(heir, 'cc.Sprite') == hero)
tolua.inherit(5, hero)
