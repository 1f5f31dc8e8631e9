-- An aquarium: a 3D layer with skinned fish, two lights and a particle emitter, between 2D nodes for the water and the
-- plants. A tap on a fish inflates it.

local SCENE, ANIMATION = 1, 3
local LIGHT_RADIUS, LIGHT_FOV, LIGHT_COLOR = 501, 502, 503
local POSE_AND_SHAPE = 3
local TOUCH_BEGAN = 40
local size = cc.Director:getInstance():getWinSize()

local function weeds(positions, height, color)
    local node = cc.DrawNode:create()
    for _, x in ipairs(positions) do
        local function at(y) return {x = x + 14 * math.sin(x + y / 38), y = y} end
        local top = height * (0.8 + 0.2 * math.sin(x))
        for y = 0, top, 8 do node:drawSegment(at(y), at(y + 8), 3 + 11 * (1 - y / top), color) end
    end
    return node
end

local function addLight(parent, x, y, z, radius, color)
    local light = H3D.addLightNode(parent, 'light', 0, 'LIGHTING', '')
    H3D.setNodeTransform(light, x, y, z, 0, 0, 0, 1, 1, 1)
    H3D.setNodeParamf(light, LIGHT_RADIUS, 0, radius)
    H3D.setNodeParamf(light, LIGHT_FOV, 0, 360)
    for i, value in ipairs(color) do H3D.setNodeParamf(light, LIGHT_COLOR, i - 1, value) end
end

local function swim(fish, time, seconds)
    local angle = fish.start + time * fish.speed
    local heading = math.deg(math.atan2(200 * math.sin(angle), fish.reach * math.cos(angle)))
    H3D.setNodeTransform(fish.node, fish.reach * math.sin(angle), fish.y + 15 * math.sin(3 * angle),
        200 * math.cos(angle), 12, heading, 0, fish.scale, fish.scale, fish.scale)
    H3D.setModelAnimParams(fish.node, 0, (time * 20 / fish.scale) % 16, 1)
    if fish.puffed then
        fish.puffed = math.max(fish.puffed - seconds / 2, 0)
        H3D.setModelMorpher(fish.node, 'puffed', fish.puffed)
    end
    H3D.updateModel(fish.node, POSE_AND_SHAPE)
end

function init()
    local fishScene = H3D.addResource(SCENE, 'fish/fish.scene.xml', 0)
    local swimming = H3D.addResource(ANIMATION, 'fish/swim.anim', 0)
    local bubbleScene = H3D.addResource(SCENE, 'bubbles/bubbles.scene.xml', 0)
    _h3d.load_resource()

    local tank = cc.Layer3D:create()
    tank:setPosition(size.width / 2, size.height / 2)
    local world = tank:get_camera()
    addLight(world, -200, 600, 700, 4000, {1.2, 1.1, 0.9})
    addLight(world, 400, -400, 250, 1000, {0.1, 0.9, 1})

    local school = {
        {scale = 1.6, y = 0, reach = 300, speed = 0.3, start = -0.9},
        {scale = 0.8, y = 180, reach = 380, speed = 0.45, start = 1.4},
        {scale = 0.6, y = -150, reach = 360, speed = 0.55, start = 2.6},
    }
    for _, fish in ipairs(school) do
        fish.node = H3D.addNodes(world, fishScene)
        H3D.setupModelAnimStage(fish.node, 0, swimming, 0, '', 0)
    end
    H3D.addCustomEffect(school[3].node, 0, 1, 0, 0.8, 1, 0.5)   -- it glows, once a second

    local bubbles = H3D.addNodes(world, bubbleScene)
    H3D.setNodeTransform(bubbles, 140, -310, 0, 90, 0, 0, 1, 1, 1)

    local time = 0
    tank:scheduleUpdateWithPriorityLua(function(seconds)
        time = time + seconds
        for _, fish in ipairs(school) do swim(fish, time, seconds) end
        H3D.updateEmitter(bubbles, seconds)
    end, 0)

    local taps = cc.EventListenerTouchOneByOne:create()
    taps:registerScriptHandler(function(touch)
        local position = touch:getLocation()
        local x, y = position.x - size.width / 2, position.y - size.height / 2
        if H3D.castRay(world, x, y, 1000, 0, 0, -2000, 1) == 0 then return end
        local _, mesh = H3D.getCastRayResult(0)
        for _, fish in ipairs(school) do
            if fish.node == H3D.getNodeParent(mesh) then fish.puffed = 1 end
        end
    end, TOUCH_BEGAN)
    tank:getEventDispatcher():addEventListenerWithSceneGraphPriority(taps, tank)

    local note = cc.Label:createWithSystemFont('Tap a fish', 'Sans', 28)
    note:setPosition(size.width / 2, size.height - 36)

    local scene = cc.Scene:create()
    scene:addChild(cc.LayerGradient:create({r = 40, g = 150, b = 200, a = 255}, {r = 4, g = 30, b = 70, a = 255}))
    scene:addChild(weeds({70, 190, 330, 520, 720, 880}, 460, {r = 0.03, g = 0.3, b = 0.33, a = 1}))
    scene:addChild(tank)
    scene:addChild(weeds({130, 420, 800}, 400, {r = 0.2, g = 0.65, b = 0.3, a = 1}))
    scene:addChild(note)
    cc.Director:getInstance():runWithScene(scene)
end
