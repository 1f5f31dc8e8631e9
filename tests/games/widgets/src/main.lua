-- Shows all widgets on several pages. The arrows change the page, and until the first touch, it also changes every
-- three seconds.

local kit = require 'src.kit'

local names = {'buttons', 'bars', 'texts', 'layouts', 'lists', 'scrolling', 'input', 'rich'}
local secondsAPage = 3

cc.FileUtils:getInstance():addSearchPath '../text/res'   -- for the fonts of that game
local director = cc.Director:getInstance()
director:setProjection(0)   -- orthographic, so that a pixel of an image covers exactly one pixel of the window

local scene = cc.Scene:create()
local background = kit.panel(960, 640, {r = 214, g = 226, b = 238})
scene:addChild(background)

local page, current, title

local function show(index)
    current = (index - 1) % #names + 1
    if page then page:removeFromParent() end
    page = kit.panel(920, 500)
    page:setPosition(20, 70)
    background:addChild(page)
    title:setString(current .. '. ' .. names[current])
    require('src.pages.' .. names[current])(page)
end

title = kit.text('', 28)
title:setPosition(480, 606)
background:addChild(title)
for step, sign in pairs {[-1] = '<', [1] = '>'} do
    local arrow = kit.button(sign, 70, 48, function() show(current + step) end)
    arrow:setPosition(480 + step * 60, 36)
    background:addChild(arrow)
end
show(1)

local scheduler = director:getScheduler()
local turning = scheduler:scheduleScriptFunc(function() show(current + 1) end, secondsAPage, false)
local touches = cc.EventListenerTouchOneByOne:create()
touches:registerScriptHandler(function()
    scheduler:unscheduleScriptEntry(turning)
    return false
end, kit.TOUCH_BEGAN)
scene:getEventDispatcher():addEventListenerWithFixedPriority(touches, -1)   -- called before the widgets
director:runWithScene(scene)
