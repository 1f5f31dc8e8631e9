-- Actions, easings, grid effects and transitions in scripts.

local director = cc.Director:getInstance()
local scene = director:getRunningScene()
local function nothing(...) return select('#', ...) == 0 end
local function point(x, y) return {x = x, y = y} end
local function size(width, height) return {width = width, height = height} end
local function near(a, b) return math.abs(a - b) < 1e-3 end
local function put(node)
    scene:addChild(node)
    return node
end
local node = put(cc.Node:create())

--- Resets the node, starts the action on it, and sets the progress of the action, from 0 to 1.
local function at(time, action)
    node:setPosition(0, 0)
    node:setRotation3D {x = 0, y = 0, z = 0}
    node:setOpacity(100)
    node:setColor {r = 100, g = 100, b = 100}
    node:setScale(1)
    action:startWithTarget(node)
    action:update(time)
end

-- The arguments select the overload of `create`. If a number is too large for a byte or a short, its low bits remain.
at(1, cc.RotateBy:create(1, 90))
assert(node:getRotation() == 90)
at(1, cc.RotateBy:create(1, {x = 10, y = 20, z = 30}))
assert(node:getRotation3D().y == 20 and node:getRotation() == 30)
at(1, cc.ScaleTo:create(1, 3, 4, 5))
assert(node:getScaleX() == 3 and node:getScaleY() == 4 and node:getScaleZ() == 5)
at(1, cc.FadeTo:create(1, 300))
assert(node:getOpacity() == 44)
at(1, cc.TintBy:create(1, 65536 - 40, 50, 0))
assert(node:getColor().r == 60 and node:getColor().g == 150)
assert(nothing(cc.RotateBy:create(1, 'x')) and nothing(cc.ScaleTo:create(1)) and nothing(cc.FadeTo:create(nil, 1)))
assert(nothing(cc.EaseIn:create(nil, 1)) and nothing(cc.Speed:create(nil, 1)) and nothing(cc.Follow:create(nil)))

-- In scripts, the control points of a curve come before its end point. Additional points are ignored.
at(1, cc.BezierBy:create(1, {point(9, 9), point(5, 5), point(30, 40), point(7, 7)}))
assert(node:getPositionX() == 30 and node:getPositionY() == 40)
at(0.25, cc.BezierBy:create(1, {point(8, 0), point(0, 8), point(0, 0)}))
assert(node:getPositionX() == 3.375 and node:getPositionY() == 1.125)
at(0.5, cc.CardinalSplineBy:create(1, {point(0, 0), point(10, 0), point(10, 10)}, 1))
assert(node:getPositionX() == 10 and node:getPositionY() == 0)
assert(nothing(cc.BezierTo:create(1, {point(1, 1), point(2, 2)})) and nothing(cc.CatmullRomTo:create(1, {})))
assert(nothing(cc.CatmullRomBy:create(1, {point(0, 0), 5})))
local spline = cc.CardinalSplineTo:new()
at(1, spline)
assert(spline:getTarget() == nil and spline:initWithDuration(1, nil, 0) == true and spline:getPoints() == nil)
assert(node:getPositionX() == 0 and spline:initWithDuration(1, {point(3, 4)}, 0) and spline:getPoints()[1].y == 4)

-- Copies and reversed actions have the same class. An action without a target does nothing.
local move = cc.MoveBy:create(2, point(10, 0))
move:setTag(7)
move:retain()
assert(tolua.type(move:clone()) == 'cc.MoveBy' and move:clone():getTag() == -1 and move:getTag() == 7)
assert(tolua.type(cc.EaseBackIn:create(move):reverse()) == 'cc.EaseBackOut')
assert(cc.MoveTo:create(1, point(1, 1)):reverse() == nil)
assert(move:getTarget() == nil and nothing(move:update(1)) and nothing(move:step(1)))
assert(move:getAmplitudeRate() == 0 and near(cc.DelayTime:create(0.5):getDuration(), 0.5))

-- Several actions are separate arguments or a table. Other values are ignored.
assert(cc.Sequence:create(move, cc.Show:create(), move):getDuration() == 4)
assert(cc.Sequence:create {move, 5, cc.Show:create()}:getDuration() == 2)
assert(cc.Sequence:create(nil, move, nil, nil, move, false, move, nil):getDuration() == 6)
assert(cc.Spawn:create {} == nil and cc.Sequence:create() == nil)

-- The function gets its node. The first call also gets the table.
local heard = {}
local function hear(...) heard[#heard + 1] = {select('#', ...), ...} end
local given = {}
for value, count in pairs {[given] = 2, [5] = 1, [false] = 1} do
    heard = {}
    node:runAction(cc.Repeat:create(value and cc.CallFunc:create(hear, value) or cc.CallFunc:create(hear), 2))
    for _ = 1, 3 do stage.step() end
    assert(#heard == 2)
    for i, call in ipairs(heard) do
        assert(call[1] == (i == 1 and count or 1) and call[2] == node and call[3] == (call[1] == 2 and given or nil))
    end
end
heard = {}
cc.CallFunc:create(hear):execute()
assert(#heard == 1 and heard[1][1] == 1 and heard[1][2] == nil)
do   -- a game may have globals with the names of Lua's functions
    local type, select = type, select
    _G.type, _G.select = 'star', 'hero'
    assert(cc.CallFunc:create(hear, given))
    _G.type, _G.select = type, select
end
assert(nothing(cc.CallFunc:create(5):execute()) and cc.CallFunc:create(hear):getTargetCallback() == nil)

-- Easings.
assert(near(cc.EaseElasticIn:create(move):getPeriod(), 0.3))
assert(near(cc.EaseElasticIn:create(move, 0.6):getPeriod(), 0.6))
assert(cc.EaseSineIn:create(move):getInnerAction() == move)
local ease = cc.EaseUnitBezierAction:create(cc.MoveBy:create(1, point(1, 0)))
ease:setBezierParamer(0.25, 0.1, 0.25, 1)
assert(nothing(ease:setBezierParamer(0, 0, 0)))
at(0.5, ease)
assert(near(node:getPositionX(), 0.8024))
ease = cc.EaseSuperUnitBezierAction:create(cc.MoveBy:create(1, point(1, 0)))
ease:addKey(1, 5, 5, 5)
ease:addKey(0, 3, 3, 3)
at(0, ease)
assert(near(node:getPositionX(), 3))

-- A separate action manager.
local manager = cc.ActionManager:new()
manager:retain()
manager:addAction(move, node, false)
assert(manager:getActionByTag(7, node) == move and manager:getNumberOfRunningActionsInTarget(node) == 1)
local paused = manager:pauseAllRunningActions()
assert(#paused == 1 and paused[1] == node and #manager:pauseAllRunningActions() == 0)
manager:resumeTargets(paused)
for _ = 1, 3 do manager:update(1) end
assert(manager:getNumberOfRunningActionsInTarget(node) == 0 and manager:getActionByTag(7, node) == nil)
manager:addAction(cc.CallFunc:create(function() manager:release() end), node, false)
stage.step()
manager:update(1)

-- Cameras.
local camera = cc.ActionCamera:new()
camera:setEye(1, 2, 3)
camera:getEye().x = 9
assert(camera:getEye().x == 1 and tolua.type(camera:reverse()) == 'cc.ActionCamera')
assert(nothing(cc.OrbitCamera:create(1, 1, 0, 0, 90, 0, 0):sphericalRadius(1, 2, 3)))

-- Grid effects.
local grid = put(cc.NodeGrid:create())
local waves = cc.Waves3D:create(1, size(4, 4), 2, 10)
assert(waves:getGrid() == nil and grid:getGrid() == nil)
assert(waves:getAmplitude() == 10 and waves:getAmplitudeRate() == 1)
grid:runAction(waves)
assert(waves:getGrid() == grid:getGrid() and tolua.type(waves:getGrid()) == 'cc.Grid3D' and grid:getGrid():isActive())
assert(tolua.type(waves:reverse()) == 'cc.Waves3D' and waves:clone():getGrid() == nil)
grid:runAction(cc.StopGrid:create())
stage.step()
assert(not grid:getGrid():isActive() and nothing(cc.StopGrid:create(1)))
local up, corner = cc.FadeOutUpTiles:create(1, size(4, 4)), cc.FadeOutTRTiles:create(1, size(4, 4))
assert(up:testFunc(size(3, 0), 0.5) == up:testFunc(size(0, 0), 0.5))
assert(corner:testFunc(size(3, 0), 0.5) > corner:testFunc(size(0, 0), 0.5))
assert(nothing(cc.TurnOffTiles:create(1)) and cc.TurnOffTiles:create(1, size(2, 2)))
assert(nothing(cc.Waves:create(1, size(2, 2), 1, 1, true)))
local order = cc.TurnOffTiles:create(1, size(2, 2), 5):shuffle({1, 2, 3}, 3)
table.sort(order)
assert(#order == 3 and order[1] == 1 and order[3] == 3)

-- A script can advance an action by itself.
local alone = cc.Node:create()
for _, action in ipairs {cc.Shake3D:create(1, 10, 0, 0, 1), cc.MoveBy:create(1, {x = 10, y = 0}), cc.Blink:create(1, 1)} do
    action:setTarget(alone)
    action:update(0.25)
    action:stop()
end

-- Transitions.
local next = cc.Scene:create()
assert(nothing(cc.TransitionSceneOriented:create(1, next)) and cc.TransitionSceneOriented:create(1, next, 1))
assert(cc.TransitionFlipX:create(1, next) and cc.TransitionFlipX:create(1, next, 1))
assert(nothing(cc.TransitionPageTurn:create(1, next)))
assert(cc.TransitionFade:create(1, scene) == nil)
local slide = cc.TransitionSlideInR:create(0.05, next)
assert(slide:action():getDuration() > 0 and tolua.type(slide:easeActionWithAction(move)) == 'cc.EaseOut')
assert(tolua.type(cc.TransitionEaseScene.easeActionWithAction(slide, move)) == 'cc.EaseOut')
assert(nothing(cc.TransitionEaseScene.easeActionWithAction(cc.TransitionFade:create(1, next), move)))
director:replaceScene(slide)
for _ = 1, 8 do stage.step() end
assert(director:getRunningScene() == next)
move:release()
