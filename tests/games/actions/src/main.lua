-- Shows all actions, easing functions, grid effects and transitions, one after the other. A faint bird shows the final
-- state of each action. A tap shows the next scene at once. "page" in config.json is the number of the first scene.

local TOUCH_BEGAN = 40   -- event type for registerScriptHandler

local director = cc.Director:getInstance()
local width, height = 960, 640

local function point(x, y) return {x = x, y = y} end
local function size(columns, rows) return {width = columns, height = rows} end

local function put(parent, node, x, y)
    parent:addChild(node)
    node:setPosition(x or 0, y or 0)
    return node
end

local function note(parent, text, x, y, size)
    return put(parent, cc.Label:createWithSystemFont(text, 'Sans', size), x, y)
end

local function bird(scale)
    local bird = cc.Sprite:create('bird.png', {x = 0, y = 0, width = 96, height = 96})
    bird:setScale(scale or 0.6)
    return bird
end

local function flapping(times)
    local animation = cc.Animation:create()
    for i = 0, 3 do
        animation:addSpriteFrameWithTexture(bird():getTexture(), {x = 96 * i, y = 0, width = 96, height = 96})
    end
    animation:setDelayPerUnit(0.1)
    animation:setLoops(times or 1)
    return cc.Animate:create(animation)
end

local function again(...) return cc.RepeatForever:create(cc.Sequence:create(...)) end

-- The scenes in their order. Each has a name, a duration in seconds, a function that fills it, and optionally one that
-- creates a transition to it.

local program = {}
local function play(name, seconds, fill, lead)
    program[#program + 1] = {name = name, seconds = seconds, fill = fill, lead = lead}
end

-- ---- actions, several in each scene

--- Adds a scene with several cells. Each entry of `list` has a name and a function that fills its cell.
local function cells(name, columns, list)
    play(name, 6, function(scene)
        put(scene, cc.LayerColor:create {r = 206, g = 232, b = 246, a = 255})
        local cellWidth = width / columns
        for i, cell in ipairs(list) do
            local column, row = (i - 1) % columns, math.floor((i - 1) / columns)
            local node = put(scene, cc.Node:create(), cellWidth * (column + 0.5), 515 - 185 * row)
            local paper = cc.LayerColor:create({r = 255, g = 255, b = 255, a = 110}, cellWidth - 8, 172)
            put(node, paper, 4 - cellWidth / 2, -86)
            note(node, cell[1], 0, 74, 13):setTextColor {r = 20, g = 60, b = 90, a = 255}
            cell[2](node)
        end
    end)
end

--- Returns a function that fills a cell: a bird repeats the action there, always from the same state. The action must
--- take two seconds. `prepare` sets the state, and `make` can create another node than a bird.
local function run(action, prepare, make)
    prepare = prepare or function() end
    return function(node)
        local action = action()
        local hero, ghost, path = (make or bird)(), (make or bird)(), cc.DrawNode:create()
        local function reset(hero)
            hero:setPosition(-42, -30)
            prepare(hero)
        end
        put(node, path)
        local faint = put(node, cc.Node:create())
        faint:setCascadeOpacityEnabled(true)
        faint:setOpacity(70)
        put(faint, ghost)
        reset(ghost)
        local rehearsal = action:clone()
        rehearsal:startWithTarget(ghost)
        local x, y = ghost:getPosition()
        for i = 0, 60 do
            rehearsal:update(i / 60)
            local nowX, nowY = ghost:getPosition()
            if nowX ~= x or nowY ~= y then path:drawDot(point(nowX, nowY), 1.5, {r = 0.2, g = 0.5, b = 0.7, a = 1}) end
            x, y = nowX, nowY
        end
        rehearsal:stop()

        put(node, hero)
        hero:runAction(again(cc.CallFunc:create(reset), cc.DelayTime:create(0.4), action, cc.DelayTime:create(0.6)))
    end
end

local function center(bird) bird:setPosition(0, -8) end

local hops = {point(-42, -30), point(-20, 30), point(10, -30), point(42, 30)}
local hopsOn = {point(0, 0), point(22, 60), point(52, 0), point(84, 60)}

local function splineTo()
    local spline = cc.CardinalSplineTo:new()
    spline:initWithDuration(2, hops, 1)
    return spline
end

--- A node for ActionTween, which changes its property sliderXPosition.
local function dayAndNight()
    local function cut(picture) return cc.Sprite:create(picture, {x = 560, y = 290, width = 160, height = 110}) end
    return cc.ControlSwitch:create(cut 'day.png', cut 'day.png', cut 'night.png', bird())
end

cells('Actions that move', 5, {
    {'MoveTo', run(function() return cc.MoveTo:create(2, point(42, 30)) end)},
    {'MoveBy', run(function() return cc.MoveBy:create(2, point(84, 0)) end)},
    {'JumpTo', run(function() return cc.JumpTo:create(2, point(42, 0), 50, 2) end)},
    {'JumpBy', run(function() return cc.JumpBy:create(2, point(84, 0), 70, 1) end)},
    {'BezierTo', run(function() return cc.BezierTo:create(2, {point(-80, 90), point(90, 60), point(42, -30)}) end)},
    {'BezierBy', run(function() return cc.BezierBy:create(2, {point(100, 10), point(-20, 80), point(84, 60)}) end)},
    {'CardinalSplineTo, tension 1', run(splineTo)},
    {'CardinalSplineBy, tension 0', run(function() return cc.CardinalSplineBy:create(2, hopsOn, 0) end)},
    {'CatmullRomTo', run(function() return cc.CatmullRomTo:create(2, hops) end)},
    {'CatmullRomBy', run(function() return cc.CatmullRomBy:create(2, hopsOn) end)},
    {'Shake3D', run(function() return cc.Shake3D:create(2, 30, 0, 30, 4) end, center)},
    {'Place', run(function()
        return cc.Sequence:create(cc.DelayTime:create(1), cc.Place:create(point(42, 30)), cc.DelayTime:create(1))
    end)},
    {'ActionTween', run(function() return cc.ActionTween:create(2, 'sliderXPosition', 0, -112) end,
        center, dayAndNight)},
})

local function timer()
    local timer = cc.ProgressTimer:create(bird())
    timer:setScale(0.6)
    return timer
end

cells('Actions that change a look', 5, {
    {'ScaleTo', run(function() return cc.ScaleTo:create(2, 1) end, function(bird) center(bird) bird:setScale(0.3) end)},
    {'ScaleBy, flat', run(function() return cc.ScaleBy:create(2, 1.6, 0.6) end,
        function(bird) center(bird) bird:setScale(0.6) end)},
    {'SkewTo', run(function() return cc.SkewTo:create(2, 40, 0) end,
        function(bird) center(bird) bird:setSkewX(-40) end)},
    {'SkewBy', run(function() return cc.SkewBy:create(2, 0, 40) end, function(bird) center(bird) bird:setSkewY(0) end)},
    {'RotateTo, the short way', run(function() return cc.RotateTo:create(2, 45) end,
        function(bird) center(bird) bird:setRotation(315) end)},
    {'RotateBy', run(function() return cc.RotateBy:create(2, 360 + 90) end,
        function(bird) center(bird) bird:setRotation(0) end)},
    {'FadeTo', run(function() return cc.FadeTo:create(2, 80) end,
        function(bird) center(bird) bird:setOpacity(255) end)},
    {'FadeIn', run(function() return cc.FadeIn:create(2) end, function(bird) center(bird) bird:setOpacity(0) end)},
    {'FadeOut', run(function() return cc.FadeOut:create(2) end, function(bird) center(bird) bird:setOpacity(255) end)},
    {'TintTo', run(function() return cc.TintTo:create(2, 255, 90, 90) end,
        function(bird) center(bird) bird:setColor {r = 255, g = 255, b = 255} end)},
    {'TintBy', run(function() return cc.TintBy:create(2, 0, -60, -160) end,
        function(bird) center(bird) bird:setColor {r = 255, g = 255, b = 255} end)},
    {'Blink', run(function() return cc.Blink:create(2, 5) end, center)},
    {'ProgressTo', run(function() return cc.ProgressTo:create(2, 100) end,
        function(timer) center(timer) timer:setPercentage(0) end, timer)},
    {'ProgressFromTo', run(function() return cc.ProgressFromTo:create(2, 80, 30) end, center, timer)},
    {'OrbitCamera', run(function() return cc.OrbitCamera:create(2, 1, 0, 0, 360, 20, 0) end, center)},
})

--- Returns a function that fills a cell: a bird repeats the action there, and isn't reset in between.
local function runs(action, x, y)
    return function(node)
        local bird = put(node, bird(), x or -42, y or -30)
        bird:runAction(action(bird))
        return bird
    end
end

local function toAndFro(seconds)
    local move = cc.MoveBy:create(seconds, point(84, 0))
    return cc.Sequence:create(move, move:reverse())
end

cells('Actions made of others, and instant ones', 5, {
    {'Sequence', runs(function()
        local side, up = cc.MoveBy:create(0.8, point(84, 0)), cc.MoveBy:create(0.6, point(0, 60))
        return again(side, up, side:reverse(), up:reverse())
    end)},
    {'Spawn', runs(function()
        return again(cc.Spawn:create(toAndFro(1), cc.RotateBy:create(2, 360), cc.JumpBy:create(2, point(0, 0), 40, 4)))
    end)},
    {'Repeat, three times', runs(function()
        return cc.Repeat:create(cc.JumpBy:create(0.6, point(28, 0), 50, 1), 3)
    end)},
    {'RepeatForever', runs(function() return cc.RepeatForever:create(toAndFro(0.7)) end)},
    {'Speed, faster and faster', runs(function(bird)
        local speed = cc.Speed:create(cc.RepeatForever:create(toAndFro(2)), 1)
        bird:scheduleUpdateWithPriorityLua(function(seconds) speed:setSpeed(speed:getSpeed() + seconds) end, 0)
        return speed
    end)},
    {'TargetedAction', function(node)
        local other = put(node, bird(), -42, -34)
        local turn = cc.TargetedAction:create(other, cc.RotateBy:create(0.6, 360))
        runs(function() return again(toAndFro(0.8), turn) end, -42, 24)(node)
    end},
    {'DelayTime', runs(function() return again(toAndFro(0.5), cc.DelayTime:create(0.5)) end)},
    {'Animate', runs(function() return cc.RepeatForever:create(flapping()) end, 0, -8)},
    {'Follow', function(node)
        local window = put(node, cc.ClippingNode:create(cc.LayerColor:create({r = 0, g = 0, b = 0, a = 255}, 160, 130)))
        window:getStencil():setPosition(-80, -78)
        local world = put(put(window, cc.Node:create(), -width / 2, -height / 2 - 13), cc.Node:create())
        put(world, cc.Sprite:create 'day.png', 480, 320)
        local hero = put(world, bird(), 300, 240)
        hero:runAction(again(cc.MoveBy:create(2, point(300, 60)), cc.MoveBy:create(2, point(-300, -60))))
        world:runAction(cc.Follow:create(hero))
    end},
    {'Show and Hide', runs(function()
        return again(cc.Hide:create(), cc.DelayTime:create(0.4), cc.Show:create(), cc.DelayTime:create(0.4))
    end, 0, -8)},
    {'ToggleVisibility', runs(function()
        return again(cc.ToggleVisibility:create(), cc.DelayTime:create(0.6))
    end, 0, -8)},
    {'FlipX and FlipY', runs(function()
        local move = cc.MoveBy:create(1, point(84, 0))
        return again(move, cc.FlipX:create(true), cc.FlipY:create(true), move:reverse(), cc.FlipX:create(false),
            cc.FlipY:create(false))
    end)},
    {'RemoveSelf', runs(function()
        return cc.Sequence:create(cc.MoveBy:create(2, point(84, 40)), cc.RemoveSelf:create())
    end)},
    {'CallFunc', function(node)
        local count, label = 0, note(node, '0', 0, 30, 30)
        label:setTextColor {r = 20, g = 60, b = 90, a = 255}
        local function add()
            count = count + 1
            label:setString(tostring(count))
        end
        runs(function() return again(toAndFro(0.4), cc.CallFunc:create(add)) end)(node)
    end},
    {'ActionCamera', runs(function(bird)
        local camera, time = cc.ActionCamera:new(), 0
        camera:setDuration(60)
        bird:scheduleUpdateWithPriorityLua(function(seconds)
            time = time + seconds
            camera:setEye(math.sin(2 * time), 0, 1.5)
        end, 0)
        return camera
    end, 0, -8)},
})

-- ---- easing functions: a ball moves along the curve of each

local function own(name, prepare)
    return function(action)
        local ease = cc[name]:create(action)
        prepare(ease)
        return ease
    end
end

local curves = {
    'EaseSine', 'EaseQuadraticAction', 'EaseCubicAction', 'EaseQuarticAction', 'EaseQuinticAction', 'EaseExponential',
    'EaseCircleAction', 'EaseElastic', 'EaseBack', 'EaseBounce',
}
local eases = {
    {'Ease', function(action) return cc.EaseIn:create(action, 3) end,
        function(action) return cc.EaseOut:create(action, 3) end,
        function(action) return cc.EaseInOut:create(action, 3) end},
}
for _, curve in ipairs(curves) do
    local row = {(curve:gsub('Action', ''))}
    for _, form in ipairs {'In', 'Out', 'InOut'} do
        row[#row + 1] = function(action) return cc[curve .. form]:create(action) end
    end
    eases[#eases + 1] = row
end
eases[#eases + 1] = {
    'Bezier',
    own('EaseBezierAction', function(ease) ease:setBezierParamer(0, 1.5, -0.5, 1) end),
    own('EaseUnitBezierAction', function(ease) ease:setBezierParamer(0.8, 0, 0.2, 1) end),
    own('EaseSuperUnitBezierAction', function(ease)
        ease:addKey(0, 0, 0, 0.5)
        ease:addKey(0.5, 0.5, 0.5, 0.5)
        ease:addKey(1, 1, 0.5, 1)
    end),
}

play('Eases: in, out, and both', 6, function(scene)
    put(scene, cc.LayerColor:create {r = 206, g = 232, b = 246, a = 255})
    local edge = 62
    for column, row in ipairs(eases) do
        local x = 80 * column - 71
        local title = note(scene, (row[1]:gsub('^Ease(.)', '%1')), x + edge / 2, 612, 11)
        title:setTextColor {r = 20, g = 60, b = 90, a = 255}
        for i = 2, 4 do
            local corner = put(scene, cc.Node:create(), x, 660 - 187 * (i - 1))
            put(corner, cc.LayerColor:create({r = 255, g = 255, b = 255, a = 150}, edge, edge))
            local graph, probe = put(corner, cc.DrawNode:create()), put(corner, cc.Node:create())
            local rehearsal = row[i](cc.MoveBy:create(1, point(0, edge)))
            rehearsal:startWithTarget(probe)
            local last
            for time = 0, 1, 1 / 64 do
                rehearsal:update(time)
                local now = point(edge * time, probe:getPositionY())
                if last then graph:drawSegment(last, now, 1, {r = 0.2, g = 0.5, b = 0.7, a = 1}) end
                last = now
            end
            rehearsal:stop()
            local ball = put(corner, cc.DrawNode:create())
            ball:drawDot(point(0, 0), 5, {r = 0.85, g = 0.33, b = 0.24, a = 1})
            ball:runAction(again(cc.Place:create(point(0, 0)), cc.DelayTime:create(0.3),
                cc.Spawn:create(cc.MoveBy:create(2, point(edge, 0)), row[i](cc.MoveBy:create(2, point(0, edge)))),
                cc.DelayTime:create(0.5)))
        end
    end
end)

-- ---- grid effects and transitions, each in the whole window

local function landscape(parent, picture)
    put(parent, cc.Sprite:create(picture), width / 2, height / 2)
    local hero = put(parent, bird(1), 330, 400)
    hero:runAction(cc.RepeatForever:create(flapping()))
    hero:runAction(again(cc.JumpBy:create(1, point(0, 0), 20, 1)))
end

local fine, tiles, middle = size(48, 32), size(12, 8), point(width / 2, height / 2)
local effects = {
    {'Waves3D', fine, 5, 40}, {'Liquid', fine, 4, 16}, {'Waves', fine, 4, 16, true, true},
    {'Ripple3D', fine, middle, 320, 4, 120}, {'Twirl', fine, middle, 1, 2.5}, {'Lens3D', fine, point(580, 250), 220},
    {'Shaky3D', size(15, 10), 5, false}, {'FlipX3D'}, {'FlipY3D'}, {'PageTurn3D', fine},
    {'ShakyTiles3D', tiles, 5, false}, {'ShatteredTiles3D', tiles, 10, false}, {'WavesTiles3D', tiles, 4, 80},
    {'JumpTiles3D', tiles, 2, 60}, {'SplitRows', 10}, {'SplitCols', 12}, {'TurnOffTiles', size(24, 16)},
    {'ShuffleTiles', tiles, 7}, {'FadeOutTRTiles', tiles}, {'FadeOutBLTiles', tiles}, {'FadeOutUpTiles', tiles},
    {'FadeOutDownTiles', tiles},
}
local function bend(name, makeEffect)
    play(name, 3, function(scene)
        local grid, pause = put(scene, cc.NodeGrid:create()), cc.DelayTime:create(0.3)
        landscape(grid, 'day.png')
        grid:runAction(cc.Sequence:create(pause, makeEffect(), pause:clone(), cc.StopGrid:create()))
    end)
end
for _, effect in ipairs(effects) do
    local name = table.remove(effect, 1)
    bend(name, function() return cc[name]:create(2, unpack(effect)) end)
end
bend('ReuseGrid, from one effect to the next', function()
    return cc.Sequence:create(cc.ShuffleTiles:create(1, tiles, 7), cc.ReuseGrid:create(1),
        cc.FadeOutTRTiles:create(1, tiles))
end)

local transitions = {
    {'MoveInL'}, {'MoveInR'}, {'MoveInT'}, {'MoveInB'}, {'SlideInL'}, {'SlideInR'}, {'SlideInT'}, {'SlideInB'},
    {'ShrinkGrow'}, {'RotoZoom'}, {'JumpZoom'}, {'FlipX'}, {'FlipY'}, {'FlipAngular'}, {'ZoomFlipX'}, {'ZoomFlipY'},
    {'ZoomFlipAngular'}, {'FlipX', 1}, {'Fade'}, {'Fade', {r = 255, g = 255, b = 255}}, {'CrossFade'}, {'TurnOffTiles'},
    {'SplitCols'}, {'SplitRows'}, {'FadeTR'}, {'FadeBL'}, {'FadeUp'}, {'FadeDown'}, {'PageTurn', false},
    {'PageTurn', true}, {'ProgressRadialCCW'}, {'ProgressRadialCW'}, {'ProgressHorizontal'}, {'ProgressVertical'},
    {'ProgressInOut'}, {'ProgressOutIn'},
}
for i, transition in ipairs(transitions) do
    local name = 'Transition' .. table.remove(transition, 1)
    play(name, 2, function(scene) landscape(scene, i % 2 == 0 and 'day.png' or 'night.png') end,
        function(scene) return cc[name]:create(1.5, scene, unpack(transition)) end)
end

-- ---- switching between the scenes

local config = require 'cjson'.decode(cc.FileUtils:getInstance():getStringFromFile 'config.json')
local current, time = (config.page or 1) - 1, 0

local function goOn()
    current, time = current % #program + 1, 0
    local number = program[current]
    local scene = cc.Scene:create()
    number.fill(scene)
    put(scene, cc.LayerColor:create({r = 0, g = 0, b = 0, a = 140}, width, 30))
    note(scene, ('%s  %d/%d'):format(number.name, current, #program), width / 2, 15, 16)

    local listener = cc.EventListenerTouchOneByOne:create()
    listener:registerScriptHandler(goOn, TOUCH_BEGAN)
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
    if number.lead then scene = number.lead(scene) end
    if director:getRunningScene() then director:replaceScene(scene) else director:runWithScene(scene) end
end

goOn()
director:getScheduler():scheduleScriptFunc(function(seconds)
    time = time + seconds
    if time > program[current].seconds then goOn() end
end, 0, false)
