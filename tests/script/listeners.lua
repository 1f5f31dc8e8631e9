-- Events call the Lua functions that are registered for them.

local scene = cc.Director:getInstance():getRunningScene()
local dispatcher = scene:getEventDispatcher()

local function recorder(answer)
    local calls = {}
    return calls, function(...)
        calls[#calls + 1] = {...}
        return answer
    end
end

-- Single touches: a listener gets the following events only if it claims the touch. The fraction of a handler type is
-- ignored.
for _, case in ipairs {{true, 3}, {1, 3}, {0, 1}, {'yes', 1}, {false, 1}, {nil, 1}} do
    local answer, expected = unpack(case)
    local calls, handler = recorder(answer)
    local listener = cc.EventListenerTouchOneByOne:create()
    listener:registerScriptHandler(function() error 'replaced' end, 40)
    for type = 40.9, 42.9 do listener:registerScriptHandler(handler, type) end
    dispatcher:addEventListenerWithSceneGraphPriority(listener, scene)
    stage.touchBegan(10, 20)
    stage.touchMoved(11, 20)
    stage.touchEnded(12, 20)
    assert(#calls == expected, tostring(answer))
    assert(tolua.type(calls[1][1]) == 'cc.Touch' and tolua.type(calls[1][2]) == 'cc.EventTouch')
    dispatcher:removeEventListener(listener)
end

-- A clone calls the same functions.
local calls, handler = recorder(true)
local listener = cc.EventListenerTouchOneByOne:create()
listener:registerScriptHandler(handler, 40)
listener:setSwallowTouches(true)
local clone = listener:clone()
assert(tolua.type(clone) == 'cc.EventListenerTouchOneByOne' and clone:isSwallowTouches())
dispatcher:addEventListenerWithFixedPriority(clone, 1)
stage.touchBegan(1, 1)
stage.touchEnded(1, 1)
assert(#calls == 1)

-- A handler that was removed from the ScriptHandlerMgr isn't called any more.
ScriptHandlerMgr:getInstance():removeObjectHandler(clone, 40)
stage.tap(1, 1)
assert(#calls == 1)
dispatcher:removeEventListener(clone)

-- All touches of an event in one call.
calls, handler = recorder()
listener = cc.EventListenerTouchAllAtOnce:create()
for type = 44, 47 do listener:registerScriptHandler(handler, type) end
dispatcher:addEventListenerWithSceneGraphPriority(listener, scene)
stage.touchBegan(5, 6)
stage.touchEnded(5, 6)
assert(#calls == 2 and #calls[1][1] == 1 and calls[1][1][1]:getId() == 0)
dispatcher:removeEventListener(listener)

-- A listener may end a touch while others still get its movement.
calls, handler = recorder()
for priority, moved in ipairs {function() stage.touchEnded(5, 6) end, handler} do
    listener = cc.EventListenerTouchAllAtOnce:create()
    listener:registerScriptHandler(moved, 45)
    dispatcher:addEventListenerWithFixedPriority(listener, priority)
end
stage.touchBegan(5, 6)
stage.touchMoved(6, 6)
assert(#calls == 1 and calls[1][1][1]:getId() == 0)
dispatcher:removeEventListenersForType(2)

-- A script may keep an event longer than its dispatch takes.
local keeper, kept = cc.Node:create()
scene:addChild(keeper)
listener = cc.EventListenerTouchOneByOne:create()
listener:registerScriptHandler(function(_, event)
    kept = event
    keeper:setUserObject(event)
end, 40)
dispatcher:addEventListenerWithSceneGraphPriority(listener, keeper)
stage.tap(1, 1)
stage.step()
assert(kept:getEventCode() == 0)
dispatcher:dispatchEvent(kept)
keeper:removeFromParent()
stage.step()
assert(kept:getEventCode() == nil)

-- An event exists until its dispatch ends, even if a listener destroys its only owner.
keeper = cc.Node:create()
scene:addChild(keeper)
kept = cc.EventCustom:new 'last'
keeper:setUserObject(kept)
stage.step()
listener = cc.EventListenerCustom:create('last', function() keeper:removeFromParent() end)
dispatcher:addEventListenerWithFixedPriority(listener, 1)
dispatcher:dispatchEvent(kept)
dispatcher:removeEventListener(listener)

-- A destroyed node is removed from all dispatchers, including those that it doesn't use.
for _ = 1, 2 do
    local guest = cc.Node:create()
    scene:addChild(guest)
    guest:setEventDispatcher(cc.EventDispatcher:new())
    dispatcher:addEventListenerWithSceneGraphPriority(cc.EventListenerCustom:create('guest', error), guest)
    guest:removeFromParent()
end
stage.step()
stage.takeLog()
dispatcher:dispatchEvent(cc.EventCustom:new 'guest')
assert(stage.takeLog() == '')

-- Custom events have a name, which may be a number.
calls, handler = recorder()
listener = cc.EventListenerCustom:create(5, handler)
dispatcher:addEventListenerWithFixedPriority(listener, 1)
dispatcher:dispatchEvent(cc.EventCustom:new '5')
dispatcher:dispatchEvent(cc.EventCustom:new '6')
assert(#calls == 1 and #calls[1] == 1 and calls[1][1]:getEventName() == '5')
dispatcher:removeEventListener(listener)
assert(dispatcher:addCustomEventListener('5', handler))
dispatcher:dispatchEvent(cc.EventCustom:new '5')
assert(#calls == 1)

-- A node gets its own enter and exit events.
local node = cc.Node:create()
calls, handler = recorder()
node:registerScriptHandler(handler)
scene:addChild(node)
node:unregisterScriptHandler()
scene:removeChild(node)
assert(calls[1][1] == 'enter' and calls[2][1] == 'enterTransitionFinish' and #calls == 2)

-- The settings of a layer's touches can be changed before or after they are enabled.
local layer = cc.Layer:create()
scene:addChild(layer)
assert(layer:isTouchEnabled() == false)
local function around(x, y, touchX, touchY)   -- the projection is not exact to the pixel
    return math.abs(x - touchX) < 1 and math.abs(y - touchY) < 1
end
calls, handler = recorder(true)
layer:registerScriptTouchHandler(handler)
layer:setTouchEnabled(true)
assert(layer:isTouchEnabled() and layer:getTouchMode() == 1 and layer:isSwallowsTouches())
stage.touchBegan(30, 40)
stage.touchMoved(31, 40)
assert(#calls == 2 and calls[1][1] == 'began' and calls[2][1] == 'moved' and around(30, 40, calls[1][2], calls[1][3]))
stage.touchEnded(31, 40)

local view = cc.ScrollView:create()   -- the engine has enabled its touches
assert(view:isTouchEnabled() and cc.Layer.isTouchEnabled(view))
cc.Layer.setTouchEnabled(view, false)
assert(not view:isTouchEnabled())
view:setTouchEnabled(true)
view:registerScriptTouchHandler(error, true)   -- ignored, because the view needs its touches for scrolling
view:unregisterScriptTouchHandler()
scene:addChild(view)
stage.touchBegan(30, 40)
assert(view:isDragging())
stage.touchEnded(30, 40)
view:removeFromParent()

layer:registerScriptTouchHandler(handler, false, nil, false)   -- nil counts as the number 0
assert(layer:isSwallowsTouches() == false)
layer:setSwallowsTouches(true)
assert(layer:isSwallowsTouches())

calls, handler = recorder()
layer:registerScriptTouchHandler(handler, true, -128)
stage.touchBegan(30, 40)
local points = calls[1][2]
assert(#calls == 1 and calls[1][1] == 'began' and #points == 3 and around(30, 40, unpack(points)) and points[3] == 0)
stage.touchBegan(90, 40, 1)
assert(calls[2][2][3] == 1)   -- the second finger
stage.touchEnded(90, 40, 1)
stage.touchEnded(30, 40)
layer:removeFromParent()   -- this also removes its listener, although that has a fixed priority
stage.step()
stage.touchBegan(30, 40)
stage.touchEnded(30, 40)
assert(#calls == 4)

-- A trail follows the finger, and its script gets the same touches.
local trail = cc.TouchTrailLayer:create '../../image/files/rgb.png'
scene:addChild(trail)
assert(not trail:isTouchEnabled())
calls, handler = recorder()
trail:registerScriptTouchHandler(handler, true)
trail:setTouchEnabled(true)
stage.touchBegan(30, 40)
assert(#calls == 1 and trail:getChildrenCount() == 1)
stage.touchEnded(30, 40)
trail:removeFromParent()

-- If a touch ends while a button is paused, the button isn't pressed any more, and reacts to the next touch.
local taps = 0
local function tap() taps = taps + 1 end
local widget = ccui.Layout:create()
widget:setSize {width = 480, height = 320}
widget:setTouchEnabled(true)
widget:addTouchEventListener(function(_, event) if event == 2 then tap() end end)
local control = cc.ControlButton:create('title', 'Sans', 99)
control:retain()
control:setPosition(240, 160)
control:registerControlEventHandler(tap, 32)
for i, button in ipairs {widget, control} do
    scene:addChild(button)
    stage.touchBegan(240, 160)
    assert(button:isHighlighted())
    button:pause()
    stage.touchEnded(240, 160)
    button:resume()
    stage.step()
    assert(not button:isHighlighted() and taps == i - 1)
    stage.tap(240, 160)
    assert(taps == i)
    button:removeFromParent()
end

-- Key and accelerometer events, for listeners and layers.
local BACK, MENU = 7, 15
calls, handler = recorder()
listener = cc.EventListenerKeyboard:create()
listener:registerScriptHandler(handler, 38)
dispatcher:addEventListenerWithFixedPriority(listener, 1)
stage.pressKey(BACK)
assert(#calls == 1 and calls[1][1] == BACK and tolua.type(calls[1][2]) == 'cc.EventKeyboard')
dispatcher:removeEventListener(listener)

calls, handler = recorder()
listener = cc.EventListenerAcceleration:create(handler)
dispatcher:addEventListenerWithFixedPriority(listener, 1)
stage.accelerate(0.1, 2, 3, 4)
assert(tolua.type(calls[1][1]) == 'cc.EventAcceleration' and calls[1][2] == 0.1 and calls[1][5] == 4)
dispatcher:removeEventListener(listener)

calls, handler = recorder()
layer = cc.Layer:create()
scene:addChild(layer)
layer:registerScriptKeypadHandler(handler)
layer:registerScriptAccelerateHandler(handler)
layer:setKeyboardEnabled(true)
layer:setAccelerometerEnabled(true)
for _, key in ipairs {BACK, 1, MENU} do stage.pressKey(key) end
stage.accelerate(1, 2, 3, 400000.015625)   -- the time on a machine that has run for days
assert(#calls == 3 and calls[1][1] == 'backClicked' and calls[2][1] == 'menuClicked')
assert(table.concat(calls[3], ' ') == '1 2 3 400000.015625')
layer:unregisterScriptKeypadHandler()
layer:setAccelerometerEnabled(false)
stage.pressKey(BACK)
stage.accelerate(1, 2, 3, 4)
assert(#calls == 3 and layer:isKeyboardEnabled())

-- Timers.
local scheduler = cc.Director:getInstance():getScheduler()
local seconds = 0
local entry = scheduler:scheduleScriptFunc(function(dt) seconds = seconds + dt end, nil, false)   -- every frame
stage.steps(3)
assert(seconds > 0)
scheduler:unscheduleScriptEntry(entry)
local before = seconds
stage.steps(2)
assert(seconds == before)
