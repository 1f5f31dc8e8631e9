-- Shows physics bodies with the debug drawing. There is an example of each joint, and a ray that ends at the first body
-- that it hits. Bodies can be dragged, and a tap on empty space adds a ball. Dragging empty space scrolls to a second
-- area, where frogs jump from ledge to ledge.

local CONTACT_BEGIN = 53
local LEDGE = 1   -- tag of one-way platforms, which let bodies pass from below
local WIDTH, WINDOW = 1920, 960
local yellow = {r = 1, g = 0.9, b = 0.4, a = 1}

local scene = cc.Scene:createWithPhysics()
local world = scene:getPhysicsWorld()

local function point(x, y) return {x = x, y = y} end
local middle = point(0, 0)

local function put(body, x, y)
    local node = cc.Node:create()
    node:setPosition(x, y)
    node:setPhysicsBody(body)
    body:setContactTestBitmask(1)
    scene:addChild(node)
    return body
end
local function ball(x, y, radius) return put(cc.PhysicsBody:createCircle(radius or 14), x, y) end
local function box(x, y, width, height) return put(cc.PhysicsBody:createBox {width = width, height = height}, x, y) end

local function caption(words, x, y)
    local label = cc.Label:createWithSystemFont(words, 'Sans', 16)
    label:setPosition(x, y)
    scene:addChild(label, 1)
    return label
end

local function join(kind, ...)
    local joint = cc['PhysicsJoint' .. kind]:construct(...)
    world:addJoint(joint)
    return joint
end

-- Physics bodies use the coordinates of the scene. So the scene itself is scrolled, and nodes that must stay in their
-- place on the screen are moved back.
local still = cc.Node:create()
scene:addChild(still)
still:addChild(cc.LayerColor:create {r = 214, g = 226, b = 232, a = 90})
local function scroll(distance)
    local x = math.max(WINDOW - WIDTH, math.min(0, scene:getPositionX() + distance))
    scene:setPositionX(x)
    still:setPositionX(-x)
end

local walls = put(cc.PhysicsBody:createEdgeBox({width = 950, height = 630}, {restitution = 0.5, friction = 1}, 3), 480, 320)

--- Converts a point of the scene to an anchor point on the walls.
local function onWall(x, y) return walls:world2Local(point(x, y)) end

local function pinned(body)
    join('Pin', walls, body, body:getPosition())
    return body
end

-- The examples of joints. Each function adds one below its caption.
local corners = {
    {'Distance', function(x, y) join('Distance', walls, ball(x + 50, y - 30), onWall(x, y), middle) end},
    {'Limit', function(x, y) join('Limit', walls, ball(x - 20, y), onWall(x, y), middle, 0, 70) end},
    {'Spring', function(x, y) join('Spring', walls, box(x, y - 40, 30, 20), onWall(x, y), point(0, 10), 700, 5) end},
    {'Groove', function(x, y) join('Groove', walls, ball(x - 50, y), onWall(x - 50, y), onWall(x + 50, y - 60), middle) end},
    {'Pin', function(x, y)
        local last = walls
        for i = 0, 3 do
            local link = box(x + 11 + 22 * i, y, 22, 8)
            join('Pin', last, link, point(x + 22 * i, y)):setCollisionEnable(false)
            last = link
        end
    end},
    {'Motor, Gear', function(x, y)
        local driven = pinned(box(x - 35, y - 35, 40, 40))
        join('Motor', walls, driven, 1)
        join('Gear', driven, pinned(box(x + 35, y - 35, 24, 24)), 0, -0.5)
    end},
    {'Fixed', function(x, y) join('Fixed', pinned(box(x, y - 35, 80, 8)), box(x, y, 8, 80), point(x, y - 35)) end},
    {'RotarySpring', function(x, y)
        local plank = pinned(box(x, y - 35, 90, 8))
        join('RotarySpring', walls, plank, 400000, 1000)
        plank:setAngularVelocity(2)
    end},
    {'RotaryLimit', function(x, y)
        local plank = box(x, y - 20, 90, 8)
        join('Pin', walls, plank, point(x - 45, y - 20))
        join('RotaryLimit', walls, plank, -0.5, 0.5)
    end},
    {'Ratchet', function(x, y)
        local plank = pinned(box(x, y - 35, 80, 8))
        join('Ratchet', walls, plank, 0, math.pi / 4)
        plank:setAngularVelocity(1)
    end},
}
for i, corner in ipairs(corners) do
    local x, y = 110 + (i - 1) % 5 * 185, i <= 5 and 590 or 440
    caption(corner[1], x, y + 26)
    corner[2](x, y)
end

-- A ball rolls down a hill into a pile of boxes.
put(cc.PhysicsBody:createEdgeChain {point(0, 250), point(120, 120), point(260, 40), point(420, 3)}, 8, 5)
put(cc.PhysicsBody:createCircle(24, {density = 0.5, restitution = 0.3, friction = 1}), 50, 270)
for row = 0, 4 do
    for column = 0, 4 - row do box(600 + 34 * column + 17 * row, 24 + 30 * row, 30, 30) end
end
put(cc.PhysicsBody:createPolygon {point(-30, -18), point(0, 34), point(30, -18)}, 860, 120)

put(cc.PhysicsBody:createEdgeBox({width = 950, height = 630}, {restitution = 0, friction = 1}, 3), 1440, 320)
for row = 1, 5 do
    for column = 0, 2 do
        local ledge = cc.PhysicsBody:createEdgeSegment(point(-70, 0), point(70, 0))
        put(ledge, 1080 + 280 * column + 140 * (row % 2), 100 * row):setTag(LEDGE)
    end
end
local frogs = {}
for i = 1, 6 do
    frogs[i] = ball(1000 + 140 * i, 30, 12)
    frogs[i]:setRotationEnable(false)
end

--- Whether there is a body directly below the ball.
local function isStanding(ball, radius)
    local at, stands = ball:getPosition(), false
    world:rayCast(function() stands = true end, point(at.x, at.y - radius - 1), point(at.x, at.y - radius - 4))
    return stands
end

local contacts, counter = 0, caption('', 480, 300)
local listener = cc.EventListenerPhysicsContact:create()
listener:registerScriptHandler(function(contact)
    contacts = contacts + 1
    counter:setString(contacts .. ' contacts')
    local ledge, other = contact:getShapeA():getBody(), contact:getShapeB():getBody()
    if ledge:getTag() ~= LEDGE then ledge, other = other, ledge end
    -- Bodies land on a ledge only with their lower half. Otherwise they pass through it until the contact ends.
    return ledge:getTag() ~= LEDGE or contact:getContactData().points[1].y < other:getPosition().y
end, CONTACT_BEGIN)
scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)

local ray = cc.DrawNode:create()
scene:addChild(ray, 1)
scene:scheduleUpdateWithPriorityLua(function()
    local from, nearest = point(668, 290), {fraction = 1, contact = point(668, 0)}
    world:rayCast(function(_, hit)
        if hit.fraction < nearest.fraction then nearest = hit end
        return true
    end, from, nearest.contact)
    ray:clear()
    ray:drawSegment(from, nearest.contact, 1, yellow)
    ray:drawDot(nearest.contact, 4, yellow)
    for _, frog in ipairs(frogs) do
        if math.random() < 0.03 and isStanding(frog, 12) then
            frog:setVelocity(point(math.random(-160, 160), math.random(200, 340)))
        end
    end
end, 0)

-- A touch adds a body at the finger, which pulls the touched body by a pin joint of limited force.
local finger, isScrolling
local touches = cc.EventListenerTouchOneByOne:create()
touches:registerScriptHandler(function(touch)
    if finger then return false end
    local at = scene:convertTouchToNodeSpace(touch)
    local shape = world:getShape(at)
    isScrolling = false
    if not shape then return true end
    finger = put(cc.PhysicsBody:create(), at.x, at.y)
    finger:setDynamic(false)
    join('Pin', finger, shape:getBody(), at):setMaxForce(5000 * shape:getBody():getMass())
    return true
end, 40)
touches:registerScriptHandler(function(touch)
    if finger then return finger:getNode():setPosition(scene:convertTouchToNodeSpace(touch)) end
    isScrolling = true
    scroll(touch:getDelta().x)
end, 41)
for ended = 42, 43 do
    touches:registerScriptHandler(function(touch)
        local at = scene:convertTouchToNodeSpace(touch)
        if finger then finger:getNode():removeFromParent() elseif not isScrolling then ball(at.x, at.y) end
        finger = nil
    end, ended)
end
scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(touches, scene)

world:setGravity(point(0, -400))
world:setDebugDrawMask(cc.PhysicsWorld.DEBUGDRAW_ALL)
cc.Director:getInstance():runWithScene(scene)
