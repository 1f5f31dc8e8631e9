-- Makes random changes to a tree with all kinds of nodes, also within their handlers. It must remain a tree in which
-- all nodes run, and the sanitisers must find nothing. The random numbers are the same in each run.

local scene = cc.Director:getInstance():getRunningScene()

local seed = 1
local function random(limit)
    seed = seed * 16807 % 2147483647
    return seed % limit + 1
end
local function oneOf(list) return list[random(#list)] end

local function sprite() return cc.Sprite:createWithTexture(nil, {width = 4, height = 4}) end
local function batch() return cc.SpriteBatchNode:createWithTexture(sprite():getTexture()) end
local function item() return cc.MenuItemSprite:create(sprite(), sprite()) end
local makers = {
    sprite, sprite, sprite, batch, batch, item,
    function() return cc.Node:create() end,
    function() return cc.Layer:create() end,
    function() return cc.Scene:createWithPhysics() end,
    function() return cc.DrawNode:create() end,
    function() return cc.ParallaxNode:create() end,
    function() return cc.LayerMultiplex:create(cc.Layer:create(), cc.Layer:create()) end,
    function() return cc.ProgressTimer:create(sprite()) end,
    function() return cc.Menu:create(item(), item()) end,
    function() return cc.MenuItemLabel:create(sprite()) end,
    function() return cc.MenuItemToggle:create(item(), item()) end,
}

-- The nodes for the random calls. Many are destroyed, because nothing here retains them.
local known = {}
for i = 1, 10 do known[i] = cc.Node:create() end

local changeSomething
local depth = 0
local function handler()
    if depth == 3 or random(3) > 1 then return end
    depth = depth + 1
    changeSomething()
    depth = depth - 1
end
local function remember(node)
    if not node or node == scene then return end
    known[random(#known)] = node
    node:registerScriptHandler(handler)
end

-- Arguments.
local function node() return oneOf(known) end
local function nodes() return {node(), node()} end
local function flag() return random(2) == 1 end
local function number() return random(5) - 2 end
local function point() return {x = random(99), y = random(99)} end
local function nothing() return nil end
local function callback() return handler end
local function body() return cc.PhysicsBody:createCircle(4) end
local function action() return cc.Sequence:create(cc.CallFunc:create(handler), cc.RemoveSelf:create()) end

local calls = {
    {'addChild', node, number}, {'addChild', node}, {'addChild', node, number, point, point}, {'removeChild', node},
    {'removeFromParent', flag}, {'removeAllChildren', flag}, {'setParent', nothing}, {'cleanup'},
    {'setLocalZOrder', number}, {'reorderChild', node, number}, {'sortAllChildren'}, {'setVisible', flag}, {'visit'},
    {'setPosition', point}, {'setCascadeOpacityEnabled', flag}, {'setOpacity', number}, {'setPhysicsBody', body},
    {'runAction', action}, {'scheduleUpdateWithPriorityLua', callback, number},
    {'appendChild', node}, {'removeSpriteFromAtlas', node}, {'setBatchNode', node}, {'setAtlasIndex', number},
    {'insertQuadFromSprite', node, number}, {'addSpriteWithoutQuad', node, number, number}, {'getDescendants'},
    {'switchTo', number}, {'switchToAndReleaseMe', number}, {'addLayer', node}, {'setSprite', node},
    {'activate'}, {'selected'}, {'unselected'}, {'setEnabled', flag}, {'setLabel', node}, {'setNormalImage', node},
    {'setSelectedImage', node}, {'addSubItem', node}, {'setSubItems', nodes}, {'setSelectedIndex', number},
}

function changeSomething()
    local self, choice = node(), random(16)
    if choice == 1 then
        local new = oneOf(makers)()
        remember(new)
        scene:addChild(new)
    elseif choice == 2 then
        remember(self:getParent())
    elseif choice == 3 then
        remember((self:getChildren() or {})[random(2)])
    else
        local call, arguments = oneOf(calls), {}
        for i = 2, #call do arguments[i - 1] = call[i]() end
        if self[call[1]] then self[call[1]](self, unpack(arguments, 1, #call - 1)) end
    end
end

local function check(parent, seen)
    for _, child in ipairs(parent:getChildren()) do
        assert(not seen[child] and child:getParent() == parent and child:isRunning(), child:getDescription())
        seen[child] = true
        check(child, seen)
    end
end

for frame = 1, 500 do
    for _ = 1, 100 do changeSomething() end
    stage.step()
    check(scene, {})
    if frame % 10 == 0 then scene:removeAllChildren() end
end
depth = 3   -- the handlers do nothing from here on
