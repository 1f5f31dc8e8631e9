-- The older controls: creation and events.

local files = cc.FileUtils:getInstance()
files:setSearchPaths {files:getSearchPaths()[1] .. '../../games/controls/res/'}
local scene = cc.Director:getInstance():getRunningScene()
local function nothing(...) return select('#', ...) == 0 end
local function sprite(name) return cc.Sprite:create(name .. '.png') end
local function put(node, x, y)
    node:setPosition(x, y)
    scene:addChild(node)
    stage.step()
    return node
end

local heard = {}
local function recorder(name)
    return function(...) heard[#heard + 1] = {name, ...} end
end
local function takeHeard()   -- the name and the second argument of each call
    local list = {}
    for i, call in ipairs(heard) do list[i] = call[1] .. tostring(call[3] or '') end
    heard = {}
    return table.concat(list, ' ')
end

-- A control calls one function for each bit of an event. The function gets the control and all bits.
local background = cc.Scale9Sprite:create()
background:setPreferredSize {width = 100, height = 40}
local button = put(cc.ControlButton:create(background), 100, 100)
button:registerControlEventHandler(recorder 'other', 32)
button:registerControlEventHandler(recorder 'f', 1 + 32)
stage.tap(100, 100)
assert(heard[1][2] == button and tolua.type(button) == 'cc.ControlButton')
assert(takeHeard() == 'f1 f32')
button:unregisterControlEventHandler(1 + 32)   -- removes the function of the lowest bit from all of these events
stage.tap(100, 100)
assert(takeHeard() == '')
button:registerControlEventHandler(recorder 'a', 1)
button:registerControlEventHandler(recorder 'b', 2.9)
assert(nothing(button:registerControlEventHandler(error)) and nothing(button:unregisterControlEventHandler()))
button:registerControlEventHandler(error, 512)
button:unregisterControlEventHandler(0)
button:sendActionsForControlEvents(3)
assert(takeHeard() == 'a3 b3 a3 b3')
button:registerControlEventHandler(nil, 1)
button:registerControlEventHandler(function() button:removeFromParent() end, -1)
stage.tap(100, 100)
stage.step()
assert(button:isPushed() == nil)

-- Creation.
assert(nothing(cc.ControlButton:create('title', 'Sans')) and nothing(cc.ControlButton:create(1, 2, 3, 4)))
assert(cc.ControlButton:create('title', 'Sans', 20):getTitleForState(8) == 'title')
assert(cc.ControlButton:create(cc.Label:create(), cc.Scale9Sprite:create()))
assert(cc.ControlSlider:create('track.png', 'none.png', 'none.png') == nil)
assert(cc.ControlPotentiometer:create('none.png', 'none.png', 'none.png') == nil)
assert(nothing(cc.ControlSlider:create('one', 'two')))
local minus, plus = sprite 'stepper_minus', sprite 'stepper_plus'
local function part() return sprite 'knob_thumb' end
assert(cc.ControlSwitch:create(part(), part(), part(), part(), nil, nil))
local slider = cc.ControlSlider:create(minus, plus, sprite 'knob_thumb')
assert(slider:getBackgroundSprite() == minus and slider:getMaximumAllowedValue() == 1)
local parts = {}   -- removed from their parent; arguments are retained during a call
for i = 1, 4 do
    parts[i] = sprite 'knob_thumb'
    scene:addChild(parts[i])
end
parts[1]:registerScriptHandler(function() parts[2]:removeFromParent() end)
stage.step()
assert(cc.ControlSlider:create(unpack(parts)):getProgressSprite() == parts[2])
local stepper = cc.ControlStepper:create(sprite 'stepper_minus', sprite 'stepper_plus')
stepper:setValue(0.1)
assert(stepper:getValue() == 0.1)
for _, name in ipairs {
    'ControlHuePicker', 'ControlSaturationBrightnessPicker', 'ControlColourPicker', 'ControlPotentiometer',
    'ControlSlider', 'ControlStepper', 'ControlSwitch', 'EditBox', 'ScrollView', 'TableViewCell', 'TableView',
} do
    local made = cc[name]:new()
    assert(tolua.type(made) == 'cc.' .. name)
    put(made, 0, 0):removeFromParent()
end

-- Only touches and the picker's own functions report a new colour.
local picker = put(cc.ControlColourPicker:create(), 300, 200)
picker:registerControlEventHandler(recorder 'colour', 256)
picker:setColor {r = 255, g = 0, b = 0}
assert(takeHeard() == '' and tolua.type(picker:getcolourPicker()) == 'cc.ControlSaturationBrightnessPicker')
picker:getHuePicker():setHue(120)
picker:hueSliderValueChanged(picker:getHuePicker(), 256)
assert(takeHeard() == 'colour256' and picker:getColor().g == 255 and picker:getColor().r == 0)
picker:hueSliderValueChanged(picker, 256)
picker:removeFromParent()

-- A scroll view only reports that it has moved.
local view = put(cc.ScrollView:create {width = 100, height = 100}, 0, 0)
view:registerScriptHandler(recorder 'scroll', 0)
view:registerScriptHandler(recorder 'zoom', 1.5)
view:setContentOffset {x = 5, y = 5}
assert(takeHeard() == '')
view:setDelegate()
view:setContentOffset {x = 6, y = 6}
view:setZoomScale(2)
assert(#heard == 3 and heard[1][2] == '' and takeHeard() == 'scroll zoom scroll')
assert(nothing(view:setZoomScale(2, {})) and nothing(view:getZoomScale(1)))
assert(cc.ScrollView:create():getViewSize().width == 200 and cc.ScrollView:create({}, nil):getContainer())
view:removeFromParent()

-- A table gets its rows from handlers. The handler for the size returns the height first.
local list = cc.TableView:create {width = 100, height = 100}
local rows, made = 1000, 0
list:registerScriptHandler(function(_, index) return index == 0 and 60 or 40 end, 6)
list:registerScriptHandler(function(view, index)
    made = made + 1
    return view:dequeueCell() or cc.TableViewCell:create()
end, 7)
list:registerScriptHandler(function() return rows + 0.9 end, 8)
put(list, 0, 0)
assert(made == 0)
list:setVerticalFillOrder(0)
list:reloadData()
assert(list:getContentSize().height == 40020 and made == 3 and list:cellAtIndex(1):getPositionY() == 40020 - 100)
assert(list:cellAtIndex(99) == nil and list:getDirection() == 1)

list:registerScriptHandler(recorder 'scroll', 0)
for kind, name in pairs {[2] = 'touched', [3] = 'highlight', [4] = 'unhighlight'} do
    list:registerScriptHandler(recorder(name), kind)
end
stage.tap(50, 80)
assert(takeHeard() == '')
list:setDelegate()
stage.tap(50, 80)
assert(heard[1][2] == list and heard[1][3]:getIdx() == 0 and #heard == 3)
assert(heard[1][1] == 'highlight' and heard[2][1] == 'unhighlight' and heard[3][1] == 'touched')
takeHeard()
list:unregisterScriptHandler(2)
list:setContentOffset {x = 0, y = 0}
assert(heard[1][1] == 'scroll' and heard[1][2] == list and takeHeard() == 'scroll')

-- Handlers may return invalid values or fail.
stage.takeLog()
for _, answer in ipairs {-5, 'x', 1 / 0, cc.Node:create()} do
    list:registerScriptHandler(function() return answer end, 7)
    list:reloadData()
    assert(list:getContainer():getChildrenCount() == 0)
end
list:registerScriptHandler(function() error 'broken' end, 8)
list:reloadData()
assert(stage.takeLog():find 'broken' and list:getContentSize().height == 0)
list:registerScriptHandler(function() return 3 end, 8)
list:registerScriptHandler(function() return cc.TableViewCell:create() end, 7)
list:reloadData()
-- The cell's handler runs when the cell leaves the table.
list:cellAtIndex(0):registerScriptHandler(function() list:setContainer(cc.Node:create()) end)
list:registerScriptHandler(function() list:removeFromParent() end, 4)
list:reloadData()
stage.tap(50, 80)
stage.step()
assert(list:getDirection() == nil)

-- An edit box reports changes of its text.
local box = cc.EditBox:create({width = 100, height = 40}, cc.Scale9Sprite:create(), nil, cc.Scale9Sprite:create())
assert(cc.EditBox:create({width = 100, height = 40}, nil) == nil and box:getText() == '')
assert(box:getBackgroundSpriteForState(2) ~= box:getBackgroundSpriteForState(4))
put(box, 100, 100)
takeHeard()
box:registerScriptEditBoxHandler(error)
box:registerScriptEditBoxHandler(function(event, sender)
    assert(sender == box)
    heard[#heard + 1] = {event}
end)
stage.tap(100, 100)
stage.type 'a'
stage.type 'b'
box:detachWithIME()   -- has no effect
stage.type 'c\n'
assert(takeHeard() == 'began changed changed changed ended return' and box:getText() == 'abc')
box:unregisterScriptEditBoxHandler()
stage.tap(100, 100)
box:registerScriptEditBoxHandler(function() box:removeFromParent() end)
stage.type '\n'
stage.step()
assert(box:getText() == nil)
