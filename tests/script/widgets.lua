-- Widgets in scripts.

local scene = cc.Director:getInstance():getRunningScene()
local function nothing(...) return select('#', ...) == 0 end
local function same(a, b)
    for key, value in pairs(b) do assert(math.abs(a[key] - value) < 0.001, key .. ' is ' .. a[key]) end
end
local function put(widget, x, y)
    widget:setPosition(x, y)
    scene:addChild(widget)
    stage.step()
    return widget
end
local function box(width, height)
    local box = ccui.Layout:create()
    box:setSize {width = width, height = height}
    return box
end
local function tap(x, y)
    stage.touchBegan(x, y)
    stage.touchEnded(x, y)
end

-- Calls with invalid arguments change nothing.
local widget = put(box(50, 50), 0, 0)
assert(nothing(widget:setEnabled(false, 1)) and nothing(widget:setEnabled(1)) and widget:isEnabled())
widget:setEnabled(nil)
assert(not widget:isEnabled())
widget:setEnabled(true)
widget:setName(12)
assert(widget:getName() == '12')
widget:setSize(5)
same(widget:getSize(), {width = 50, height = 50})
widget:setSize {width = 10}
same(widget:getSize(), {width = 10, height = 0})
assert(widget:getLayoutParameter(1) == nil and nothing(widget:setLayoutParameter(nil)))

-- The function gets the widget and the number of the event. A widget has only one function.
widget:setSize {width = 50, height = 50}
local heard = {}
local function hear(sender, event) heard[#heard + 1] = {sender, event} end
local function events()
    local list = {}
    for i, entry in ipairs(heard) do list[i] = entry[2] end
    heard = {}
    return table.concat(list, ' ')
end
widget:addTouchEventListener(error)
widget:addTouchEventListener(hear)
tap(25, 25)
assert(heard[1][1] == widget and tolua.type(heard[1][1]) == 'ccui.Layout')
assert(events() == '0 2')
widget:addTouchEventListener()
widget:addTouchEventListener(hear, hear)
tap(25, 25)
assert(events() == '0 2')
widget:addTouchEventListener(nil)
tap(25, 25)
assert(events() == '')

-- A game can build its own widget on a plain one.
local own = put(ccui.Widget:new(), 25, 25)
own:setSize {width = 50, height = 50}
own:addTouchEventListener(hear)
tap(40, 40)
assert(events() == '0 2')
own:removeFromParent()

-- The function may close the screen of its widget. The Lua value of a destroyed widget is empty.
local button = ccui.Button:create()
button:setScale9Enabled(true)
button:setSize {width = 30, height = 30}
button:setPosition(25, 25)
button:addTouchEventListener(function() widget:removeFromParent() end)
widget:addChild(button)
stage.step()
tap(25, 25)
stage.step()
assert(button:getName() == nil and widget:getName() == nil)

-- A widget may also remove itself during a call of its function.
local view = put(ccui.ScrollView:create(), 0, 0)
view:addEventListenerScrollView(function() view:removeFromParent() end)
view:setInnerContainerSize {width = 0, height = 500}
assert(view:getName() == nil)

-- `new` creates the same widget as `create`.
for _, name in ipairs {
    'Widget', 'Layout', 'Button', 'CheckBox', 'ImageView', 'LoadingBar', 'Slider', 'Text', 'TextAtlas', 'TextBMFont',
    'TextField', 'ScrollView', 'ListView', 'PageView', 'RichText', 'RichTextBox',
} do
    local class = ccui[name]
    local made = class:new()
    assert(tolua.type(made) == 'ccui.' .. name)
    same(made:getSize(), class:create():getSize())
    if class.createInstance then assert(tolua.type(class:createInstance()) == 'ccui.' .. name) end
    put(made, 100, 100):removeFromParent()
end
assert(nothing(ccui.CheckBox:create('one', 'two')) and nothing(ccui.LoadingBar:create('x', {})))
assert(ccui.LoadingBar:create 'x':getPercent() == 0 and ccui.LoadingBar:create():getPercent() == 100)

-- The functions for events have the class in their names.
local slider = ccui.Slider:create()
assert(nothing(slider:addEventListener(hear)) and nothing(slider:addEventListenerSlider()))
slider:setPercent(33.9)
assert(slider:getPercent() == 33 and events() == '')
local audio = cc.SimpleAudioEngine:getInstance()
for percent = 0, 100 do   -- for 0.7, getMusicVolume returns 0.699999988
    audio:setMusicVolume(percent / 100)
    slider:setPercent(100 * audio:getMusicVolume())
    assert(slider:getPercent() == percent, percent)
end

local list = put(ccui.ListView:create(), 0, 0)
list:setSize {width = 100, height = 100}
for i = 1, 9 do list:pushBackCustomItem(box(100, 20)) end
list:pushBackCustomItem(nil)
assert(#list:getItems() == 9 and tolua.type(list:getItems()[1]) == 'ccui.Layout')
assert(list:getIndex(list:getItem(4)) == 4 and list:getItem(9) == nil and list:getItem(-1) == nil)
assert(list:getIndex(nil) == -1 and select('#', ccui.Helper:seekWidgetByTag(nil, 1)) == 1)
assert(list:getChildrenCount() == 9 and #list:getChildren() == 9)
stage.step()
list:addEventListenerScrollView(function(_, event) if event ~= 4 then hear(list, 's' .. event) end end)
list:addEventListenerListView(function(_, event) hear(list, 'l' .. event .. list:getCurSelectedIndex()) end)
stage.touchBegan(50, 90)
stage.touchMoved(50, 60)
stage.touchEnded(50, 60)
assert(events() == 'l00 s0 l10')
list:removeAllItems()
assert(#list:getItems() == 0)
local row = box(100, 20)   -- the row is already in the list when it enters the scene
row:registerScriptHandler(function(event) if event == 'enter' then hear(row, list:getIndex(row)) end end)
list:pushBackCustomItem(row)
assert(events() == '0')
list:removeFromParent()

local book = put(ccui.PageView:create(), 0, 0)
book:addPage(box(10, 10))
book:addEventListenerPageView(hear)
book:scrollToPage(0)
for _ = 1, 14 do stage.step() end
assert(events() == '0' and book:getPage(1) == nil and #book:getPages() == 1)
book:removeFromParent()

-- Layout parameters.
local parameter = ccui.LinearLayoutParameter:create()
parameter:setMargin {left = 5}
same(parameter:clone():getMargin(), {left = 5, top = 0, right = 0, bottom = 0})
assert(tolua.type(parameter:clone()) == 'ccui.LinearLayoutParameter')
assert(ccui.RelativeLayoutParameter:create():getLayoutType() == 2)

-- Rich texts.
local rich = put(ccui.RichText:create(), 100, 100)
local part = ccui.RichElementText:create(1, {r = 255, g = 0, b = 0}, 256 + 255, 'text', 'Sans', 20)
rich:pushBackElement(part)
rich:insertElement(ccui.RichElementText:create(1, {}, 255, 'text', 'Sans', 20), -3)
rich:formatText()
local both = rich:getSize().width
rich:removeElement(part)
rich:removeElement(7)
rich:formatText()
local one = rich:getSize().width
assert(one > 10 and math.abs(both - 2 * one) < 1)
rich:removeElement(0)
rich:formatText()
assert(rich:getSize().width == 0)
assert(nothing(ccui.RichElementImage:create(1, {}, 255, 'x')) and nothing(ccui.RichTextBox:create('x', 'y', 1)))

local element = ccui.RichTextBoxElementText:create('hi', 'Arial', 20)
assert(element:getText() == 'hi' and element:getFontName() == 'Arial' and element:getFontSize() == 20)
assert(element:getOutLine() == -1 and element:getUnderLineSize() == -1 and not element:getShadow())
same(element:getOutLineColor(), {r = 0, g = 0, b = 0, a = 255})
same(element:getUnderLineColor(), {r = 0, g = 0, b = 0, a = 0})
element:setOpacity(300)
assert(element:getOpacity() == 44)
element:setLinkUrl 'x'
assert(element:getLinkUrl() == 'x' and element:getTag() == 'x')
element:setTouchCallBack(error, 't')
assert(element:getTag() == 't')
local line = ccui.RichTextBox:create()
line:pushBackElement(element)
line:formatText()
local width = line:getSize().width
element:setText 'hi hi hi'
line:pushBackElement(ccui.RichTextBoxElementText:create('', 'Arial', 20))
line:formatText()
assert(line:getSize().width > 2 * width)   -- earlier changes take effect when an element is added
local text = ccui.RichTextBox:new()
assert(text:getTouchPriority() == -1 and text:initWithStr('a<br>b', 'Sans', 20, {width = 100, height = 50}))
same(text:getSize(), {width = 100, height = 50})

-- The nine-slice.
assert(cc.Scale9Sprite:create() and cc.Scale9Sprite:create 'missing.png' == nil)
assert(nothing(cc.Scale9Sprite:create({}, {})) and cc.Scale9Sprite:createWithSpriteFrameName 'missing' == nil)
local slice = cc.Scale9Sprite:new()
slice:setPreferredSize {width = 7, height = 8}
same(slice:getContentSize(), {width = 7, height = 8})
