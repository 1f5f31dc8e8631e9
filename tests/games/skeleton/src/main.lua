-- Shows a skeleton file with two skins: transitions between animations, two animations at the same time, and events.
-- Above them are models from an OBJ file. All figures jump after a tap.

local TOUCH_BEGAN = 40   -- event type for registerScriptHandler
local BODY, ARM = 0, 1   -- tracks: an animation of the higher track overrides that of the lower one
local GROUND = 90

local scene = cc.Scene:create()

local function put(node, x, y)
    scene:addChild(node)
    node:setPosition(x, y)
    return node
end

local function note(text, x, y) return put(cc.Label:createWithSystemFont(text, 'Sans', 16), x, y) end

local walkers = {}
local function walker(skin, x, caption)
    local figure = put(sp.SkeletonAnimation:create('walker.json', 'walker.atlas'), x, GROUND)
    figure:setSkin(skin)
    figure:setSlotsToSetupPose()   -- shows the attachments of the skin
    for _, from in ipairs {'idle', 'walk', 'jump'} do
        for _, to in ipairs {'idle', 'walk', 'jump'} do figure:setMix(from, to, 0.2) end
    end
    figure:setAnimation(BODY, 'walk', true)
    note(caption, x, 40)
    walkers[#walkers + 1] = figure
    return figure
end

local function showEvents(x)
    walker('ranger', x, 'events'):registerSpEventHandler(function(event)
        if event.type ~= 'event' then return end
        local sound = note(event.eventData.stringValue, x + 55, GROUND)
        sound:runAction(cc.Sequence:create(
            cc.Spawn:create(cc.MoveBy:create(1, {x = -150, y = -20}), cc.FadeOut:create(1)), cc.RemoveSelf:create()))
    end)
end

local function showMixing(x)
    local figure = walker('robot', x, 'idle, walk, jump')
    local function queueRound()
        figure:addAnimation(BODY, 'idle', true, 0.8)
        figure:addAnimation(BODY, 'walk', true, 2)
        figure:addAnimation(BODY, 'jump', false, 1.6)
    end
    figure:setAnimation(BODY, 'jump', false)
    queueRound()
    figure:registerSpEventHandler(function(event)
        if event.type == 'start' and event.animation == 'jump' then queueRound() end
    end)
end

local function showTracksAndSkins(x)
    local figure = walker('ranger', x, 'two tracks, two skins')
    local skin = 'ranger'
    figure:setAnimation(ARM, 'wave', true)
    figure:registerSpEventHandler(function(event)
        if event.type ~= 'complete' or event.trackIndex ~= ARM then return end
        skin = skin == 'ranger' and 'robot' or 'ranger'
        figure:setSkin(skin)
    end)
end

local function showGhost(x)
    local figure = walker('ranger', x, 'tinted, slow, mirrored')
    figure:setColor {r = 150, g = 220, b = 255}
    figure:setOpacity(150)
    figure:setTimeScale(0.3)
    figure:setScaleX(-1)
end

local function showBones(x)
    local figure = walker('robot', x, 'bones and slots')
    figure:setDebugBones(true)
    figure:setDebugSlots(true)
end

local function lighthouse(x, tilt)
    local model = put(cc.Sprite3D:create 'lighthouse.obj', x, 420)
    model:setScale(40)
    model:scheduleUpdateWithPriorityLua(function(seconds)
        model:setRotation3D {x = 0, y = model:getRotation3D().y + 40 * seconds, z = tilt}
    end, 0)
    return model
end

local function jumpAtTaps()
    local listener = cc.EventListenerTouchOneByOne:create()
    listener:registerScriptHandler(function()
        for _, figure in ipairs(walkers) do
            figure:setAnimation(BODY, 'jump', false)
            figure:addAnimation(BODY, 'walk', true)
        end
    end, TOUCH_BEGAN)
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
end

function init()
    put(cc.LayerGradient:create({r = 30, g = 36, b = 80, a = 255}, {r = 150, g = 115, b = 135, a = 255}), 0, 0)
    put(cc.LayerColor:create({r = 62, g = 84, b = 78, a = 255}, 960, GROUND + 20), 0, 0)
    lighthouse(240, -15):setColor {r = 150, g = 220, b = 255}
    lighthouse(480, 0)
    lighthouse(720, 15):setOpacity(110)
    for i, show in ipairs {showEvents, showMixing, showTracksAndSkins, showGhost, showBones} do show(190 * i - 95) end
    jumpAtTaps()
    cc.Director:getInstance():runWithScene(scene)
end
