-- The kinds of levels, and what a player expects of each. level.lua defines the functions that they use.

local levels = {}

-- Adds a level for each hero and each combination of the values. The name and play(...) get the values of the level.
local function add(kind, heroes, text, choices, play)
    local function combine(look, values)
        local number = #values + 1
        if not choices[number] then
            local name = kind .. ': ' .. (look and look .. ' ' or '') .. text:format(unpack(values))
            return table.insert(levels, {name = name, play = function()
                if look then makeHero(look) end
                play(unpack(values))
            end})
        end
        for _, value in ipairs(choices[number]) do
            local longer = {unpack(values)}
            longer[number] = value
            combine(look, longer)
        end
    end
    for _, look in ipairs(heroes) do combine(look, {}) end
end
local function levelsWithHero(kind, ...) add(kind, heroes, ...) end
local function levelsWithoutHero(kind, ...) add(kind, {false}, ...) end

-- ---- Ground

levelsWithHero('floors', 'runs at %d over tiles of %d', {{90, 230, 400}, {16, 32, 50}}, function(speed, tile)
    ground(0, 800, 0, tile)
    run(speed, 600 / speed)
    expect('distance', hero.x, 650)
    expect('highest position', hero.top, -1, 1)
end)

-- How high a hero may fly at the end of a slope or of stairs, because of its speed
local function flight(speed, rise) return (speed * math.max(1, rise / 32)) ^ 2 / 1800 + 8 end

levelsWithHero('slopes', 'runs at %d over a hill of %d degrees', {{100, 220}, {15, 27, 45, 60}},
               function(speed, degrees)
    local rise = 32 * math.tan(math.rad(degrees))
    local function top(i) return math.min(i, 4, 10 - i) * rise end
    for i = 0, 9 do
        local tile = {{x = 0, y = -32}, {x = 0, y = top(i)}, {x = 32, y = top(i + 1)}, {x = 32, y = -32}}
        put(160 + 32 * i, 0, cc.PhysicsBody:createPolygon(tile, material), true)
    end
    ground(0, 160)
    ground(480, 900)
    cross(speed, 600)
    expect('highest position', hero.top, 0, 4 * rise + flight(speed, rise))
end)

local function climb(speed, percent)
    local step = math.floor(hero.height * percent / 100 + 0.5)
    ground(0, 160)
    ground(stairs(160, 0, step), 800, 8 * step)
    cross(speed, 460)
    expect('highest position', hero.top, 0, 8 * step + flight(speed, step))
end

levelsWithHero('stairs', 'runs at %d up steps of %d %% of its height', {{100, 200, 300, 400}, {10, 30, 45, 60}}, climb)

levelsWithHero('pace', 'runs at %d up steps of %d %% of its height', {{100, 200, 300}, {5, 10, 20}},
               function(speed, percent)
    climb(speed, percent)
    expect('milliseconds without moving', hero.pause * 1000, 0, 55)
    expect('time, in percent of the time on flat ground', hero.time * speed / 4, 0, 120)
end)

levelsWithHero('descents', 'runs at %d down steps of %d %% of its height', {{100, 200, 400}, {10, 30, 60}},
               function(speed, percent)
    local step = math.floor(hero.height * percent / 100 + 0.5)
    moveHero(60, 8 * step)
    ground(0, 160, 8 * step)
    ground(stairs(160, 8 * step, -step), 1000)
    cross(speed, 700)
end)

levelsWithHero('falls', 'falls by %d onto stairs, %d beside an edge, and runs at %d',
               {{100, 300}, {0, 8, 16, 24}, {0, 150}}, function(height, offset, speed)
    local function top(x) return math.max(0, math.min(8, math.ceil((x - 160) / 32))) * 16 end
    moveHero(256 + offset, 48 + height)
    ground(0, 160)
    ground(stairs(160, 0, 16), 900, 128)
    run(speed, 1.5)
    run(0, 0.5)
    expect('position of the feet', hero.y, top(hero.x) - 2, top(hero.x + hero.width / 2) + 2)
end)

-- ---- Slopes

-- A slope of 320 that rises to the right, between two floors. The hero begins on its middle, or above that.
local function slope(degrees, kind, height)
    local rise = math.tan(math.rad(degrees))
    if kind == 'an edge' then
        local points = {{x = 0, y = 0}, {x = 200, y = 0}, {x = 520, y = 320 * rise}, {x = 800, y = 320 * rise}}
        put(0, 0, cc.PhysicsBody:createEdgeChain(points, material, 1), true)
    elseif kind == 'a board' then   -- can tilt, but its lower end lies on a block
        local angle = math.rad(degrees)
        local x, y = 5 * math.sin(angle), -5 * math.cos(angle)   -- from the top of the board to its middle
        local board, node = box(360 + x, 160 * rise + y - 5, 320 / math.cos(angle), 10)
        node:setRotation(-degrees)
        pin(ball(440 + x, 240 * rise + y, 3, true), board, 440 + x, 240 * rise + y)
        box(200, -42, 64, 32, true)
    else
        for x = 0, 288, 32 do
            local last = x + 32
            local tile = {{x = x, y = -32}, {x = x, y = x * rise}, {x = last, y = last * rise}, {x = last, y = -32}}
            put(200, 0, cc.PhysicsBody:createPolygon(tile, material), true)
        end
        ground(8, 200)
        ground(520, 800, 320 * rise)
    end
    moveHero(360, (160 + hero.width / 2) * rise + height)
end

-- Many games press their hero against the ground, so that it doesn't fly off hills.
local function runOnSlope(speed, degrees, press, seconds)
    local angle = math.rad(degrees)
    hero.climb = press ~= '' and speed * math.sin(angle) - 60 * math.cos(angle) or nil
    run(press ~= '' and speed * math.cos(angle) + 60 * math.sin(angle) or speed, seconds)
end

levelsWithHero('rests', '%s on a slope of %d degrees of %s%s',
               {{'stands', 'lands', 'stops uphill', 'stops downhill'}, {15, 30, 45}, {'tiles', 'an edge', 'a board'},
                {'', ', pressed against it'}}, function(start, degrees, kind, press)
    slope(degrees, kind, start == 'lands' and 60 or 1)
    run(0, 0.5)
    if start:find 'stops' then run(start == 'stops uphill' and 100 or -100, 0.4) end
    runOnSlope(0, degrees, press, 0.3)
    local from = hero.x
    runOnSlope(0, degrees, press, 0.5)
    expect('distance uphill', hero.x - from, -6, 1)   -- gravity may pull the hero down a little
end)

levelsWithHero('strolls', 'runs at %d up and down a slope of %d degrees%s',
               {{20, 100}, {20, 40}, {'', ', pressed against it'}}, function(speed, degrees, press)
    slope(degrees, 'tiles', 1)
    run(0, 0.5)
    for _, velocity in ipairs {speed, -speed} do
        runOnSlope(velocity, degrees, press, 0.2)
        local from = hero.x
        runOnSlope(velocity, degrees, press, 0.5)
        expect('percent of its speed', (hero.x - from) / velocity * 200, 50, 140)
    end
end)

-- ---- Walls and jumps

levelsWithHero('walls', 'runs at %d against a wall of %d %% of its height%s',
               {{100, 230, 400}, {80, 120, 300}, {'', ' behind a step'}}, function(speed, percent, place)
    local step = place == '' and 0 or math.floor(hero.height / 3)
    ground(0, 224)
    ground(224, 640, step)
    wall(320, hero.height * percent / 100 + step)
    run(speed, 300 / speed + 1)
    expect('distance', hero.x, 200, 323 - hero.width / 2)
end)

levelsWithHero('hurdles', 'jumps 72 high at %d %s a wall of %d', {{100, 230}, {'towards', 'beside'}, {58, 92}},
               function(speed, place, height)
    ground(0, 320)
    for x = 320, 608, 32 do wall(x, height) end
    run(speed, 3, place == 'beside' and 400 or 320 - hero.width / 2 - speed * 0.3)
    hero.jump = 360
    run(speed, 1)
    expect('distance', hero.x, height < 72 and 320 or 200, height < 72 and 600 or 320)
end)

levelsWithHero('jumps', 'jumps %s at %d and runs at %d',
               {{'in the open', 'at a wall', 'in a shaft', 'on stairs', 'at a crate'}, {300, 500}, {0, 100, 250}},
               function(place, jump, speed)
    local side = 301 + hero.width / 2
    ground(0, 900)
    moveHero(300, 0)
    if place == 'at a wall' or place == 'in a shaft' then wall(side, 320) end
    if place == 'in a shaft' then wall(267 - hero.width / 2, 320) end
    if place == 'on stairs' then stairs(side, 0, 12) end
    if place == 'at a crate' then box(side + 16, 0, 32, 32) end
    run(speed, 0.1)
    local height = hero.y + jump * jump / 1800
    hero.jump = jump
    run(speed, jump / 900 + 0.1)
    expect('height of the jump', hero.top, height - 8, height + 12)
end)

levelsWithHero('ledges', 'jumps at %d through a ledge, %d thick', {{0, 60, 150, 250}, {1, 8}},
               function(speed, thickness)
    ground(0, 900)
    for x = 16, 624, 32 do
        local ledge = box(x, 80, 32, thickness, true)
        ledge:setContactTestBitmask(-1)
        ledge.isLedge = true
    end
    hero.body:setContactTestBitmask(-1)
    onContact(function(a, b, contact)   -- the hero stands on a ledge, but a jump from below passes through
        if not a:getBody().isLedge and not b:getBody().isLedge then return true end
        local velocity = hero.body:getVelocity()
        local isBelowHero = contact:getContactData().points[1].y < hero.body:getPosition().y
        return isBelowHero and velocity.y < math.max(60, math.abs(velocity.x))
    end)
    run(speed, 0.2)
    hero.jump = 460
    run(speed, 1.1)
    run(150, 5, 600)
    expect('position of the feet', hero.y, 78, 90)
end)

-- ---- Corners and narrow passages

-- A crossing of two corridors, wider than the hero by `spare`, with its middle at x, y
local function crossing(x, y, spare)
    local toSide, toTop = (hero.width + spare) / 2, (hero.height + spare) / 2
    for i = 0, 9 do
        for _, side in ipairs {-1, 1} do
            box(x + side * (toSide + 16), y + toTop + 32 * i, 32, 32, true)
            box(x + side * (toSide + 16), y - toTop - 32 * i - 32, 32, 32, true)
            if i > 0 then
                box(x + side * (toSide + 16 + 32 * i), y + toTop, 32, 32, true)
                box(x + side * (toSide + 16 + 32 * i), y - toTop - 32, 32, 32, true)
            end
        end
    end
end

levelsWithHero('mazes', 'seen from above, turns at %d into a corridor wider by %d, %d %% of its height too %s',
               {{60, 150}, {0, 2, 8}, {0, 10, 20}, {'early', 'late'}}, function(speed, spare, percent, when)
    world:setGravity {x = 0, y = 0}
    crossing(300, 300, spare)
    moveHero(300, 100 - hero.height / 2)
    run(0, 0)
    hero.climb = speed
    local turn = 300 + (when == 'early' and -1 or 1) * percent / 100 * hero.height
    while hero.y + hero.height / 2 < turn - speed / 120 do run(0, 1 / 60) end
    hero.climb = 0
    cross(speed, 500)
end)

levelsWithHero('ladders', 'climbs at %d %s through a hole wider by %d, %d beside its middle',
               {{60, 150}, {'up', 'down'}, {4, 12}, {0, 3, 8}}, function(speed, direction, spare, offset)
    local toSide, start = (hero.width + spare) / 2, direction == 'up' and 20 or 200
    ground(0, 640)
    for i = 0, 6 do
        for _, side in ipairs {-1, 1} do box(300 + side * (toSide + 16 + 32 * i), 160, 32, 32, true) end
    end
    moveHero(300 + offset, start)
    hero.body:setGravityEnable(false)
    run(0, 0)
    hero.climb = direction == 'up' and speed or -speed
    run(0, 170 / speed)
    expect('distance', math.abs(hero.y - start), 150)
end)

levelsWithHero('tunnels', 'runs at %d up a step of %d %% of its height into a tunnel higher than itself by %d',
               {{60, 150, 300}, {15, 30, 50}, {1, 8, 16}}, function(speed, percent, spare)
    local step = math.floor(hero.height * percent / 100 + 0.5)
    ground(0, 224)
    ground(224, 900, step)
    for x = 240, 900, 32 do box(x, step + hero.height + spare, 32, 32, true) end
    cross(speed, 600)
end)

levelsWithHero('nooks', 'runs at %d into a passage too low by %d behind a step of %d%s, and comes back',
               {{100, 200, 300}, {1, 4, 8}, {8, 16}, {'', ' with contact events'}}, function(speed, lack, step, events)
    if events ~= '' then
        isReported = true
        hero.body:setContactTestBitmask(-1)
    end
    ground(0, 224)
    ground(224, 640, step)
    for x = 208, 640, 32 do box(x, step + hero.height - lack, 32, 32, true) end
    run(speed, 400 / speed)
    for _ = 1, 8 do
        hero.jump = 300
        run(-speed, 40 / speed)
    end
    run(-speed, 400 / speed)
    expect('distance on the way back', -hero.x, -150)
end)

levelsWithHero('gaps', 'seen from above, runs at %d into a gap too narrow by %d, %d beside its middle',
               {{60, 150, 300}, {3, 10}, {0, 4, 9}}, function(speed, lack, offset)
    world:setGravity {x = 0, y = 0}
    for i = 0, 5 do
        for _, side in ipairs {-1, 1} do
            box(300, 284 + side * ((hero.height - lack) / 2 + 16 + 32 * i), 32, 32, true)
        end
    end
    moveHero(200, 300 - hero.height / 2 + offset)
    run(speed, 200 / speed + 1)
    expect('distance', hero.x, 200, 289.2 - hero.width / 2)   -- bodies in contact overlap a little
end)

-- ---- Contact events and sensors

levelsWithHero('reported', 'runs at %d %s with contact events',
               {{100, 230, 400}, {'up steps of 10 %', 'up steps of 30 %', 'up steps of 60 %',
                                  'against a wall of 120 %', 'against a wall of 300 %'}}, function(speed, obstacle)
    isReported = true
    hero.body:setContactTestBitmask(-1)
    local percent = tonumber(obstacle:match '%d+')
    if obstacle:find 'steps' then return climb(speed, percent) end
    ground(0, 640)
    wall(320, hero.height * percent / 100)
    run(speed, 300 / speed + 1)
    expect('distance', hero.x, 200, 323 - hero.width / 2)
end)

levelsWithHero('zones', 'runs at %d up steps of %d %% of its height in a trigger zone %d high, %s',
               {{100, 230}, {10, 45}, {20, 400}, {'by its mask', 'by a listener'}},
               function(speed, percent, height, method)
    local zone = box(300, 0, 500, height, true)
    zone.isZone = true
    if method == 'by its mask' then
        zone:setCollisionBitmask(0)
    else
        zone:setContactTestBitmask(-1)
        hero.body:setContactTestBitmask(-1)
        onContact(function(a, b) return not a:getBody().isZone and not b:getBody().isZone end)
    end
    climb(speed, percent)
end)

levelsWithHero('coins', 'runs at %d and takes coins of %d, %d above the floor',
               {{100, 200, 300}, {5, 10, 16}, {0, 3, 12}}, function(speed, radius, height)
    local taken, count = 0, 0
    ground(0, 900)
    hero.body:setContactTestBitmask(-1)
    for x = 160, 640, 40 do
        local coin = ball(x, height + radius, radius, true)
        coin:setContactTestBitmask(-1)
        coin.isCoin = true
        count = count + 1
    end
    onContact(function(a, b)
        local coin = a:getBody().isCoin and a:getBody() or b:getBody()
        if not coin.isCoin then return true end
        if not coin.isTaken then taken = taken + 1 end
        coin.isTaken = true
        coin:getNode():runAction(cc.RemoveSelf:create())
        return false
    end)
    run(speed, 900 / speed, 700)
    expect('highest position', hero.top, -1, 1)
    expect('coins taken', taken, count, count)
end)

-- ---- Ground that moves

levelsWithHero('lifts', 'rides at %d on a lift moved by %s', {{60, 150, 300}, {'action', 'velocity'}},
               function(speed, mover)
    local lift, node = box(60, -20, 200, 20, mover == 'action')
    local up = cc.MoveBy:create(300 / speed, {x = 0, y = 300})
    if mover == 'action' then node:runAction(cc.RepeatForever:create(cc.Sequence:create(up, up:reverse()))) end
    lift:setMass(1e12)
    lift:setGravityEnable(false)
    lift:setRotationEnable(false)
    for i = 0, 23 do
        if mover == 'velocity' then lift:setVelocity {x = 0, y = i % 8 < 4 and speed or -speed} end
        run(i % 2 == 0 and 60 or -60, 75 / speed)
        local _, liftY = positionOf(lift)
        expect('height of the feet above the lift', hero.y - liftY - 10, -6, speed ^ 2 / 450 + 8)
    end
end)

levelsWithHero('bridges', 'runs at %d over a rope bridge of %d planks of %d', {{80, 120, 200}, {8, 16}, {30, 40}},
               function(speed, count, length)
    local far, last = 160 + length * count, ball(160, -5, 3, true)
    ground(0, 160)
    ground(far, far + 320)
    for x = 160, far - 1, length do
        local plank = box(x + length / 2, -10, length - 2, 10)
        pin(last, plank, x, -5)
        last = plank
    end
    pin(last, ball(far, -5, 3, true), far, -5)
    run(0, 1)
    cross(speed, far + 100)
end)

levelsWithHero('seesaws', 'runs at %d over a seesaw of %d%s',
               {{80, 150, 250}, {160, 240}, {'', ', pressed against the ground'}}, function(speed, length, press)
    local height = length / 2 * math.sin(math.rad(17)) + 5
    local plank, node = box(400, height - 5, length, 10)
    node:setRotation(-17)
    pin(ball(400, height, 3, true), plank, 400, height)
    ground(0, 900)
    hero.climb = press ~= '' and -60 or nil
    cross(speed, 700)
end)

levelsWithHero('mills', 'runs at %d below a windmill that turns in %d s', {{60, 120}, {2, 4, 8}},
               function(speed, seconds)
    local _, sail = box(320, hero.height + 110, 200, 16, true)
    sail:runAction(cc.RepeatForever:create(cc.RotateBy:create(seconds, 360)))
    ground(0, 640)
    for x = -32, 640, 672 do wall(x, 320) end
    for i = 1, 4 do
        run(i % 2 == 1 and speed or -speed, 600 / speed)
        expect('highest position', hero.top, -2, 300)
    end
end)

levelsWithHero('springs', 'falls by %d onto a trampoline, and runs at %d', {{50, 150}, {0, 100}},
               function(height, speed)
    moveHero(60, height)
    for _, body in ipairs {box(400, -32, 800, 32, true), hero.body} do body:getFirstShape():setRestitution(1) end
    run(speed, math.sqrt(height / 450) - 0.2)   -- until the hero has bounced
    run(speed, math.sqrt(height / 450))
    expect('height of the bounce', hero.top, height * 0.85 - 5, height * 1.1 + 5)
end)

-- ---- Bodies that the hero lands on, pushes or carries

levelsWithHero('landings', 'falls by %d onto %s, running at %d',
               {{20, 100, 300}, {'a crate', 'two crates', 'a raft'}, {0, 20}}, function(height, kind, speed)
    ground(0, 640, -32)
    if kind == 'two crates' then
        for y = -32, 0, 32 do box(300, y, 128, 32) end
    else
        local support = box(300, -32, 128, 64)
        if kind == 'a raft' then
            support:setMass(1e12)
            support:setGravityEnable(false)
            support:setRotationEnable(false)
        end
    end
    moveHero(300, 32 + height)
    hero.x, hero.y = 300, 32 + height   -- so that run() doesn't wait for the hero to land
    run(speed, math.sqrt(height / 450))
    for _ = 1, 30 do
        run(speed, 1 / 60)
        expect('position of the feet', hero.y, 31)
    end
end)

levelsWithHero('riders', 'runs at %d up steps of %d %% of its height, with %s on its head',
               {{100, 200}, {10, 30}, {'a crate', 'a companion'}}, function(speed, percent, rider)
    local step = math.floor(hero.height * percent / 100 + 0.5)
    ground(0, 160)
    ground(stairs(160, 0, step), 800, 8 * step)
    run(0, 0.3)
    hero.rider = box(hero.x, hero.y + hero.height, 20, 16)
    hero.rider:setRotationEnable(false)
    if rider == 'a crate' then pin(hero.body, hero.rider, hero.x, hero.y + hero.height)
    else hero.companion = hero.rider end
    cross(speed, 460)
end)

local function expectFree(boxes, size)   -- each is above the ground, and outside of other bodies
    for _, body in ipairs(boxes) do
        local _, y = positionOf(body)
        expect('height of a box', y - size / 2, -3)
        local others = -1   -- the box is found as well
        for _, shape in ipairs(world:getShapes(body:getPosition())) do
            if not hero or shape:getBody() ~= hero.body then others = others + 1 end
        end
        expect('bodies in the middle of a box', others, 0, 0)
    end
end

levelsWithHero('crates', 'runs at %d and pushes crates of %d, %d in a row%s',
               {{100, 230}, {6, 12, 20, 32}, {1, 4}, {'', ', against a wall'}}, function(speed, size, count, place)
    local crates = {}
    ground(0, 1200)
    if place ~= '' then wall(500, 160) end
    for i = 1, count do crates[i] = box(200 + i * (size + 2), 0, size, size) end
    run(speed, 500 / speed)
    expect('distance', hero.x, 250, place == '' and 600 or 503 - hero.width / 2)
    expectFree(crates, size)
    if place == '' then
        expect('distance of the first crate', positionOf(crates[1]) - hero.x, 0, (size + hero.width) / 2 + 12)
    end
end)

levelsWithHero('rubble', 'runs at %d over crates of %d, %d deep', {{80, 200}, {16, 24, 31}, {1, 3}},
               function(speed, size, depth)
    local columns, bottom = math.floor(256 / (size + 0.5)), -depth * size
    ground(0, 256)
    ground(512, 900)
    ground(256, 512, bottom)
    for x = 224, 512, 288 do wall(x, -32, bottom) end
    for i = 0, columns * depth - 1 do
        box(256 + (i % columns + 0.5) * 256 / columns, bottom + math.floor(i / columns) * size, size, size)
    end
    run(0, 1)
    cross(speed, 600)
end)

levelsWithHero('debris', 'runs at %d over %d pieces of a crate before a step of %d', {{100, 230}, {5, 20}, {0, 16}},
               function(speed, count, step)
    ground(0, 500)
    ground(500, 1100, step)
    for i = 1, count do box(150 + 14 * i, 0, 10, 10) end
    cross(speed, 700)
end)

levelsWithHero('wagons', 'runs at %d and pushes a wagon with wheels of %d', {{100, 200}, {5, 8, 14}},
               function(speed, radius)
    local wagon = box(240, radius, 70, 16)
    for x = 212, 268, 56 do pin(wagon, ball(x, radius, radius), x, radius) end
    ground(0, 1200)
    cross(speed, 400)
    expect('distance of the wagon', positionOf(wagon) - 35 - hero.x - hero.width / 2, -4)
end)

levelsWithHero('doors', 'runs at %d through a %s', {{100, 200}, {'door on a hinge', 'turnstile'}}, function(speed, kind)
    local top = hero.height + 10
    pin(ball(400, top, 3, true), box(400, 6, 8, kind == 'turnstile' and 2 * top - 12 or top), 400, top)
    ground(0, 900)
    cross(speed, 600)
end)

-- ---- The hero of the recipes

local function levelsWithRecipe(kind, ...) add(kind, {'recipe'}, ...) end

levelsWithRecipe('brinks', 'waits with its middle %d beyond the %s edge of %s',
                 {{4, 8, 12}, {'left', 'right'}, {'tiles', 'a raft'}}, function(distance, side, support)
    local direction = side == 'left' and -1 or 1
    if support == 'tiles' then
        ground(304, 496, 100)
    else
        local raft = box(400, 68, 192, 32)
        raft:setMass(1e12)
        raft:setGravityEnable(false)
        raft:setRotationEnable(false)
        raft:setVelocity {x = 50, y = 0}
    end
    moveHero(400 + direction * (96 + distance), 100)
    run(0, 10)
    expect('position of the feet', hero.y, 98, 102)
end)

levelsWithRecipe('bumps', 'runs up a slope of %d degrees with a step of %d after %d',
                 {{10, 20, 30}, {2, 4, 6, 8, 10, 12}, {130, 137}}, function(degrees, step, distance)
    local x, rise = 200 + distance, math.tan(math.rad(degrees))
    local y = distance * rise + step
    put(0, 0, cc.PhysicsBody:createEdgeChain({
        {x = 0, y = 0}, {x = 200, y = 0}, {x = x, y = y - step}, {x = x, y = y},
        {x = x + 100, y = y + 100 * rise}, {x = 800, y = y + 100 * rise},
    }, material), true)
    cross(200, 600)
end)

levelsWithRecipe('cliffs', 'runs against a slope of %d degrees', {{50, 60, 70}}, function(degrees)
    local top = 128 * math.tan(math.rad(degrees))
    local points = {{x = 0, y = 0}, {x = 300, y = 0}, {x = 428, y = top}, {x = 800, y = top}}
    put(0, 0, cc.PhysicsBody:createEdgeChain(points, material), true)
    run(200, 5)
    expect('distance', hero.x, 250, 300)
end)

-- ---- Without a hero

levelsWithoutHero('pucks', 'a mallet of at most %d hits a puck of at most %d, from %d',
                  {{400, 1000, 2500}, {250, 420}, {0, 20, 40, 60, 80}}, function(fastest, limit, start)
    local smooth = {density = 1, restitution = 1, friction = 0}
    world:setGravity {x = 0, y = 0}
    put(400, 250, cc.PhysicsBody:createEdgeBox({width = 480, height = 320}, smooth, 4), true)
    local mallet = put(250, 250, cc.PhysicsBody:createCircle(26, smooth))
    local puck = put(400, 210 + start, cc.PhysicsBody:createCircle(14, smooth))
    puck:setVelocityLimit(limit)
    for _ = 1, 1200 do
        local x, y = positionOf(puck)
        expect('distance from the table', math.max(math.abs(x - 400) - 240, math.abs(y - 250) - 160), -240, 10)
        local malletX, malletY = positionOf(mallet)
        local toX, toY = math.max(186, math.min(614, x)) - malletX, math.max(116, math.min(384, y)) - malletY
        local factor = math.min(20, fastest / math.max(1, math.sqrt(toX ^ 2 + toY ^ 2)))
        mallet:setVelocity {x = toX * factor, y = toY * factor}
        wait(1 / 60)
    end
end)

local function floor(kind)
    if kind == 'tiles' then ground(0, 1200) else edge() end
end

levelsWithoutHero('presses', '%d presses come down at %d on boxes that stand on %s',
                  {{1, 2, 3, 6}, {60, 150, 300}, {'tiles', 'an edge'}}, function(count, speed, floorKind)
    local boxes = {}
    floor(floorKind)
    for i = 1, count do
        boxes[i] = box(80 * i, 0, 24, 40)
        boxes[i]:setRotationEnable(false)
        local _, press = box(80 * i, 160, 64, 32, true)
        press:runAction(cc.MoveBy:create(150 / speed, {x = 0, y = -150}))
    end
    wait(150 / speed + 0.5)
    for _, body in ipairs(boxes) do expect('height of a pressed box', select(2, positionOf(body)), -20) end
end)

levelsWithoutHero('towers', 'boxes of %d, %d wide and %d high, stand on %s until a ball hits them',
                  {{16, 24, 32}, {1, 6}, {3, 6}, {'tiles', 'an edge'}}, function(size, columns, rows, floorKind)
    local boxes = {}
    floor(floorKind)
    wall(1200, 320)
    local function startOf(i) return 400 + i % columns * (size + 1) end
    for i = 0, columns * rows - 1 do boxes[i + 1] = box(startOf(i), math.floor(i / columns) * size, size, size) end
    wait(8)
    for i, body in ipairs(boxes) do
        expect('distance that a box has slid', math.abs(positionOf(body) - startOf(i - 1)), 0, size / 2)
    end
    ball(100, 60, 25):setVelocity {x = 400, y = 200}
    wait(5)
    expectFree(boxes, size)
end)

levelsWithoutHero('belts', '%s, %s than a conveyor belt of %s, move along',
                  {{'boxes', 'balls'}, {'older', 'newer'}, {'one box', 'tiles'}}, function(what, age, kind)
    local belt, bodies = {}, {}
    isReported = true
    local function addBelt()
        local first = #world:getAllBodies() + 1
        if kind == 'tiles' then ground(0, 1200) else box(600, -32, 1200, 32, true) end
        for i = first, #world:getAllBodies() do belt[world:getAllBodies()[i]] = true end
    end
    if age == 'newer' then addBelt() end
    for i = 1, 12 do bodies[i] = what == 'boxes' and box(40 * i, 4, 16, 16) or ball(40 * i, 12, 8) end
    if age == 'older' then addBelt() end
    local listener = cc.EventListenerPhysicsContact:create()
    listener:registerScriptHandler(function(contact, solve)
        solve:setSurfaceVelocity {x = belt[contact:getShapeA():getBody()] and -90 or 90, y = 0}
        return true
    end, 54)
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
    wait(6)
    local distance = 6 * 90 * (what == 'boxes' and 1 or 1 / 3)   -- balls roll, so they reach a third of the speed
    for i, body in ipairs(bodies) do expect('distance', positionOf(body) - 40 * i, 0.9 * distance, distance) end
end)

levelsWithoutHero('ramps', 'a ramp of %d degrees appears below boxes of %d', {{-30, -20, -10, 10, 20, 30}, {16, 32}},
                  function(degrees, size)
    local boxes, right, up = {}, math.cos(math.rad(degrees)), -math.sin(math.rad(degrees))   -- along the ramp
    wait(0.1)   -- the world is running already
    local _, ramp = put(400, 200, cc.PhysicsBody:createBox({width = 400, height = 16}, material), true)
    ramp:setRotation(degrees)
    for along = -160, 160, 40 do
        local above = 8 + size / 2
        local x, y = 400 + along * right - above * up, 200 + along * up + above * right
        local body, node = put(x, y, cc.PhysicsBody:createBox({width = size, height = size}, material))
        node:setRotation(degrees)
        boxes[body] = y
    end
    for _ = 1, 30 do
        wait(1 / 60)
        for body, startY in pairs(boxes) do
            expect('height of a jump', select(2, positionOf(body)) - startY, -math.huge, 1)
        end
    end
end)

levelsWithoutHero('planks', 'a plank of %d x %d, as dense as concrete, tips off a post under its end',
                  {{224, 800}, {20, 224}}, function(width, height)
    ground(0, 32, 500)
    local concrete = {density = 2400, restitution = 0, friction = 0.5}
    local plank = cc.PhysicsBody:createBox({width = width, height = height}, concrete)
    local _, node = put(16 + width / 2, 500 + height / 2, plank)
    wait(1)
    expect('angle', node:getRotation(), 30, 120)
end)

-- ---- Slow frames

levelsWithHero('hitches', 'falls by %d onto %s, and the frame before it lands takes %g s',
               {{60, 300}, {'tiles', 'an edge'}, {0.25, 0.6}}, function(height, floorKind, seconds)
    floor(floorKind)
    moveHero(100, height)
    wait(math.sqrt(height / 450) - 0.04)
    slowFrame(seconds)
    run(0, 1)
    expect('position of the feet', hero.y, -2, 2)
end)

-- ---- Fast forward

levelsWithoutHero('speeds', 'at %g times the normal speed, a tower stands on %s, and balls fall beside it',
                  {{1.5, 2, 3, 4}, {'tiles', 'an edge'}}, function(speed, floorKind)
    local boxes, balls = {}, {}
    floor(floorKind)
    for i = 1, 7 do boxes[i] = box(300, 32 * (i - 1), 32, 32) end
    for i = 1, 20 do balls[i] = ball(350 + 30 * i, 4 * i, 4) end
    fastForward(speed)
    wait(8 / speed)
    for i, body in ipairs(boxes) do
        local x, y = positionOf(body)
        expect('distance that a box has slid', math.abs(x - 300), 0, 16)
        expect('height of a box', y, 32 * i - 18, 32 * i - 15)
    end
    for _, body in ipairs(balls) do expect('height of a ball', select(2, positionOf(body)), 0) end
end)

return levels
