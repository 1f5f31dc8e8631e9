-- Nodes as scripts see them: what they answer, and what their handlers may do to the tree.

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

-- An exit handler takes away the parent that is removing it, which nothing else holds.
local parent = put(scene, cc.Node:create())
local child = put(parent, cc.Node:create())
stage.step()
on(child, 'exit', function() parent:removeFromParent() end)
child:removeFromParent()
assert(parent:getTag() == nil and child:getTag() == nil)

-- An exit handler puts the new parent below the node that is on its way there.
parent, child = put(scene, cc.Node:create()), put(scene, cc.Node:create())
on(child, 'exit', function() child:addChild(parent) end)
parent:addChild(child)
assert(parent:getParent() == child and child:getParent() == nil)

-- A node that moves on as it enters hears of the end of the transition once.
local finished = 0
parent, child = put(scene, cc.Node:create()), cc.Node:create()
child:registerScriptHandler(function(name)
    if name == 'enter' and child:getParent() == scene then parent:addChild(child) end
    if name == 'enterTransitionFinish' then finished = finished + 1 end
end)
scene:addChild(child)
assert(finished == 1)

-- One that is rescued from a parent that leaves goes on running.
local rescued = put(parent, cc.Node:create())
on(child, 'exit', function() scene:addChild(rescued) end)
parent:removeFromParent()
assert(rescued:isRunning())

-- One that is brought back while all are being removed is there once.
parent = put(scene, cc.Node:create())
child = put(parent, cc.Node:create())
on(put(parent, cc.Node:create()), 'exit', function() parent:addChild(child) end)
parent:removeAllChildren()
assert(parent:getChildrenCount() == 1 and child:isRunning())

-- A multiplex layer shows one layer, whatever they do as they leave.
local layers = {cc.Layer:create(), cc.Layer:create(), cc.Layer:create()}
local multiplex = put(scene, cc.LayerMultiplex:create(unpack(layers)))
on(layers[1], 'exit', function() multiplex:switchTo(2) end)
multiplex:switchTo(1)
assert(multiplex:getChildrenCount() == 1 and layers[3]:isRunning())

-- A batch keeps no sprite of whose end it would not learn.
local batch = put(scene, cc.SpriteBatchNode:createWithTexture(white(1):getTexture()))
parent = put(batch, white(8))
child = put(parent, white(8))
child:setAtlasIndex(-1)
batch:appendChild(child)
assert(#batch:getDescendants() == 2)
batch:removeSpriteFromAtlas(parent)
batch:appendChild(child)
assert(#batch:getDescendants() == 0)

-- The order of arrival has a sign.
parent = cc.Node:create()
put(parent, cc.Node:create())
child = put(parent, cc.Node:create())
child:setOrderOfArrival(-1)
parent:sortAllChildren()
assert(parent:getChildren()[1] == child)

-- A component stays under the name that it came with.
local component = cc.Component:create()
component:setName 'first'
parent:addComponent(component)
component:setName 'second'
assert(parent:getComponent 'first' == component and parent:getComponent 'second' == nil)

-- A frame that is not there makes a nil, which counts as an argument.
assert(select('#', cc.Sprite:createWithSpriteFrame(nil)) == 1)

-- A frame keeps its size when the scale of the content changes.
local frame = cc.SpriteFrame:createWithTexture(nil, rect(10, 20, 30, 40))
director:setContentScaleFactor(2)
assert(frame:getRect().width == 30 and frame:clone():getRect().width == 15)
director:setContentScaleFactor(1)

-- A program that the game has set outlasts a change of the picture.
local program = cc.GLProgramCache:getInstance():getGLProgram 'ShaderPositionTexture'
local timer = cc.ProgressTimer:create(white(8))
local streak = cc.MotionStreak:create(1, -1, 4, {}, white(1):getTexture())
timer:setGLProgram(program)
streak:setGLProgram(program)
timer:setSprite(white(4))
streak:setTexture(cc.RenderTexture:create(4, 4):getSprite():getTexture())
assert(timer:getGLProgram() == program and streak:getGLProgram() == program)

-- A draw node shows what is added after it was drawn, and nothing without a program.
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

-- A label that is held is back at its size when it is activated.
local item = put(scene, cc.MenuItemLabel:create(white(8)))
item:selected()
stage.steps(20)
assert(item:getScale() > 1.1)
item:activate()
assert(item:getScale() == 1)

-- What a script does in every frame is a part of the node's update, whoever asks for that.
local sleeper, slept = cc.Node:create(), 0
sleeper:scheduleUpdateWithPriorityLua(function(seconds)
    slept = slept + seconds
    if slept > 2 then sleeper:unscheduleUpdate() end
end, 0)
for _ = 1, 3 do sleeper:update(2) end
assert(slept == 4)
