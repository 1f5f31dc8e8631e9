-- Nodes in scripts: results of functions, and changes of the tree by handlers.

local director = cc.Director:getInstance()
local scene = director:getRunningScene()
local function rect(x, y, width, height) return {x = x, y = y, width = width, height = height} end
local function white(size) return cc.Sprite:createWithTexture(nil, rect(0, 0, size, size)) end
local function put(parent, node)
    parent:addChild(node)
    return node
end
local function on(node, event, handler)
    node:registerScriptHandler(function(name) if name == event then handler() end end)
end

-- With this anchor point, a life bar grows to the right.
local bar = put(scene, white(8))
bar:setAnchorPoint(0, 0)
bar:setScaleX(3)
assert(bar:getBoundingBox().x == 0)

-- While a node is removed from its parent, its exit handler removes the parent, which has no other owner.
local parent = put(scene, cc.Node:create())
local child = put(parent, cc.Node:create())
stage.step()
on(child, 'exit', function() parent:removeFromParent() end)
child:removeFromParent()
assert(parent:getTag() == nil and child:getTag() == nil)

-- While a node moves to a new parent, its exit handler makes that parent a child of the node.
parent, child = put(scene, cc.Node:create()), put(scene, cc.Node:create())
on(child, 'exit', function() child:addChild(parent) end)
parent:addChild(child)
assert(parent:getParent() == child and child:getParent() == nil)

-- A node that changes its parent in its enter handler gets the event `enterTransitionFinish` only once.
local finished = 0
parent, child = put(scene, cc.Node:create()), cc.Node:create()
child:registerScriptHandler(function(name)
    if name == 'enter' and child:getParent() == scene then parent:addChild(child) end
    if name == 'enterTransitionFinish' then finished = finished + 1 end
end)
scene:addChild(child)
assert(finished == 1)

-- A node that is moved out of a parent that is leaving the scene continues to run.
local rescued = put(parent, cc.Node:create())
on(child, 'exit', function() scene:addChild(rescued) end)
parent:removeFromParent()
assert(rescued:isRunning())

-- If a child is added again while all children are being removed, its parent contains it only once.
parent = put(scene, cc.Node:create())
child = put(parent, cc.Node:create())
on(put(parent, cc.Node:create()), 'exit', function() parent:addChild(child) end)
parent:removeAllChildren()
assert(parent:getChildrenCount() == 1 and child:isRunning())

-- Removed nodes lose their actions, unless the script keeps the nodes for later.
for _, case in ipairs {{left = 0}, {false, left = 1}} do
    child = put(parent, cc.Node:create())
    child:runAction(cc.DelayTime:create(1))
    parent:removeAllChildren(unpack(case))
    assert(child:getNumberOfRunningActions() == case.left)
end

-- A LayerMultiplex shows one layer, whatever the layers' exit handlers do.
local layers = {cc.Layer:create(), cc.Layer:create(), cc.Layer:create()}
local multiplex = put(scene, cc.LayerMultiplex:create(unpack(layers)))
on(layers[1], 'exit', function() multiplex:switchTo(2) end)
multiplex:switchTo(1)
assert(multiplex:getChildrenCount() == 1 and layers[3]:isRunning())

-- A batch node must not keep pointers to destroyed sprites.
local batch = put(scene, cc.SpriteBatchNode:createWithTexture(white(1):getTexture()))
parent = put(batch, white(8))
child = put(parent, white(8))
child:setAtlasIndex(-1)
batch:appendChild(child)
assert(#batch:getDescendants() == 2)
batch:removeSpriteFromAtlas(parent)
batch:appendChild(child)
assert(#batch:getDescendants() == 0)

-- The order of arrival may be negative.
parent = cc.Node:create()
put(parent, cc.Node:create())
child = put(parent, cc.Node:create())
child:setOrderOfArrival(-1)
parent:sortAllChildren()
assert(parent:getChildren()[1] == child)

-- A component keeps the name under which it was added.
local component = cc.Component:create()
component:setName 'first'
parent:addComponent(component)
component:setName 'second'
assert(parent:getComponent 'first' == component and parent:getComponent 'second' == nil)

-- Without a frame, the result is nil, not an empty list of results.
assert(select('#', cc.Sprite:createWithSpriteFrame(nil)) == 1)

-- A frame keeps its size when the scale of the content changes.
local frame = cc.SpriteFrame:createWithTexture(nil, rect(10, 20, 30, 40))
director:setContentScaleFactor(2)
assert(frame:getRect().width == 30 and frame:clone():getRect().width == 15)
director:setContentScaleFactor(1)

-- A shader program of the game stays when the texture changes.
local program = cc.GLProgramCache:getInstance():getGLProgram 'ShaderPositionTexture'
local timer = cc.ProgressTimer:create(white(8))
local streak = cc.MotionStreak:create(1, -1, 4, {}, white(1):getTexture())
timer:setGLProgram(program)
streak:setGLProgram(program)
timer:setSprite(white(4))
streak:setTexture(cc.RenderTexture:create(4, 4):getSprite():getTexture())
assert(timer:getGLProgram() == program and streak:getGLProgram() == program)

-- A draw node also shows shapes that are added after it was drawn. Without a shader program, it shows nothing.
local drawing = put(scene, cc.DrawNode:create())
for x = 50, 150, 50 do
    drawing:drawDot({x = x, y = 100}, 10, {r = 1, a = 1})
    stage.steps(2)
    assert(stage.pixel(50, 100).r == 255 and stage.pixel(x, 100).r == 255)
end
drawing:drawQuadraticBezier({}, {}, {}, 2 ^ 32, {})
drawing:setGLProgramState(nil)
stage.step()
assert(stage.pixel(50, 100).r == 0)

-- A pressed label has its normal size again after it is activated.
local item = put(scene, cc.MenuItemLabel:create(white(8)))
item:selected()
stage.steps(20)
assert(item:getScale() > 1.1)
item:activate()
assert(item:getScale() == 1)

-- The script's own update function is a part of the node's `update`, whoever calls that.
local sleeper, slept = cc.Node:create(), 0
sleeper:scheduleUpdateWithPriorityLua(function(seconds)
    slept = slept + seconds
    if slept > 2 then sleeper:unscheduleUpdate() end
end, 0)
for _ = 1, 3 do sleeper:update(2) end
assert(slept == 4)
