-- Shows files of the studio editor: a layout with animations in the newer format, a layout in the older format, and a
-- scene with components. The next page appears after a tap on the title, and every three seconds until the first touch.

local TOUCH_ENDED, TOUCH_BEGAN = 2, 40   -- touch event of a widget, and event type for registerScriptHandler
local secondsAPage = 3

local files, director = cc.FileUtils:getInstance(), cc.Director:getInstance()
files:addSearchPath '../effects/res'      -- for the map and the fire in the scene
files:addSearchPath '../../../game/res'   -- for a sound
director:setProjection(0)

local function onTap(widget, action)
    widget:addTouchEventListener(function(_, event)
        if event == TOUCH_ENDED then action() end
    end)
end

local function newerLayout()
    local root = ccs.GUIReader:getInstance():widgetFromJsonFile 'ui/newer.json'
    local function find(name) return ccui.Helper:seekWidgetByName(root, name) end
    find('slider'):addEventListenerSlider(function(slider) find('bar'):setPercent(slider:getPercent()) end)

    local animations, landings = ccs.ActionManagerEx:getInstance(), 0
    local function drop()
        animations:playActionByName('newer.json', 'drop', cc.CallFunc:create(function()
            landings = landings + 1
            find('gold'):setString('Gold ' .. landings)
        end))
    end
    onTap(find 'again', drop)
    drop()
    animations:playActionByName('newer.json', 'roll')
    return root
end

local function olderLayout() return ccs.GUIReader:getInstance():widgetFromJsonFile 'ui/older.json' end

-- Scripts have to run the triggers of a scene themselves. This game supports one kind of action, and no conditions.
local triggers
function __onParseConfig(_, text) triggers = require('cjson').decode(text) end

local function raise(eventId)
    for _, trigger in ipairs(triggers) do
        if trigger.events[1].id == eventId then
            ccs.SceneReader:getInstance():getNodeByTag(trigger.actions[1].tag):runAction(cc.RotateBy:create(1, 360))
        end
    end
end

local function meadow()
    local reader = ccs.SceneReader:getInstance()
    local frame = ccui.Layout:create()
    frame:setSize {width = 920, height = 500}
    frame:setClippingEnabled(true)
    frame:addChild(reader:createNodeWithSceneFile 'scene/meadow.json')

    local facts = reader:getNodeByTag(3):getComponent 'facts'
    local caption = ccui.Text:create(('%s, %d lives'):format(facts:getString 'name', facts:getInt 'lives'), 'Sans', 24)
    caption:setPosition(220, 220)
    frame:addChild(caption)

    local sign = reader:getNodeByTag(7)
    onTap(sign:getComponent('sign'):getNode(), function()
        sign:getComponent('bell'):playEffect()
        raise(100)
    end)
    return frame
end

local scene = cc.Scene:create()
scene:addChild(cc.LayerColor:create {r = 214, g = 226, b = 238, a = 255})
local title = ccui.Text:create('', 'Sans', 28)
title:setColor {r = 38, g = 54, b = 74}
title:setPosition(480, 606)
scene:addChild(title)

local pages, current, page = {newerLayout, olderLayout, meadow}, 0, nil
local function turn()
    current = current % #pages + 1
    if page then page:removeFromParent() end
    page = pages[current]()
    page:setPosition(20, 70)
    scene:addChild(page)
    title:setString(('Page %d of %d  >'):format(current, #pages))
end
onTap(title, turn)
turn()

local scheduler = director:getScheduler()
local turning = scheduler:scheduleScriptFunc(turn, secondsAPage, false)
local touches = cc.EventListenerTouchOneByOne:create()
touches:registerScriptHandler(function()
    scheduler:unscheduleScriptEntry(turning)
    return false
end, TOUCH_BEGAN)
scene:getEventDispatcher():addEventListenerWithFixedPriority(touches, -1)   -- called before the widgets
director:runWithScene(scene)
