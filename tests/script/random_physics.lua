-- Makes random changes to crowded physics worlds, also in their contact listeners and queries, with very small and very
-- large numbers. The game must continue, and the sanitisers must find nothing. The random numbers are the same in each
-- run.

local seed = 4
local function random(limit)
    seed = seed * 16807 % 2147483647
    return seed % limit + 1
end
local function oneOf(list) return list[random(#list)] end

local function number() return random(8) > 1 and random(40) or oneOf {0, -1, 0.001, 1e-30, 1e6, -1e9, 1e11, 1 / 0, 0 / 0} end
local function flag() return random(2) == 1 end
local function point() return {x = number(), y = number()} end
local function size() return {width = number(), height = number()} end
local function points() return {point(), point(), point(), point()} end
local function material() return {density = number(), restitution = number() / 40, friction = number()} end

-- The objects for the random calls. Many of them are destroyed, because nothing here retains them. Calls on these do
-- nothing.
local stock = cc.Director:getInstance():getRunningScene()
local scenes, nodes, bodies = {cc.Scene:createWithPhysics()}, {cc.Node:create()}, {cc.PhysicsBody:create()}
local shapes = {cc.PhysicsShapeCircle:create(1)}
local joints = {cc.PhysicsJointPin:construct(bodies[1], cc.PhysicsBody:create(), {})}
local function remember(list, limit, object)
    if object then list[#list < limit and #list + 1 or random(limit)] = object end
    return object
end
local function node() return oneOf(nodes) end
local function body() return oneOf(bodies) end
local function joint() return oneOf(joints) end
local function shape() return oneOf(shapes) end
local firstWorld = scenes[1]:getPhysicsWorld()
local function world() return oneOf(scenes):getPhysicsWorld() or firstWorld end
local function values(makers)
    local list = {}
    for i, maker in ipairs(makers) do list[i] = maker() end
    return unpack(list)
end

local changeSomething
local depth = 0
local function handler()
    if depth < 3 and random(4) == 1 then
        depth = depth + 1
        changeSomething()
        depth = depth - 1
    end
    return random(9) > 1
end

local function newShape()
    local kind = oneOf {{'Circle', {number, material, point}}, {'Box', {size, material}}, {'Polygon', {points, material}},
        {'Circle', {number}}, {'Box', {size}}, {'EdgeSegment', {point, point}}, {'EdgeChain', {points, material, number}}}
    local class = cc['PhysicsShape' .. kind[1]]
    local made = remember(shapes, 16, class:create(values(kind[2])))
    if made then made:setContactTestBitmask(-1) end
    return made
end
local function newBody()
    local made = remember(bodies, 12, cc.PhysicsBody:create())
    made:addShape(newShape())
    return made
end
local function newNode()
    local made = remember(nodes, 12, cc.Node:create())
    made:setPhysicsBody(newBody())
    oneOf {oneOf(scenes), oneOf(scenes), node()}:addChild(made)
end
local function newJoint()
    local kind = oneOf {{'Fixed', {point}}, {'Pin', {point}}, {'Limit', {point, point}}, {'Distance', {point, point}},
        {'Spring', {point, point, number, number}}, {'Groove', {point, point, point}}, {'RotarySpring', {number, number}},
        {'RotaryLimit', {number, number}}, {'Ratchet', {number, number}}, {'Gear', {number, number}}, {'Motor', {number}}}
    world():addJoint(remember(joints, 8, cc['PhysicsJoint' .. kind[1]]:construct(body(), body(), values(kind[2]))))
end
local function newScene()
    local slot = random(math.min(#scenes + 1, 2))
    local old = scenes[slot]
    scenes[slot] = cc.Scene:createWithPhysics()
    stock:addChild(scenes[slot])
    stock:removeChild(old)
end
local function callback() return handler end

-- Each row contains an object, a method and its arguments.
local calls = {
    {node, 'removeFromParent'}, {node, 'removeAllChildren'}, {node, 'addChild', node}, {node, 'setPosition', point},
    {node, 'setRotation', number}, {node, 'setPhysicsBody', body}, {node, 'setPhysicsBody', newBody},
    {node, 'setUserObject', joint}, {body, 'addShape', shape}, {body, 'addShape', newShape}, {body, 'removeShape', shape},
    {body, 'removeAllShapes'}, {body, 'removeFromWorld'}, {body, 'setDynamic', flag}, {body, 'setEnable', flag},
    {body, 'setRotationEnable', flag}, {body, 'setResting', flag}, {body, 'setMass', number}, {body, 'setMoment', number},
    {body, 'setVelocity', point}, {body, 'applyImpulse', point, point}, {body, 'applyForce', point, point},
    {shape, 'setDensity', number}, {shape, 'containsPoint', point}, {joint, 'setEnable', flag},
    {joint, 'setMaxForce', number}, {joint, 'removeFormWorld'}, {world, 'addJoint', joint}, {world, 'removeJoint', joint},
    {world, 'queryPoint', callback, point}, {world, 'queryRect', callback, size}, {world, 'rayCast', callback, point, point},
    {world, 'setDebugDrawMask', number}, {world, 'setGravity', point}, {world, 'setSpeed', number},
}
function changeSomething()
    local dice = random(200)
    if dice == 1 then return newScene() end
    if dice == 2 then return world():removeAllBodies() end
    if dice < 50 then return newNode() end
    if dice < 70 then return newJoint() end
    local call = oneOf(calls)
    local object = call[1]()
    object[call[2]](object, values {unpack(call, 3)})
end

local listener = cc.EventListenerPhysicsContact:create()
for phase = 53, 56 do listener:registerScriptHandler(handler, phase) end
stock:getEventDispatcher():addEventListenerWithFixedPriority(listener, 1)
stock:addChild(scenes[1])
stock:setVisible(false)
stage.takeLog()
for _ = 1, 400 do
    for _ = 1, 6 do changeSomething() end
    stage.step()
    local log = stage.takeLog()
    assert(not log:find '%.lua:%d+: [^\n]* %[', log)   -- an error with its call stack
end
