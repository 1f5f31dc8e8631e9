-- Menus: creation, layout and taps.

local scene = cc.Director:getInstance():getRunningScene()
local function nothing(...) return select('#', ...) == 0 end
local function picture(width)
    local node = cc.Node:create()
    node:setContentSize(width or 40, 40)
    return node
end
local function tap(x, y)   -- relative to the centre of the window, which is the origin of menus
    stage.touchBegan(240 + x, 160 + y)
    stage.touchEnded(240 + x, 160 + y)
end

cc.MenuItemFont:setFontSize(20)   -- for items that are created later

-- A tap calls the function of the item, with its tag and itself.
local button = cc.MenuItemSprite:create(picture(), picture(), nil)
local toggle = cc.MenuItemToggle:create(cc.MenuItemFont:create 'on', 'no item', cc.MenuItemImage:create())
local menu = cc.Menu:create(button, toggle)
scene:addChild(menu)
stage.step()
button:setTag(7)
toggle:setPosition(100, 0)
local heard = {}
local function hear(tag, item) heard = {tag, item, toggle:getSelectedIndex()} end
button:registerScriptTapHandler(hear)
toggle:registerScriptTapHandler(hear)
tap(0, 0)
assert(heard[1] == 7 and heard[2] == button and heard[3] == 0)
tap(100, 0)
assert(heard[1] == -1 and heard[2] == toggle and heard[3] == 1)
assert(tolua.type(toggle:getSelectedItem()) == 'cc.MenuItemImage')

heard = nil
button:unregisterScriptTapHandler()
tap(0, 0)
assert(heard == nil)
button:registerScriptTapHandler(function() menu:removeFromParent() end)   -- destroys the menu during its event
tap(0, 0)
stage.step()
assert(menu:getTag() == nil and button:getTag() == nil)

-- Creation and layout of items.
assert(nothing(cc.MenuItemImage:create 'one') and nothing(cc.MenuItemLabel:create()))
assert(cc.MenuItemImage:create('nowhere.png', nil, nil):isEnabled())
toggle = cc.MenuItemToggle:create 'no item'
assert(toggle:getSelectedItem() == nil and nothing(cc.MenuItemToggle:create()))
toggle:setSubItems {cc.MenuItemImage:create(), cc.MenuItemImage:create(), cc.MenuItemLabel:create(picture(70))}
toggle:setSelectedIndex(2)
toggle:setSelectedIndex(3)
assert(toggle:getSelectedIndex() == 2 and toggle:getContentSize().width == 70)

local label = cc.MenuItemFont:create 'text'
assert(label:getFontSizeObj() == 20 and tolua.type(label:getLabel()) == 'cc.Label' and label:rect().width > 0)

local items = {}
for i = 1, 3 do items[i] = cc.MenuItemSprite:create(picture(), nil) end
menu = cc.Menu:create(unpack(items))
menu:alignItemsInColumns(2, 1)
assert(items[1]:getPositionX() == -80 and items[2]:getPositionX() == 80 and items[3]:getPositionX() == 0)
menu:alignItemsInRows(1, 2)
assert(items[1]:getPositionX() < items[2]:getPositionX() and items[2]:getPositionX() == items[3]:getPositionX())
