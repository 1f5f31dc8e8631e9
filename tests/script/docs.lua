-- The examples in docs/ compile, and name only what there is. So does its list of what tables hold. The first game can be
-- played, and the everyday calls do what they should without a complaint.

local methods = {}
for _, module in ipairs {cc, ccui, ccs, sp, {getmetatable(io.stdout).__index, string}} do   -- the last are Lua's own
    for _, class in pairs(module) do
        for name in pairs(type(class) == 'table' and class or {}) do methods[name] = true end
    end
end

local function check(code, place)
    assert(loadstring(code, place))
    code = code:gsub('%-%-[^\n]*', ''):gsub("'[^'\n]*'", "''")
    for module, name in code:gmatch '%f[%w_](%l+)%.(%u%w+)' do
        assert(not _G[module] or _G[module][name], place .. ' has no ' .. module .. '.' .. name)
    end
    for name in code:gmatch ':([%a_][%w_]*)' do
        assert(methods[name] or code:find('function %u%l+:' .. name), place .. ' calls ' .. name)
    end
end

local examples = 0
for file in io.popen 'ls ../README.md ../docs/*.md':lines() do
    for code in io.open(file):read '*a':gmatch '```lua\n(.-)```' do
        check(code, file)
        examples = examples + 1
    end
end
assert(examples > 20)

local director = cc.Director:getInstance()
local run = director.runWithScene
director.runWithScene = director.replaceScene   -- the stage has a scene already
assert(loadstring(io.open '../docs/games.md':read '*a':match '```lua\n(.-)```'))()
init()
director.runWithScene = run
stage.steps(2)
local basket, score = unpack(director:getRunningScene():getChildren())
stage.touchBegan(240, 100)
for _ = 1, 300 do
    local star = director:getRunningScene():getChildren()[3]
    if star then stage.touchMoved(star:getPositionX(), 100) end
    stage.step()
end
assert(tonumber(score:getString()) > 1 and basket:getPositionY() == 60)

local numbers = io.open '../docs/api/numbers.md':read '*a'
for what, fields in pairs {
    ['`TTFConfig`'] = cc.Label:create():getTTFConfig(),
    ['font definition'] = cc.LabelTTF:create('', 'Sans', 20):getTextDefinition(),
} do
    for name in numbers:match('| ' .. what .. ' | `{(.-)}`'):gmatch '%a+' do
        assert(fields[name] ~= nil, what .. ' has no ' .. name)
        fields[name] = nil
    end
    assert(next(fields) == nil, what)
end

local files = cc.FileUtils:getInstance()
files:addSearchPath(files:getSearchPaths()[1] .. '../../../game/res/')
scene, node, label, sprite = director:getRunningScene(), cc.Node:create(), cc.Label:create(), cc.Sprite:create 'star.png'
hero, jump, points = sprite, cc.JumpBy:create(0.1, {x = 0, y = 0}, 50, 1), 42
list, audio = ccui.ListView:create(), cc.SimpleAudioEngine:getInstance()
for _, child in ipairs {node, label, sprite, list} do scene:addChild(child) end
stage.takeLog()
for calls in io.open '../docs/api/classes.md':read '*a':match '| to | call |\n(.-)\n\n':gmatch '[^\n]+' do
    for call in calls:gmatch '`([^`]+:[^`]+)`' do assert(loadstring(call, call))() end
end
assert(not node:isVisible() and sprite:isFlippedX() and label:getString() == 'Hello' and bar:getPercent() == 40)
assert(settings:getIntegerForKey 'best' == 42)
local log = stage.takeLog()
assert(log == '', log)
