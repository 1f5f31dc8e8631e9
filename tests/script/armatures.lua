cc.FileUtils:getInstance():addSearchPath(cc.FileUtils:getInstance():getSearchPaths()[1] .. '../../games/armature/res')
local scene = cc.Director:getInstance():getRunningScene()
local manager = ccs.ArmatureDataManager:getInstance()

local progress
manager:addArmatureFileInfo 'bolt.ExportJson'
manager:addArmatureFileInfoAsync('robots.png', 'robots.plist', 'tin.xml', function(part) progress = part end)
repeat stage.step() until progress
assert(progress == 1 and not manager:isAutoLoadSpriteFile())
assert(manager:getArmatureDatas().tin == manager:getArmatureData 'tin')
assert(ccs.Armature:create 'nobody' == nil and ccs.ProcessBase == nil)

local function robot(name)
    local armature = ccs.Armature:create(name)
    scene:addChild(armature)
    return armature, armature:getAnimation()
end

-- The same movement, from JSON and from XML.
local bolt, animation = robot 'bolt'
local tin = robot 'tin'
for _, armature in ipairs {bolt, tin} do
    armature:getAnimation():play 'walk'
    armature:getAnimation():gotoAndPause(18)
end
for name, bone in pairs(tin:getBoneDic()) do
    local ours, theirs = bone:getNodeToArmatureTransform(), bolt:getBone(name):getNodeToArmatureTransform()
    for i = 1, 16 do assert(math.abs(ours[i] - theirs[i]) < 0.2, name) end
end
tin:removeFromParent()

-- The arguments of listeners. An error in one of them doesn't stop the animation.
local told = {}
animation:setFrameEventCallFunc(function(bone, event, keyframe, frame)
    told[#told + 1] = ('%s %s %d %s'):format(bone:getName(), event, keyframe, tostring(frame >= keyframe))
    error 'on purpose'
end)
animation:setMovementEventCallFunc(function(armature, kind, movement)
    told[#told + 1] = ('%s %d %s'):format(armature:getName(), kind, movement)
end)
animation:playWithIndexes({1, 'skipped'}, 0, false)
stage.steps(60)
assert(table.concat(told, ', ') == 'bolt 0 jump, body land 36 true, bolt 1 jump', table.concat(told, ', '))
assert(stage.takeLog():find 'on purpose')
animation:setFrameEventCallFunc(nil)
animation:setMovementEventCallFunc(nil)
animation:play('walk', 0)
assert(#told == 3 and animation:getCurrentMovementID() == 'walk' and animation.retain == nil)

-- Bones and their displays.
local head = bolt:getBone 'head'
assert(tolua.type(head:getDisplayRenderNode()) == 'ccs.Skin' and head:getDisplayRenderNodeType() == 0)
assert(bolt:getBone('toy'):getDisplayRenderNodeType() == 1 and bolt:getBone('sparks'):getDisplayRenderNodeType() == 3)
assert(next(head:getDisplayManager():getDecorativeDisplayList()) == nil)
head:addDisplay(ccs.Skin:createWithSpriteFrameName 'tin_head.png', 0)
assert(head:getDisplayRenderNode():getDisplayName() == 'tin_head.png')
head:addDisplay(manager:getArmatureData('tin'):getBoneData('head'):getDisplayData(1), 0)
assert(head:getDisplayRenderNode():getDisplayName() == 'tin_smile')
head:addDisplay(nil, 0)
assert(head:getDisplayRenderNode() == nil)
head:addDisplay(ccs.Skin:createWithSpriteFrameName 'tin_head.png', 0)
head:setIgnoreMovementBoneData(0)
assert(head:getIgnoreMovementBoneData() == true)
head:removeFromParent()   -- ignored without its argument
assert(head:getParentBone() == bolt:getBone 'body' and head:getBoneData():getDisplayData(2) == nil)

-- The parts of an armature can exist longer than the armature.
local skin = head:getDisplayRenderNode()
head:retain()
bolt:removeFromParent()
assert(head:getArmature() == nil and head:getParentBone() == nil and head:getTween():getAnimation() == nil)
head:update(0.1)
head:release()
assert(skin:getBone() == nil)

-- A listener may do anything, also one of a nested armature.
local deeds = {
    function(armature) armature:removeFromParent() end,
    function(armature) armature:init 'tin' end,
    function(armature) armature:setAnimation(nil) end,
    function(armature) armature:getAnimation():play 'jump' end,
    function(armature) armature:getAnimation():stop() end,
    function(armature) armature:removeBone(armature:getBone 'body', true) end,
    function(armature) armature:getBone('toy'):init() end,
    function(armature) armature:getBone('toy'):removeDisplay(0) end,
    function(armature) armature:getBone('toy'):addDisplay(armature, 0) end,
    function(armature) armature:getBone('head'):addDisplay(armature:getBone 'head', 0) end,
}
for _, deed in ipairs(deeds) do
    for _, isNested in ipairs {false, true} do
        for kind = 0, 2, 2 do
            local armature, outer = robot 'tin'
            stage.step()   -- now only the scene owns it
            local speaker = isNested and armature:getBone('toy'):getChildArmature():getAnimation() or outer
            local isDone = false
            speaker:setMovementEventCallFunc(function(_, told)
                if told ~= kind or isDone then return end
                isDone = true
                deed(armature)
            end)
            outer:setSpeedScale(5)
            speaker:setSpeedScale(20)
            outer:play 'walk'
            stage.steps(8)
            assert(isDone)
            armature:setOpacity(100)
            armature:getBoundingBox()
            armature:removeFromParent()
        end
    end
end

-- A removed display may hold the last reference to the bone that is running.
local toy = robot('bolt'):getBone 'toy'
local vanes = toy:getChildArmature():getBone 'vanes'
toy:changeDisplayWithIndex(1, true)
stage.step()
assert(toy:getDisplayManager():init(vanes))

-- The script's own update function is called, like for any other node.
local clockwork, ticks = robot 'tin', 0
clockwork:scheduleUpdateWithPriorityLua(function() ticks = ticks + 1 end, 0)
clockwork:getAnimation():play 'walk'
stage.steps(5)
assert(ticks == 5, ticks)

ccs.ArmatureDataManager:destroyInstance()
assert(next(ccs.ArmatureDataManager:getInstance():getArmatureDatas()) == nil)
ccs.ArmatureDataManager:getInstance():addArmatureFileInfo('robots.png', 'robots.plist', 'tin.xml')
assert(ccs.Armature:create 'tin')
