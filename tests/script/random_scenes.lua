-- Changes scenes at random, with transitions, touches, pauses and events, also within handlers. In the end, the running
-- scene must get all events, and the sanitisers must find nothing. The random numbers are the same in each run.

local director = cc.Director:getInstance()
local dispatcher = director:getRunningScene():getEventDispatcher()

local seed = 7
local function random(limit)
    seed = seed * 16807 % 2147483647
    return seed % limit + 1
end
local function oneOf(list) return list[random(#list)] end

local changeSomething
local depth = 0
local function handler()
    if depth < 3 and random(6) == 1 then
        depth = depth + 1
        changeSomething()
        depth = depth - 1
    end
    return random(2) == 1
end

-- Scenes and their children. Some are retained, for a second visit; most are destroyed.
local scenes, nodes = {}, {}
local function newNode()
    local item = cc.MenuItemFont:create 'x'
    item:registerScriptTapHandler(handler)
    local node = oneOf {
        function() return cc.Node:create() end,
        function() return cc.Menu:create(item) end,
        function() return ccui.Button:create() end,
        function() return cc.ScrollView:create() end,
        function()
            local layer = cc.Layer:create()
            layer:registerScriptTouchHandler(handler, random(2) == 1)
            layer:setTouchEnabled(true)
            return layer
        end,
    }()
    node:registerScriptHandler(handler)
    for kind, first in pairs {OneByOne = 40, AllAtOnce = 44} do
        local listener = cc['EventListenerTouch' .. kind]:create()
        for type = first, first + 3 do listener:registerScriptHandler(handler, type) end
        dispatcher:addEventListenerWithSceneGraphPriority(listener, node)
    end
    dispatcher:addEventListenerWithSceneGraphPriority(cc.EventListenerCustom:create('news', handler), node)
    node:runAction(cc.RepeatForever:create(cc.Sequence:create(cc.DelayTime:create(0.1), cc.CallFunc:create(handler))))
    nodes[random(20)] = node
    return node
end
local function newScene()
    local scene = random(2) == 1 and cc.Scene:create() or cc.Scene:createWithPhysics()
    scene:registerScriptHandler(handler)
    for _ = 1, 3 do scene:addChild(newNode()) end
    if random(3) == 1 then scene:retain() end
    scenes[random(8)] = scene
    return scene
end
for i = 1, 8 do scenes[i] = newScene() end
for i = 1, 20 do nodes[i] = newNode() end

local transitions = {
    'MoveInL', 'SlideInR', 'ShrinkGrow', 'RotoZoom', 'JumpZoom', 'Fade', 'FlipX', 'ZoomFlipAngular', 'CrossFade',
    'TurnOffTiles', 'SplitCols', 'FadeTR', 'ProgressRadialCW', 'Scene',
}
local function anyScene()
    local scene = oneOf {newScene, function() return oneOf(scenes) end}()
    if scene:getTag() == nil then scene = newScene() end
    if random(3) == 1 then return scene end
    local transition = cc['Transition' .. oneOf(transitions)]:create(random(20) / 60, scene) or scene
    -- For a second use, or as the next scene of another transition.
    if random(9) == 1 then scenes[random(8)] = transition end
    return transition
end

local x, y = 240, 160
local changes = {
    function() director:replaceScene(anyScene()) end,
    function() director:pushScene(anyScene()) end,
    function() director:popToSceneStackLevel(random(3)) end,
    function()
        local scene = director:getRunningScene()
        if scene.finish then scene[oneOf {'finish', 'hideOutShowIn'}](scene) end
    end,
    function() stage.touchBegan(x, y) end,
    function() stage.touchMoved(random(480), random(320)) end,
    function() stage.touchEnded(x, y) end,
    function() dispatcher:dispatchEvent(cc.EventCustom:new 'news') end,
    function() dispatcher:setEnabled(random(2) == 1) end,
    function() oneOf(nodes)[oneOf {'pause', 'resume', 'removeFromParent', 'cleanup', 'stopAllActions'}](oneOf(nodes)) end,
    function() oneOf(scenes):addChild(newNode()) end,
    function() oneOf(nodes):addChild(oneOf(nodes)) end,
    function() oneOf(scenes):addChild(anyScene()) end,
    function() oneOf(scenes):setScheduler(cc.Scheduler:new()) end,
}
function changeSomething() oneOf(changes)() end

for frame = 1, 500 do
    for _ = 1, random(4) do changeSomething() end
    stage.step()
    if frame % 100 == 0 then
        local rest = depth
        depth = 3   -- the handlers do nothing any more
        dispatcher:setEnabled(true)
        director:replaceScene(cc.Scene:create())
        stage.steps(30)
        local scene, heard = director:getRunningScene(), {}
        local function hear(what) return function() heard[#heard + 1] = what return true end end
        assert(tolua.type(scene) == 'cc.Scene' and scene:isRunning())
        local touches = cc.EventListenerTouchOneByOne:create()
        touches:registerScriptHandler(hear 'touch', 40)
        dispatcher:addEventListenerWithSceneGraphPriority(touches, scene)
        dispatcher:addEventListenerWithSceneGraphPriority(cc.EventListenerCustom:create('news', hear 'news'), scene)
        stage.touchEnded(x, y)
        stage.tap(x, y)
        dispatcher:dispatchEvent(cc.EventCustom:new 'news')
        assert(table.concat(heard, ' ') == 'touch news', table.concat(heard, ' '))
        depth = rest
    end
end
depth = 3
