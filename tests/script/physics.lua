-- Physics in scripts: bodies, queries, contacts and joints.

local function nothing(...) return select('#', ...) == 0 end
local function near(a, b) return math.abs(a - b) < 0.01 end

local scene = cc.Scene:createWithPhysics()
cc.Director:getInstance():replaceScene(scene)
stage.step()
local world = scene:getPhysicsWorld()
assert(world == scene:getPhysicsWorld() and world:getScene() == scene)
assert(cc.PhysicsWorld.DEBUGDRAW_ALL == 7 and PHYSICS_INFINITY == 1 / 0 and cc.PHYSICS_INFINITY == nil)
assert(cc.PhysicsDebugDraw)   -- a table without functions, which docs/api/classes.md doesn't list
world:setGravity {x = 0, y = 0}

local function add(body, x, y)
    local node = cc.Node:create()
    node:setPosition(x, y)
    node:setPhysicsBody(body)
    scene:addChild(node)
    return body
end
local size = {width = 20, height = 20}
local a, b = add(cc.PhysicsBody:createBox(size), 50, 100), add(cc.PhysicsBody:createBox(size, {density = 1}), 100, 100)

-- Bodies and their shapes.
local shape = a:getFirstShape()
assert(tolua.type(shape) == 'cc.PhysicsShapeBox' and shape:getBody() == a and shape:getType() == 2)
assert(near(shape:getMaterial().density, 0.1) and shape:getMaterial().friction == 0.5)
assert(b:getFirstShape():getFriction() == 0 and b:getMass() == 400)
assert(#shape:getPoints() == 4 and shape:getPoints()[1].x == -10 and shape:getSize().width == 20)
assert(cc.PhysicsBody:create():getMass() == 1 and cc.PhysicsBody:create(5, 6):getMoment() == 6)
assert(nothing(cc.PhysicsBody:create 'x') and nothing(cc.PhysicsBody:createPolygon(5)))
assert(cc.PhysicsBody:createPolygon {} == nil and nothing(cc.PhysicsBody:createPolygon {{x = 1}, 5}))
assert(nothing(a:addShape(nil)) and a:getWorld() == world and a:getNode():getPhysicsBody() == a)
local corners = {{x = 0, y = 0}, {x = 2, y = 0}, {x = 2, y = 2}, {x = 0, y = 2}}
assert(cc.PhysicsShape:recenterPoints(corners)[1].x == -1 and cc.PhysicsShape:recenterPoints(corners, {x = 10})[1].x == 9)
assert(cc.PhysicsShape:getPolyonCenter(corners).y == 1 and cc.PhysicsShapePolygon:calculateArea(corners) == 4)
assert(cc.PhysicsShapeEdgeChain:create(corners):getPointsCount() == 4)

-- Masks have 32 bits, as signed or unsigned numbers.
for mask, bits in pairs {[0x80000000] = -0x80000000, [0xffffffff] = -1, [-1] = -1, [0x7fffffff] = 0x7fffffff} do
    a:setCategoryBitmask(mask)
    shape:setCollisionBitmask(mask)
    assert(shape:getCategoryBitmask() == bits and shape:getCollisionBitmask() == bits)
end

-- A query or a ray cast continues as long as its function returns true.
local everywhere = {x = 0, y = 0, width = 480, height = 320}
for answer, found in pairs {[true] = 2, [false] = 1, [1] = 2, [0.5] = 1, x = 1} do
    local count, hits = 0, 0
    world:queryRect(function(from, hit)
        assert(from == world and hit:getBody():getWorld() == world)
        count = count + 1
        return answer
    end, everywhere)
    world:rayCast(function()
        hits = hits + 1
        return answer
    end, {x = 0, y = 100}, {x = 200, y = 100})
    assert(count == found and hits == found)
end
local hit
world:rayCast(function(_, info) hit = info end, {x = 0, y = 100}, {x = 60, y = 100})
assert(hit.shape == shape and near(hit.contact.x, 40) and hit.normal.x == -1 and near(hit.fraction, 2 / 3))
assert(hit.start.x == 0 and hit.ended.x == 60)
assert(world:getShape {x = 50, y = 105} == shape and world:getShape {x = 75, y = 100} == nil)
assert(#world:getShapes {x = 50, y = 105} == 1 and #world:getAllBodies() == 2)
world:queryPoint(5, {x = 50, y = 100})
local held
world:queryPoint(function(_, shape) held = shape end, {x = 50, y = 105})
assert(held == shape)

-- Contacts.
local phases, answer, last = '', true, nil
local listener = cc.EventListenerPhysicsContact:create()
for type, phase in pairs {[53] = 'b', [54] = 'o', [55] = 'p', [56] = 's'} do
    listener:registerScriptHandler(error, type)
    listener:registerScriptHandler(function(contact, solve)
        assert(contact:getEventCode() == type - 52)
        if phase == 'b' then
            local data = contact:getContactData()
            assert(#data.points == 2 and data.POINT_MAX == 4 and math.abs(data.normal.x) == 1)
            assert(contact:getPreContactData() == nil)
        elseif phase == 'o' then
            assert(solve:getRestitution() == 0)
            solve:setRestitution(1)
        elseif phase == 'p' then
            assert(solve:getRestitution() == 1 and solve.ignore == nil)
        end
        if phases:sub(-1) ~= phase then phases = phases .. phase end
        last = solve or last
        return answer
    end, type)
end
listener:registerScriptHandler(error, 57)
listener:registerScriptHandler(error, 'begin')
scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
a:setContactTestBitmask(1)
b:setContactTestBitmask(1)
a:setVelocity {x = 100}
stage.steps(60)
assert(phases == 'bops' and a:getVelocity().x < 0 and nothing(last:getFriction()))
phases, answer = '', nil
a:getNode():setPosition(b:getPosition().x - 30, 100)
a:setVelocity {x = b:getVelocity().x + 100}
stage.steps(60)
assert(phases == 'bs' and a:getPosition().x > b:getPosition().x)
assert(cc.EventListenerPhysicsContactWithBodies:create(a, b):hitTest(shape, b:getFirstShape()))
assert(nothing(cc.EventListenerPhysicsContactWithShapes:create(shape, nil)))

-- Joints.
local pin = cc.PhysicsJointPin:construct(a, b, {x = 0, y = 0})
assert(pin:getWorld() == nil and not pin:isEnabled() and pin.retain == nil and pin:isCollisionEnabled())
world:addJoint(pin)
world:addJoint(cc.PhysicsJointSpring:construct(a, b, {x = 1}, {x = 2}, 3, 4))
local joints = b:getJoints()
assert(pin:getWorld() == world and #joints == 2 and tolua.type(joints[2]) == 'cc.PhysicsJointSpring')
joints[2]:setAnchr2 {x = 5}
assert(joints[2]:getAnchr1().x == 1 and joints[2]:getAnchr2().x == 5)
world:removeJoint(pin, false)
assert(#b:getJoints() == 2 and pin:getWorld() == nil)
cc.PhysicsJoint:destroy(pin)
cc.PhysicsJoint:destroy(nil)
assert(#b:getJoints() == 1 and nothing(pin:getTag()))
assert(nothing(cc.PhysicsJointPin:construct(a, b)) and nothing(cc.PhysicsJointPin:construct(a, nil, {})))

b:setTag(5)
world:removeBody(5)
assert(world:getBody(5) == nil and b:getWorld() == nil and nothing(joints[2]:getTag()))
world:removeBody(a)
assert(#world:getAllBodies() == 0)

-- These bodies have no world any more. When their nodes enter again, the log doesn't say that the scene lacks physics.
stage.takeLog()
cc.Director:getInstance():pushScene(cc.Scene:create())
stage.step()
cc.Director:getInstance():popScene()
stage.step()
assert(stage.takeLog() == '')

-- The log says why a hero falls through the floor, and why a contact function isn't called.
local floor
for _, case in ipairs {
    {mask = -1, answer = function() end, log = 'End the contact function with return true'},
    {mask = -1, answer = function() return false end},
    {mask = -1, answer = function() floor:getNode():removeFromParent() end},
    {mask = 0, answer = error, log = "Contact functions aren't called, because no body has a contact mask"},
} do
    scene = cc.Scene:createWithPhysics()
    cc.Director:getInstance():replaceScene(scene)
    scene:getPhysicsWorld():setGravity {x = 0, y = -900}
    floor = add(cc.PhysicsBody:createEdgeSegment({x = 0, y = 0}, {x = 99, y = 0}), 0, 0)
    floor:setContactTestBitmask(case.mask)
    add(cc.PhysicsBody:createCircle(10), 50, 30):setContactTestBitmask(case.mask)
    local contacts = cc.EventListenerPhysicsContact:create()
    contacts:registerScriptHandler(case.answer, 53)
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(contacts, scene)
    stage.steps(200)
    local log = stage.takeLog()
    assert(case.log and log:find(case.log, 1, true) or log == '', log)
end
