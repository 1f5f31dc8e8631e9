-- An error in a script is logged in one line with its position, and the game continues.

local director = cc.Director:getInstance()
local scene = director:getRunningScene()
local node = cc.Node:create()
scene:addChild(node)

local function fail() error 'boom' end
local function linesOf(call)
    local lines = {}
    stage.takeLog()
    call()
    stage.steps(2)   -- the first step only starts a timer
    for line in stage.takeLog():gmatch '[^\n]+' do lines[#lines + 1] = line end
    return lines
end

for kind, call in pairs {
    update = function()
        node:scheduleUpdateWithPriorityLua(function()
            node:unscheduleUpdate()
            fail()
        end, 0)
    end,
    node = function()
        local leaving = cc.Node:create()
        scene:addChild(leaving)
        leaving:registerScriptHandler(function(event) if event == 'exit' then fail() end end)
        leaving:removeFromParent()
    end,
    timer = function()
        local timer
        timer = director:getScheduler():scheduleScriptFunc(function()
            director:getScheduler():unscheduleScriptEntry(timer)
            fail()
        end, 0, false)
    end,
    action = function() scene:runAction(cc.CallFunc:create(fail, {})) end,
    event = function()
        local listener = cc.EventListenerCustom:create('boom', fail)
        scene:getEventDispatcher():addEventListenerWithFixedPriority(listener, 1)
        scene:getEventDispatcher():dispatchEvent(cc.EventCustom:new 'boom')
    end,
    touch = function()
        local layer = cc.Layer:create()
        scene:addChild(layer)
        layer:registerScriptTouchHandler(fail)
        layer:setTouchEnabled(true)
        stage.touchBegan(1, 1)
        layer:removeFromParent()
        stage.touchEnded(1, 1)
    end,
    menu = function()
        local item = cc.MenuItemImage:create()
        item:registerScriptTapHandler(fail)
        item:activate()
    end,
    widget = function()
        local widget = ccui.Layout:create()
        widget:setSize {width = 10, height = 10}
        widget:setTouchEnabled(true)
        -- Also gets the end of the touch.
        widget:addTouchEventListener(function(_, event) if event == 0 then fail() end end)
        scene:addChild(widget)
        stage.step()
        stage.touchBegan(1, 1)
        widget:removeFromParent()
        stage.touchEnded(1, 1)
    end,
    drawing = function()
        local drawing = cc.GLNode:create()
        scene:addChild(drawing)
        drawing:registerScriptDrawHandler(function()
            drawing:unregisterScriptDrawHandler()
            fail()
        end)
    end,
} do
    local lines = linesOf(call)
    assert(#lines == 1 and lines[1]:find 'errors.lua:8: boom %[.*errors.lua:8', kind .. table.concat(lines, '\n'))
end

-- Errors in every frame are logged only once.
stage.takeLog()
for name, broken in pairs {boom = node, bang = cc.Node:create()} do
    if broken ~= node then node:addChild(broken) end
    broken:scheduleUpdateWithPriorityLua(function() error(name) end, 0)
end
stage.steps(5)
node:unscheduleUpdate()
node:removeAllChildren()
assert(select(2, stage.takeLog():gsub('\n', '')) == 2)
local function misuse() node:setTag 'x' end
local getTime = require 'socket.core'.gettime
local firstMisuse = getTime()
assert(#linesOf(misuse) == 1 and #linesOf(misuse) == 0)

-- A call that does nothing is also logged, and not again in the next frames.
local gone, goneScene, ended = cc.Sprite:create(), cc.Scene:create(), cc.MoveTo:create(1, {x = 9, y = 9})
stage.step()
for message, call in pairs {
    ['Node:addChild takes (Node) or (Node, number, number) or (Node, number), not (nil)'] =
        function() scene:addChild(nil) end,
    ['MoveTo:create takes (number, {x, y}), not (number, number, number)'] = function() cc.MoveTo:create(1, 2, 3) end,
    ['Node:setTag takes (number), not (Scene)'] = function() node:setTag(scene) end,
    ['Node:setTag is called on string: use a colon, not a dot'] = function() node.setTag 'x' end,
    ['Node:setTag is called on class Sprite: use cc.Sprite:create()'] = function() cc.Sprite:setTag(1) end,
    ['Director:getRunningScene is called on class Director: use cc.Director:getInstance()'] =
        function() cc.Director:getRunningScene() end,
    ['Sprite:getTexture is called on Scene: use a colon, not a dot'] = function() cc.Sprite.getTexture(scene) end,
    ['Node:addChild takes (Node) or (Node, number, number) or (Node, number), not (): use a colon, not a dot'] =
        function() scene.addChild(node) end,
    ['Node:create is called on no value: use a colon, not a dot'] = function() cc.Node.create() end,
    ['MoveTo:create is called on number: use a colon, not a dot'] = function() cc.MoveTo.create(1, {x = 1, y = 2}) end,
    ['Sprite:create is called on string: use a colon, not a dot'] = function() cc.Sprite.create 'hero.png' end,
    ['Sequence:create is called on DelayTime: use a colon, not a dot'] =
        function() cc.Sequence.create(cc.DelayTime:create(1), cc.DelayTime:create(1)) end,
    ['Node:setPosition takes (number, number) or ({x, y}), not (table)'] = function() node:setPosition {5, 6} end,
    ['the listener has no event 2, only 40 onTouchBegan, 41 onTouchMoved, 42 onTouchEnded, 43 onTouchCancelled'] =
        function() cc.EventListenerTouchOneByOne:create():registerScriptHandler(fail, 2) end,
    ['Only a cc.NodeGrid can run a grid effect, which distorts the children of that node'] =
        function() scene:runAction(cc.Waves:create(1, {width = 2, height = 2}, 1, 1, true, true)) end,
    ['A DrawNode takes colours from 0 to 1: divide the numbers by 255'] =
        function() cc.DrawNode:create():drawDot({x = 0, y = 0}, 5, {r = 0, g = 128, b = 0, a = 1}) end,
    ['The shapes of a DrawNode keep their colour and opacity: call clear, and draw them again'] =
        function() cc.DrawNode:create():setOpacity(99) end,
    ['An item of a ListView has no size: call setSize, because layouts ignore setContentSize'] = function()
        local list, row = ccui.ListView:create(), ccui.Layout:create()
        row:setContentSize {width = 99, height = 20}
        row:addChild(cc.Node:create())
        list:pushBackCustomItem(row)
        scene:addChild(list)
        list:visit()
    end,
    ["A sprite in a SpriteBatchNode shows the texture of that node, and not its own"] = function()
        local batch = cc.SpriteBatchNode:createWithTexture(cc.RenderTexture:create(8, 8):getSprite():getTexture())
        batch:addChild(cc.Sprite:create())   -- a blank sprite
        batch:addChild(cc.Sprite:createWithTexture(cc.RenderTexture:create(8, 8):getSprite():getTexture()))
    end,
    ["A body doesn't move in a scene without physics: that needs cc.Scene:createWithPhysics"] = function()
        local ball = cc.Node:create()
        ball:setPhysicsBody(cc.PhysicsBody:createCircle(5))
        scene:addChild(ball)
    end,
    ['A static body ignores its velocity. Let platforms be dynamic, with setMass(1e12), setGravityEnable(false) ' ..
        'and setRotationEnable(false)'] = function()
        local platform = cc.PhysicsBody:createCircle(5)
        platform:setDynamic(false)
        platform:setVelocity {x = 0, y = 0}
        platform:setVelocity {x = 100, y = 0}
    end,
    ['Forces add up until resetForces. In each frame, apply an impulse instead: force times seconds'] = function()
        local rocket = cc.PhysicsBody:createCircle(5)
        rocket:applyForce {x = 0, y = 9000}
        rocket:applyForce {x = 9, y = 0}   -- a wind, which is much weaker than the engine
        rocket:resetForces()
        for _ = 1, 40 do rocket:applyForce {x = 0, y = 9000} end
    end,
    ["Bodies don't move along with their parent: move each of them, or the whole scene"] = function()
        local world, level, pipe = cc.Scene:createWithPhysics(), cc.Node:create(), cc.Node:create()
        pipe:setPhysicsBody(cc.PhysicsBody:createCircle(5))
        level:addChild(pipe)
        level:setPosition(1, 0)   -- moves the pipe, because it isn't in the scene yet
        world:addChild(level)
        local scenery = cc.Node:create()
        level:addChild(scenery)
        level:setPosition(2, 0)   -- moves the scenery
        scenery:removeFromParent()
        level:setPosition(3, 0)
    end,
    ["Bodies don't move along with their parent: run cc.Follow on the scene"] = function()
        local world, level, hero = cc.Scene:createWithPhysics(), cc.Node:create(), cc.Node:create()
        hero:setPhysicsBody(cc.PhysicsBody:createCircle(5))
        level:addChild(hero)
        world:addChild(level)
        level:runAction(cc.Follow:create(hero))
        world:runAction(cc.Follow:create(hero))
        world:cleanup()
    end,
    ['CallFunc:create gets no function, and will call nothing'] = function() cc.CallFunc:create(nil) end,
    ['Widget:addTouchEventListener gets no function, and will call nothing'] =
        function() ccui.Button:create():addTouchEventListener(scene.misspelt) end,
    ['MenuItem:registerScriptTapHandler gets no function, and will call nothing'] =
        function() cc.MenuItemImage:create():registerScriptTapHandler(scene.misspelt) end,
    ['EventListenerTouchOneByOne:registerScriptHandler gets no function, and will call nothing'] = function()
        local listener = cc.EventListenerTouchOneByOne:create()
        listener:registerScriptHandler(fail, 40)
        listener:registerScriptHandler(scene.misspelt, 42)
    end,
    ["EventDispatcher: can't add a listener without a function; for touches, call " ..
        'registerScriptHandler(function, 40), or 44 for EventListenerTouchAllAtOnce'] = function()
        local listener = cc.EventListenerTouchOneByOne:create()
        listener.onTouchBegan = fail
        scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
    end,
    ['A negative number of times means never: use cc.RepeatForever to repeat without end'] = function()
        cc.Repeat:create(cc.DelayTime:create(1), -1)
    end,
    ["EventDispatcher:addCustomEventListener doesn't call functions of scripts: " ..
        'pass the function to cc.EventListenerCustom:create, and the listener to addEventListenerWithFixedPriority'] =
        function() scene:getEventDispatcher():addCustomEventListener('x', fail) end,
    ['missing.txt: there is no such file'] = function() cc.FileUtils:getInstance():getStringFromFile 'missing.txt' end,
    ['Node:scheduleUpdateWithPriorityLua gets no function, and will call nothing'] =
        function() scene:scheduleUpdateWithPriorityLua(scene.misspelt, 0) end,
    ['Slider:addEventListener does nothing: call addEventListenerSlider'] =
        function() ccui.Slider:create():addEventListener(fail) end,
    ['Widget:setSize has no effect until you call ignoreContentAdaptWithSize(false)'] =
        function() ccui.Widget:create():setSize {width = 9, height = 9} end,
    ['LayerColor:create is called on table: use a colon, not a dot'] =
        function() cc.LayerColor.create({}, 'wide', 4) end,
    ['Sprite:setDisplayFrameWithAnimationName takes (string, number), not (number, string)'] =
        function() cc.Sprite:create():setDisplayFrameWithAnimationName(5, 'x') end,
    ['Node:setTag: the Sprite was destroyed; keep objects with retain or a parent'] = function() gone:setTag(1) end,
    ['Node:addChild: the Sprite was destroyed; keep objects with retain or a parent'] =
        function() node:addChild(gone) end,
    ['Sprite:setSpriteFrame: the Sprite was destroyed; keep objects with retain or a parent'] =
        function() cc.Sprite:create():setSpriteFrame(gone) end,
    ['Director:replaceScene: the Scene was destroyed; create a new one each time'] =
        function() director:replaceScene(goneScene) end,
    ['{FiniteTimeAction, ...} takes no function: use cc.CallFunc:create'] =
        function() cc.Sequence:create(cc.DelayTime:create(1), nil, fail) end,
    ['{FiniteTimeAction, ...} takes no class RemoveSelf: use cc.RemoveSelf:create()'] =
        function() cc.Sequence:create(cc.DelayTime:create(1), cc.RemoveSelf) end,
    ["hop.ogg: the sound is missing or can't be read"] =
        function() cc.SimpleAudioEngine:getInstance():playEffect 'hop.ogg' end,
    ['{MenuItem, ...}: the Sprite was destroyed; keep objects with retain or a parent'] =
        function() cc.Menu:create(gone) end,
} do
    local lines = linesOf(function() for _ = 1, 3 do call() end end)
    assert(#lines == 1 and lines[1]:match 'errors.lua:%d+: (.*)' == message, table.concat(lines, '\n'))
end

-- Correct calls that look like mistakes aren't logged.
local lines = linesOf(function()
    scene:stopAction(ended)
    scene:removeChild(gone)   -- for example, a dialog that has closed itself
    gone:removeFromParent()
    gone:unscheduleUpdate()
    local world, ball = cc.Scene:createWithPhysics(), cc.Node:create()
    ball:setPhysicsBody(cc.PhysicsBody:createCircle(5))
    world:addChild(ball)
    world:setPosition(1, 0)   -- the whole scene, as a camera does
    cc.DrawNode:create():drawDot({x = 0, y = 0}, 5, {r = 1.2, g = 0.6, b = 0, a = 1})
end)
assert(#lines == 0, table.concat(lines, '\n'))

-- nil is valid if it removes a function.
lines = linesOf(function()
    local widget = ccui.Layout:create()
    widget:addTouchEventListener(fail)
    widget:clone():addTouchEventListener(nil)
    widget:addTouchEventListener(nil)
    local item = cc.MenuItemImage:create()
    item:registerScriptTapHandler(function() item:registerScriptTapHandler(nil) end)
    item:activate()
    local box = cc.EditBox:create({width = 9, height = 9}, cc.Scale9Sprite:create())
    local updater = cc.AssetsManager:new()
    for _, handler in ipairs {fail, false} do
        box:registerScriptEditBoxHandler(handler)
        updater:setDelegate(handler, 2)
    end
end)
assert(#lines == 0, table.concat(lines, '\n'))

-- A module that is encrypted with another signature raises an error that says so.
local folder = cc.FileUtils:getInstance():getWritablePath()
local file = io.open(folder .. 'sealed.lua', 'wb')
file:write 'OTHERSIG\1\2\3'
file:close()
cc.FileUtils:getInstance():addSearchPath(folder)
assert(select(2, pcall(require, 'sealed')):find 'encrypted with another signature')

-- The logged position is that of the call, also in a coroutine.
local line
lines = linesOf(coroutine.wrap(function()
    line = debug.getinfo(1, 'l').currentline + 1
    cc.CallFunc:create(nil)
end))
assert(lines[1]:find('errors.lua:' .. line .. ':', 1, true), lines[1])

-- Endless recursion must not crash the game, neither in Lua nor through the engine.
local dispatcher = scene:getEventDispatcher()
local function send(name) dispatcher:dispatchEvent(cc.EventCustom:new(name)) end
local callsInEachLevel, calls, finished
for name, handler in pairs {
    start = function()
        send 'again'
        send 'finish'
    end,
    again = function()
        calls = calls + 1
        for _ = 1, callsInEachLevel do send 'again' end
        send 'finish'
    end,
    finish = function() finished = finished + 1 end,
} do
    dispatcher:addEventListenerWithFixedPriority(cc.EventListenerCustom:create(name, handler), 1)
end
lines = linesOf(function()
    for number = 1, 2 do
        callsInEachLevel, calls, finished = number, 0, 0
        send 'start'
        if number == 1 then assert(calls == 199 and finished == 199)   -- a single chain doesn't affect other calls
        else assert(calls < 2000) end
        finished = 0
        send 'finish'
        assert(finished == 1)
    end
end)
assert(#lines == 1 and lines[1]:find 'stack overflow', table.concat(lines, '\n'))
for _, name in ipairs {'start', 'again', 'finish'} do dispatcher:removeCustomEventListeners(name) end
local sink
for _, deeper in ipairs {
    function() return 1 + sink() end,
    function() return (string.gsub('x', 'x', sink)) end,
    function() return 1 + coroutine.wrap(sink)() end,
} do
    sink = deeper
    local isDone, message = pcall(sink)
    assert(not isDone and message:find 'stack overflow')
end

-- An error handler can print the stack, also after the functions have been compiled. Sometimes LuaJIT has no memory left
-- for the handler. Then the log says so.
local there, back
function there(n) return {back(n + 1)} end
function back(n) return n % 3 == 0 and there(n) or 1 + there(n + 1) end
local stacks = {}
function __G__TRACKBACK__(message) stacks[#stacks + 1] = debug.traceback(message) end
node:scheduleUpdateWithPriorityLua(function()
    collectgarbage()   -- returns the memory of the last overflow
    there(1)
end, 0)
stage.steps(30)
node:unscheduleUpdate()
__G__TRACKBACK__ = nil
for _, stack in ipairs(stacks) do assert(stack:find "stack overflow.*in function 'back'", stack) end
stage.takeLog()

-- A deep recursion that is not endless gets the usual texts, also in functions for fields.
local reader = cc.Node:create()
local sleeper = coroutine.create(function() coroutine.yield() end)
coroutine.resume(sleeper)
local function readText(_, name) return (debug.traceback(name == 'sleeper' and sleeper or name)) end
tolua.setpeer(reader, setmetatable({}, {__index = readText}))
local function descend(levels, name)
    if levels == 0 then return reader[name] end
    return (descend(levels - 1, name))
end
assert(descend(250, 'sleeper'):find "function 'yield'")
assert(descend(250, 'text'):find '^text\nstack traceback:\n[^\n]*errors.lua')

-- Very deep trees of nodes must not crash it, either.
local outer = cc.Node:create()
for _ = 1, 60000 do
    local inner = outer
    outer = cc.Node:create()
    outer:addChild(inner)
end
scene:addChild(outer)
stage.step()
outer:removeFromParent()

-- Errors go to the scripts' own handler first, even if a metatable guards the globals.
node:scheduleUpdateWithPriorityLua(fail, 0)
local messages = {}
function __G__TRACKBACK__(message) messages[#messages + 1] = message end
setmetatable(_G, {__index = function(_, name) error('no global ' .. name) end})
stage.steps(2)
assert(#messages == 2 and messages[1]:find 'boom' and stage.takeLog() == '')
__G__TRACKBACK__ = nil
director:pause()   -- looks for a global function that doesn't exist
director:resume()
setmetatable(_G, nil)
assert(stage.takeLog() == '')

-- If the handler fails, too, the line contains both errors.
function __G__TRACKBACK__(message) error('broken', 0) end
stage.steps(2)   -- the first step only starts the clock
assert(stage.takeLog():find 'boom %[.*%], and then in __G__TRACKBACK__: broken\n$')
__G__TRACKBACK__ = nil
node:unscheduleUpdate()

-- A mistake is logged again if it returns after a second. The next pause is longer.
repeat stage.step() until getTime() > firstMisuse + 1.5
assert(#linesOf(misuse) == 1)
repeat stage.step() until getTime() > firstMisuse + 3
assert(#linesOf(misuse) == 0)

-- An event during a coroutine must not change the coroutine's stack.
local events = {}
node:registerScriptHandler(function(name) events[#events + 1] = name end)
local function remove(...)
    node:removeFromParent()
    return ...
end
local resumed, a, b = coroutine.resume(coroutine.create(remove), 1, 2)
assert(resumed and a == 1 and b == 2 and table.concat(events, ' ') == 'exitTransitionStart exit cleanup')
