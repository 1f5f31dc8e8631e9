-- Plays one level in a scene of its own. The global functions of this file are for kinds.lua: they build a level from
-- bodies, let a hero run through it, and check the result.

local director, frame = cc.Director:getInstance(), 1 / 60
local left, bottom   -- where the ground of the level begins in the window, which is 0, 0 in the level

-- ---- Bodies. The position of a box is the middle of its lower side; other bodies have it in their middle.

material = {density = 1, restitution = 0, friction = 0.5}

function put(x, y, body, isStatic)
    local node = cc.Node:create()
    body:setDynamic(not isStatic)
    if isReported then body:setContactTestBitmask(-1) end
    node:setPhysicsBody(body)
    node:setPosition(left + x, bottom + y)
    scene:addChild(node)
    return body, node
end
function ball(x, y, radius, isStatic) return put(x, y, cc.PhysicsBody:createCircle(radius, material), isStatic) end
function box(x, y, width, height, isStatic)
    return put(x, y + height / 2, cc.PhysicsBody:createBox({width = width, height = height}, material), isStatic)
end
function edge()   -- a floor without tiles
    put(0, 0, cc.PhysicsBody:createEdgeSegment({x = 0, y = -2}, {x = 1200, y = -2}, material, 2), true)
end
function ground(from, to, top, tile)   -- a row of tiles between two positions
    tile = tile or 32
    for x = from, to - 1, tile do box(x + tile / 2, (top or 0) - tile, tile, tile, true) end
end
function wall(from, top, foot)   -- a column of tiles, whose left side is at `from`
    for y = top - 32, (foot or 0) - 31, -32 do box(from + 16, y, 32, 32, true) end
end
function stairs(from, top, step)   -- eight steps, downwards if `step` is negative; returns where they end
    for i = 1, 8 do box(from + 32 * i - 16, top + step * i - 64, 32, 64, true) end
    return from + 256
end
function pin(a, b, x, y)   -- a hinge
    local joint = cc.PhysicsJointPin:construct(a, b, {x = left + x, y = bottom + y})
    joint:setCollisionEnable(false)
    world:addJoint(joint)
end
function positionOf(body) return body:getPosition().x - left, body:getPosition().y - bottom end

-- Calls the function when two bodies begin to touch; they collide if it returns true. Several functions must all agree.
-- They share one listener, because the engine obeys only the last one.
function onContact(decide)
    if not deciders then
        deciders = {}
        local listener = cc.EventListenerPhysicsContact:create()
        listener:registerScriptHandler(function(contact)
            local a, b = contact:getShapeA(), contact:getShapeB()
            for _, decider in ipairs(deciders) do
                if not decider(a, b, contact) then return false end
            end
            return true
        end, 53)
        scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
    end
    deciders[#deciders + 1] = decide
end

-- ---- The hero, a body that can't rotate. Its position is that of its feet.

-- Shape, width and height. "feet" are round only at the bottom. A "foot" and a "range" are sensors: they touch other
-- bodies without colliding, and tell games whether a hero stands, and what is near.
heroes = {'box 16x24', 'box 24x40', 'box 40x64', 'ball 24x24', 'ball 40x40', 'capsule 16x24', 'capsule 32x48',
          'feet 24x40', 'feet 40x64', 'box 24x40 with a foot', 'feet 24x40 with a range',
          'capsule 32x48 with a reported range'}

local function addSensor(kind)
    local light = {density = 0, restitution = 0, friction = 0}
    local sensor = kind == 'foot' and
        cc.PhysicsShapeBox:create({width = hero.width - 8, height = 6}, light, {x = 0, y = -hero.height / 2 - 2}) or
        cc.PhysicsShapeCircle:create(100, light)
    hero.body:addShape(sensor)
    if kind ~= 'reported range' then return sensor:setCollisionBitmask(0) end
    local range = 7
    sensor:setContactTestBitmask(-1)
    sensor:setTag(range)
    isReported = true
    onContact(function(a, b) return a:getTag() ~= range and b:getTag() ~= range end)
end

-- The hero with physics of docs/recipes.md. It runs at 200 when its speed isn't 0, and doesn't jump.
local function makeRecipeHero()
    hero = {width = 40, height = 40, speed = 0, node = cc.Node:create()}
    local function button(direction) return {isHighlighted = function() return hero.speed * direction > 0 end} end
    local names = {hero = hero.node, world = world, leftButton = button(-1), rightButton = button(1)}
    names.jumpButton = {addTouchEventListener = function() end}
    local page = io.open(cc.FileUtils:getInstance():fullPathForFilename '../../docs/recipes.md'):read '*a'
    local code = page:match '\n## Platformer with physics: run and jump\n.-```lua\n(.-)```'
    setfenv(assert(loadstring(code)), setmetatable(names, {__index = _G}))()
    hero.body = hero.node:getPhysicsBody()
    scene:addChild(hero.node)
    moveHero(60, 0)
end

function makeHero(look)
    if look == 'recipe' then return makeRecipeHero() end
    local form, width, height = look:match '(%a+) (%d+)x(%d+)'
    hero = {width = tonumber(width), height = tonumber(height), speed = 0, node = cc.Node:create(),
            body = cc.PhysicsBody:create()}
    local function add(shape, size, y)   -- y is the middle of the shape, above the feet
        hero.body:addShape(shape:create(size, material, {x = 0, y = y - hero.height / 2}))
    end
    local radius = hero.width / 2
    local boxBottom = form == 'box' and 0 or radius
    local boxTop = form == 'capsule' and hero.height - radius or hero.height
    if form ~= 'box' then add(cc.PhysicsShapeCircle, radius, radius) end
    if form == 'capsule' then add(cc.PhysicsShapeCircle, radius, boxTop) end
    if form ~= 'ball' then
        add(cc.PhysicsShapeBox, {width = hero.width, height = boxTop - boxBottom}, (boxBottom + boxTop) / 2)
    end
    hero.body:setRotationEnable(false)
    hero.node:setPhysicsBody(hero.body)
    if look:find ' with a ' then addSensor(look:match ' with a (.*)') end
    scene:addChild(hero.node)
    moveHero(60, 0)
end

function moveHero(x, y) hero.node:setPosition(left + x, bottom + y + hero.height / 2) end

local function drive()   -- before each step
    local function keep(body, x, y) body:setVelocity {x = x, y = y or body:getVelocity().y} end
    keep(hero.body, hero.speed, hero.jump or hero.climb)
    hero.jump = nil
    if hero.companion then keep(hero.companion, hero.speed) end
end

-- Sets the position of the hero after each step. The level fails if the hero is inside another body for too long.
local function observe()
    local x, y = hero.node:getPosition()
    local isInside, maxDepth = false, 6
    local toSide, toTop = hero.width / 2 - maxDepth, hero.height / 2 - maxDepth
    for _, offset in ipairs {{toSide, 0}, {-toSide, 0}, {0, toTop}, {0, -toTop}} do
        for _, shape in ipairs(world:getShapes {x = x + offset[1], y = y + offset[2]}) do
            local body = shape:getBody()
            isInside = isInside or body ~= hero.body and body ~= hero.rider and not body.isZone
        end
    end
    hero.x, hero.y = x - left, y - bottom - hero.height / 2
    hero.inside = isInside and (hero.inside or 0) + frame or 0
    if hero.inside > 0.2 then error {'the hero is inside another body'} end
end

-- ---- What happens in a level

function wait(seconds)
    for _ = 1, math.ceil(seconds / frame - 0.001) do coroutine.yield() end
end

function slowFrame(seconds)   -- lets a single frame take this long
    director:setFixAnimationInterval(true)
    director:setAnimationInterval(seconds)
    coroutine.yield()
    director:setAnimationInterval(frame)
    director:setFixAnimationInterval(false)
end

function fastForward(speed)   -- until the level ends; 1 is the normal speed
    director:getScheduler():setTimeScale(speed)
end

-- Lets the hero run for some seconds, or until it reaches the goal. Afterwards, hero.top is the highest position of its
-- feet, hero.time how long it ran, and hero.pause how long it was stuck.
function run(speed, seconds, goal)
    if not hero.x then wait(0.3) end   -- until it has come to rest
    local last, stuck = hero.x, 0
    hero.speed, hero.top, hero.time, hero.pause = speed, hero.y, 0, 0
    while hero.time < seconds - 0.001 and not (goal and hero.x >= goal) do
        coroutine.yield()
        hero.top, hero.time = math.max(hero.top, hero.y), hero.time + frame
        stuck = math.abs(hero.x - last) < math.abs(speed) * frame / 4 and stuck + frame or 0
        last, hero.pause = hero.x, math.max(hero.pause, stuck)
    end
end

-- Ends the level as failed, unless a number is within its limits.
function expect(what, number, least, most)
    if number >= least and number <= (most or math.huge) then return end
    error {('%s: expected %g %s, got %g'):format(what, least, most and ('to %g'):format(most) or 'or more', number)}
end

function cross(speed, goal)   -- may take twice as long as on flat ground
    run(speed, 2 * goal / speed, goal)
    expect('distance', hero.x, goal)
end

-- ---- Playing

local level = {}

-- Plays a level, then calls onEnd with the reason why it failed, or with ''. `shift` moves all bodies to the right.
-- `isDrawn` shows the bodies, and the path of the hero as dots.
function level.start(play, shift, isDrawn, onEnd)
    left, bottom = 100 + shift, 250
    scene, hero, isReported, deciders = cc.Scene:createWithPhysics()
    world = scene:getPhysicsWorld()
    world:setGravity {x = 0, y = -900}
    fastForward(1)
    if isDrawn then world:setDebugDrawMask(cc.PhysicsWorld.DEBUGDRAW_ALL) end

    local before, after, isOver = cc.Node:create(), cc.DrawNode:create(), false
    local continue = coroutine.wrap(function()
        play()
        error {''}
    end)
    scene:addChild(before)
    scene:addChild(after, 1)
    before:scheduleUpdateWithPriorityLua(function()
        if hero then drive() end
    end, -2)
    after:scheduleUpdateWithPriorityLua(function()
        if isOver then return end
        local isPlaying, reason = pcall(function()
            if hero then observe() end
            if hero and isDrawn then after:drawDot(hero.body:getPosition(), 1.5, {r = 1, g = 1, b = 0, a = 1}) end
            continue()
        end)
        if isPlaying then return end
        isOver = true
        onEnd(type(reason) == 'table' and reason[1] or reason)
    end, 1)
    director:replaceScene(scene)
end

return level
