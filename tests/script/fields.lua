-- Fields that scripts add to objects: the cases that calls.lua and objects.lua don't contain.

local scene = cc.Director:getInstance():getRunningScene()
local function create(class, fields)
    local node = class:create()
    scene:addChild(node)
    if fields then tolua.setpeer(node, fields) end
    return node
end

-- LuaJIT compiles loops that read and set fields.
local enemies, hasLoop = {}, false
for i = 1, 300 do
    enemies[i] = create(cc.Sprite)
    enemies[i].x, enemies[i].speed = i, 1
end
local function watch(event, trace)
    hasLoop = hasLoop or event == 'stop' and require 'jit.util'.traceinfo(trace).linktype == 'loop'
end
jit.attach(watch, 'trace')
local rounds = 0
repeat   -- until LuaJIT has found memory for the machine code, which may take several attempts
    for _, enemy in ipairs(enemies) do enemy.x = enemy.x + enemy.speed end
    rounds = rounds + 1
until hasLoop or rounds == 200
jit.attach(watch)
assert(hasLoop and enemies[300].x == 300 + rounds)

-- Changes of a class also reach objects that already have fields.
local hero, rival = create(cc.Layer, {lives = 3}), create(cc.Layer)
local index = cc.Layer.__index
function cc.Layer:shout() return 'hey' end
assert(hero:shout() == 'hey' and rival:shout() == 'hey')
cc.Layer.shout = nil
function cc.Layer.__index(_, name) return name == 'lives' and 9 or cc.Layer[name] end
assert(hero.lives == 3 and rival.lives == 9 and hero:getTag() == rival:getTag())
cc.Layer.__index = index

-- Objects can share their fields. After one of them is destroyed, it keeps them, and can still change them.
local twin = create(cc.Sprite, tolua.getpeer(hero))
hero:removeFromParent()
stage.step()
assert(hero:getTag() == nil and hero.lives == 3)
hero.lives, hero.wins = 2, 1
assert(twin.lives == 2 and twin.wins == 1 and hero.wins == 1)
tolua.setpeer(twin, nil)
assert(twin.lives == nil and hero.lives == 2 and getmetatable(twin) == cc.Sprite)

-- Errors and warnings name only lines of the game.
local function fail(_, name) if name == 'speed' then error 'no speed' end end
local strict = create(cc.Node, setmetatable({}, {__index = fail}))
local odd = create(cc.Node, setmetatable({}, {__index = cc.Node.getChildByTag}))
stage.takeLog()
strict:scheduleUpdateWithPriorityLua(function()
    local _ = odd.speed
    strict.x = strict.speed
end, 0)
stage.steps(2)   -- the first step only starts the clock
local log = stage.takeLog():gsub('script/fields.lua:%d+', 'LINE')
assert(log:find '^LINE: Node:getChildByTag [^\n]*\nLINE: no speed %[LINE in __index, LINE, LINE%]\n$', log)
