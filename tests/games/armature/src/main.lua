-- Two robots with skeletal animations: Bolt is loaded from a JSON file, and Tin from an XML file by another thread.
-- Each holds a pinwheel, which is an armature itself. They jump from time to time, or when they are tapped, and hold
-- another toy afterwards.

local TOUCH_BEGAN = 40
local COMPLETE, LOOP_COMPLETE = 1, 2   -- types of movement events

local files = ccs.ArmatureDataManager:getInstance()
local scene, robots = nil, {}

local function put(node, x, y)
    scene:addChild(node)
    node:setPosition(x, y)
    return node
end

local function note(text, x, y, size) return put(cc.Label:createWithSystemFont(text, 'Sans', size), x, y) end

--- Shows the name of a frame event below the bone that caused it.
local function showEvent(bone, event)
    local word = note(event, bone:convertToWorldSpace {x = 0, y = 0}.x, bone:getArmature():getPositionY() - 24, 20)
    word:runAction(cc.MoveBy:create(0.8, {x = -130, y = 0}))
    word:runAction(cc.Sequence:create(cc.FadeOut:create(0.8), cc.RemoveSelf:create()))
end

local function swapToy(robot)
    local toy = robot:getBone 'toy'
    toy:changeDisplayWithIndex(1 - toy:getDisplayManager():getCurrentDisplayIndex(), true)
end

local function addRobot(name, caption, x, loopsPerJump)
    local robot = put(ccs.Armature:create(name), x, 160)
    robot:setScale(1.3)
    robots[#robots + 1] = robot
    note(caption, x, 60, 24)

    local animation, loops = robot:getAnimation(), 0
    animation:setFrameEventCallFunc(showEvent)
    animation:setMovementEventCallFunc(function(_, event)
        if event == LOOP_COMPLETE then
            loops = loops + 1
            if loops % loopsPerJump == 0 then animation:play 'jump' end
        elseif event == COMPLETE then
            swapToy(robot)
            animation:play 'walk'
        end
    end)
    animation:play 'walk'
    return robot
end

function init()
    scene = cc.Scene:create()
    put(cc.LayerColor:create {r = 58, g = 76, b = 122, a = 255}, 0, 0)
    put(cc.LayerColor:create({r = 44, g = 96, b = 84, a = 255}, 960, 164), 0, 0)

    files:addArmatureFileInfo 'bolt.ExportJson'
    local bolt = addRobot('bolt', 'Bolt, from JSON', 280, 2)
    bolt:getBone('toy'):getChildArmature():getAnimation():play 'spin'   -- in Tin's file, keyframes start this animation
    files:addArmatureFileInfoAsync('robots.png', 'robots.plist', 'tin.xml', function()
        addRobot('tin', 'Tin, from XML', 640, 3)
    end)

    local listener = cc.EventListenerTouchOneByOne:create()
    listener:registerScriptHandler(function(touch)
        local at = touch:getLocation()
        for _, robot in ipairs(robots) do
            if robot:getBoneAtPoint(at.x, at.y) then robot:getAnimation():play 'jump' end
        end
    end, TOUCH_BEGAN)
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
    cc.Director:getInstance():runWithScene(scene)
end
