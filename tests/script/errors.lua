-- An error in a script is one log line that leads to it, and the game goes on.

local node = cc.Node:create()
cc.Director:getInstance():getRunningScene():addChild(node)

local function fail() error 'boom' end
local updates = 0
node:scheduleUpdateWithPriorityLua(function()
    updates = updates + 1
    fail()
end, 0)
stage.takeLog()
stage.steps(2)
local lines = {}
for line in stage.takeLog():gmatch '[^\n]+' do lines[#lines + 1] = line end
assert(updates == 2 and #lines == 2)
assert(lines[1]:find('errors.lua:6: boom', 1, true) and lines[1]:find('errors.lua:10', 1, true), lines[1])

-- The scripts' own handler comes first, even where globals are guarded.
local messages = {}
function __G__TRACKBACK__(message) messages[#messages + 1] = message end
setmetatable(_G, {__index = function(_, name) error('no global ' .. name) end})
stage.step()
assert(#messages == 1 and messages[1]:find 'boom' and stage.takeLog() == '')
__G__TRACKBACK__ = nil
cc.Director:getInstance():pause()   -- asks for a global that is not there
cc.Director:getInstance():resume()
setmetatable(_G, nil)
assert(stage.takeLog() == '')
node:unscheduleUpdate()

-- An event that comes while a coroutine runs leaves what is below it alone.
local events = {}
node:registerScriptHandler(function(name) events[#events + 1] = name end)
local function remove(...)
    node:removeFromParent()
    return ...
end
local resumed, a, b = coroutine.resume(coroutine.create(remove), 1, 2)
assert(resumed and a == 1 and b == 2 and table.concat(events, ' ') == 'exitTransitionStart exit cleanup')
