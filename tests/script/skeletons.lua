local files = cc.FileUtils:getInstance()
files:setSearchPaths {files:getSearchPaths()[1] .. '../../games/skeleton/res/'}
local scene = cc.Director:getInstance():getRunningScene()

local function walker(...)
    local figure = sp.SkeletonAnimation:create('walker.json', 'walker.atlas', ...)
    scene:addChild(figure)
    assert(figure:setSkin 'robot' and not figure:setSkin 'pirate')
    figure:setToSetupPose()
    return figure
end

local figure, half = walker(), walker(0.5)
assert(tolua.type(figure) == 'sp.SkeletonAnimation' and scene:getChildren()[1] == figure)
stage.step()
assert(math.abs(figure:getBoundingBox().height - 2 * half:getBoundingBox().height) < 0.01)
assert(sp.SkeletonAnimation:create('missing.json', 'walker.atlas') == nil)
assert(sp.SkeletonAnimation:create('walker.json', 'missing.atlas') == nil)

-- An unknown name is logged with the line of the script.
stage.takeLog()
figure:setAnimation(0, 'fly', true)
figure:setSkin 'ghost'
assert(stage.takeLog():find 'skeletons.lua:%d+: Sp: Animation not found: fly\n.*skeletons.lua:%d+: Sp: Skin not found: ghost')

-- A handler gets a table with all data of the event.
local heard, last = {}, {}
local function takeHeard()
    local text = table.concat(heard, ', ')
    heard = {}
    return text
end
figure:registerSpEventHandler(error)
figure:registerSpEventHandler(function(event)
    heard[#heard + 1] = event.type .. ' ' .. event.animation
    last[event.type] = event
end)
assert(select('#', figure:setAnimation(2, 'jump', false)) == 0)
figure:addAnimation(2, 'idle', true, {})   -- the delay has the wrong type, so the call does nothing
figure:addAnimation(2, 'wave', false)
figure:setTimeScale '2'
stage.steps(36)
assert(takeHeard() == 'start jump, event jump, complete jump, end jump, start wave')
local landing = last.event.eventData
assert(landing.name == 'land' and landing.intValue == 3 and landing.floatValue == 0 and landing.stringValue == 'thud')
assert(last.complete.trackIndex == 2 and last.complete.loopCount == 1 and last.complete.eventData == nil)

figure:setAnimation(0, 'idle', true)
figure:setAnimation(0, 'wave', true)
figure:clearTrack()
figure:onAnimationStateEvent(5, 3, 'anything', 0)
assert(takeHeard() == 'start idle, end idle, start wave, end wave, event ')
figure:unregisterSpEventHandler()
figure:setAnimation(0, 'walk', true)
assert(takeHeard() == '')

-- A skeleton also calls the update function of a script, and continues after it was added to the scene again.
local updates = 0
figure:retain()
figure:removeFromParent()
scene:addChild(figure)
figure:release()
figure:scheduleUpdateWithPriorityLua(function() updates = updates + 1 end, 0)
figure:registerSpEventHandler(function(event) if event.type == 'complete' then figure:removeFromParent() end end)
stage.steps(30)
assert(updates > 20 and figure:getTag() == nil)

-- Some functions raise errors, but not for a destroyed skeleton.
local function raises(name, f, ...)
    local isFine, message = pcall(f, ...)
    return not isFine and message:find("error in function '" .. name .. "'.", 1, true)
end
assert(raises('registerSpEventHandler', half.registerSpEventHandler, half, 1))
assert(raises('unregisterScriptHandler', half.unregisterSpEventHandler, half, 1))
assert(raises('setTimeScale', half.setTimeScale, half, true))
assert(raises('setDebugBones', half.setDebugBones, half, 1))
assert(raises('setDebugSlots', half.setDebugSlots, scene, true))
half:setDebugBones(nil)
half.setPremultipliedAlpha(nil, true)
figure:setTimeScale(1)

half:setBlendFunc(770, 1)
assert(half:getBlendFunc().src == 770 and half:getBlendFunc().dst == 1)
sp.Skeleton.setBlendFunc(half, {src = 1, dst = 0})
assert(half:getBlendFunc().dst == 0)
