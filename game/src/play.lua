-- A flight from planet to planet. The node `world` contains the planets, and moves down while the comet climbs.

local comet = require 'src.comet'
local dialogs = require 'src.dialogs'
local kit = require 'src.kit'
local memory = require 'src.memory'
local newPlanet = require 'src.planet'
local sky = require 'src.sky'
local sound = require 'src.sound'

local director = cc.Director:getInstance()
local TOUCH_BEGAN = 40

local SPEED = 560        -- of the comet in flight, in points per second
local MARGIN = 200       -- height above and below the screen in which planets exist
local GUIDE_DOTS = 7
local WARNING = 1.2      -- in seconds; before a planet lets the comet go, its ring is golden and ticks
local TICK = 0.2         -- in seconds, from one tick to the next

return function()
    local scene, world = cc.Scene:create(), cc.Node:create()
    local size = director:getWinSize()
    local moveSky = sky(scene)
    scene:addChild(world)
    local label = kit.put(scene, kit.title('0', 60), 32, size.height - 54)
    label:setAnchorPoint {x = 0, y = 0.5}
    kit.put(world, kit.text('Tap when the next planet is ahead', 30), size.width / 2, 70)   -- scrolls away later

    -- The state of the game: the comet is at (x, y) and moves in the direction (dx, dy). It circles `planet`, or has
    -- just left it.
    local flight = {score = 0, planets = {}, x = size.width / 2, y = 100, dx = 1, dy = 0}
    scene.flight = flight   -- for tests
    local traveller = comet(world)
    local stars = {}
    local camera, landings = 0, 0

    local guide = {}   -- dots ahead of the comet
    for i = 1, GUIDE_DOTS do
        guide[i] = kit.put(world, cc.Sprite:create 'comet.png', 0, 0)
        guide[i]:setOpacity(255 - 30 * i)
    end

    local function isOnScreen(x, y)
        return x > 0 and x < size.width and y > camera and y < camera + size.height
    end

    --- The planet that would catch the comet at this position, or nil.
    local function findPlanet(x, y)
        for _, planet in ipairs(flight.planets) do
            local distance = math.sqrt((x - planet.x) ^ 2 + (y - planet.y) ^ 2)
            if distance < planet.orbit and planet ~= flight.planet then return planet end
        end
    end

    local function addPlanet()
        local planets, count = flight.planets, #flight.planets
        local last, difficulty = planets[count], math.min(flight.score / 40, 1)
        if not last then
            planets[1] = newPlanet(world, size.width / 2, 260, 80, math.random(6))
            return
        end
        local side = last.x < size.width / 2 and 1 or -1
        local x = size.width / 2 + side * math.random(20, 170)
        local y = last.y + math.random(280, 320 + 60 * difficulty)
        planets[count + 1] = newPlanet(world, x, y, math.random(62, 84) - 18 * difficulty, math.random(6))
        if math.random() < 0.5 then
            local star = kit.put(world, cc.Sprite:create 'star.png', (last.x + x) / 2, (last.y + y) / 2)
            star:runAction(cc.RepeatForever:create(cc.RotateBy:create(4, 360)))
            stars[#stars + 1] = star
        end
    end

    local function addScore(points, x, y)
        flight.score = flight.score + points
        label:setString(flight.score)
        label:setScale(1.2)
        label:runAction(cc.EaseBackOut:create(cc.ScaleTo:create(0.3, 1)))
        local note = kit.put(world, kit.text('+' .. points, 44, kit.gold), x, y)
        note:runAction(cc.Sequence:create(
            cc.Spawn:create(cc.MoveBy:create(0.7, {x = 0, y = 70}), cc.FadeOut:create(0.7)), cc.RemoveSelf:create()))
    end

    --- Lets the comet circle the planet, in the direction in which it arrives.
    local function catch(planet)
        local x, y = flight.x - planet.x, flight.y - planet.y
        flight.planet, flight.isCircling = planet, true
        flight.angle = math.atan2(y, x)
        flight.turn = x * flight.dy - y * flight.dx > 0 and 1 or -1
        flight.hold, flight.held = math.max(6 - flight.score / 15, 2.5), 0
        planet.wake()
    end

    local function leave()
        sound.play('leave', flight.x)
        flight.planet.letGo()
        flight.isCircling = false
    end

    local function finish()
        flight.isOver = true
        sound.play('lost', flight.x)
        traveller.burst()
        traveller.hide()
        local isBest = flight.score > memory.best()
        memory.flights = memory.saveFlight(flight.score)
        local function go(to)
            return function() director:replaceScene(cc.TransitionFade:create(0.3, require(to)())) end
        end
        scene:runAction(cc.Sequence:create(cc.DelayTime:create(0.7), cc.CallFunc:create(function()
            dialogs.result(scene, flight.score, isBest, go 'src.play', go 'src.title')
        end)))
    end

    local function circle(seconds)
        local planet = flight.planet
        flight.held = flight.held + seconds
        local speed = SPEED * math.min(0.4 + flight.score / 100, 0.55)   -- slower at first, to give time for aiming
        flight.angle = flight.angle + flight.turn * speed / planet.orbit * seconds
        local x, y = math.cos(flight.angle), math.sin(flight.angle)
        flight.x, flight.y = planet.x + planet.orbit * x, planet.y + planet.orbit * y
        flight.dx, flight.dy = -flight.turn * y, flight.turn * x
        planet.ring:setPercentage(100 * (1 - flight.held / flight.hold))
        local left = flight.hold - flight.held
        if left < 0 then
            leave()
        elseif left < WARNING then
            planet.ring:setColor(kit.gold)
            local isTick = left % TICK + seconds >= TICK   -- `left` has just passed a multiple of TICK
            if isTick then sound.play('tick', planet.x) end
        end
    end

    local function fly(seconds)
        flight.x, flight.y = flight.x + flight.dx * SPEED * seconds, flight.y + flight.dy * SPEED * seconds
        local planet = findPlanet(flight.x, flight.y)
        if planet then
            sound.play('land', planet.x, landings)
            traveller.burst()
            if not planet.isAwake then   -- each planet counts only once, and raises the pitch of the next landing
                landings = landings + 1
                addScore(1, planet.x, planet.y + planet.orbit + 30)
            end
            catch(planet)
            return
        end
        for i, star in ipairs(stars) do
            local x, y = star:getPosition()
            if math.abs(flight.x - x) < 44 and math.abs(flight.y - y) < 44 then
                star:removeFromParent()
                table.remove(stars, i)
                sound.play('star', x)
                addScore(2, x, y)
                break
            end
        end
        if not isOnScreen(flight.x, flight.y) then finish() end
    end

    local function moveCamera(seconds)
        camera = camera + (flight.planet.y - 260 - camera) * math.min(4 * seconds, 1)
        world:setPositionY(-camera)
        moveSky(camera)
    end

    --- Whether the comet would reach a sleeping planet if it left now.
    local function isAiming()
        local x, y = flight.x, flight.y
        while isOnScreen(x, y) do
            local planet = findPlanet(x, y)
            if planet then return not planet.isAwake end
            x, y = x + 10 * flight.dx, y + 10 * flight.dy
        end
        return false
    end

    --- Shows where the comet would fly. The dots are large and golden when it is time to tap.
    local function showTheWay()
        local isTime = isAiming()
        for i, dot in ipairs(guide) do
            dot:setVisible(memory.settings.guide and flight.isCircling)
            dot:setPosition(flight.x + flight.dx * (20 + 34 * i), flight.y + flight.dy * (20 + 34 * i))
            dot:setColor(isTime and kit.gold or kit.white)
            dot:setScale(isTime and 0.6 or 0.3)
        end
    end

    --- Adds planets above the screen, and removes planets and stars that have moved out below it.
    local function tidy()
        local planets = flight.planets
        while planets[#planets].y < camera + size.height + MARGIN do addPlanet() end
        while planets[1].y < camera - MARGIN do table.remove(planets, 1).remove() end
        while stars[1] and stars[1]:getPositionY() < camera - MARGIN do table.remove(stars, 1):removeFromParent() end
    end

    addPlanet()
    tidy()
    catch(flight.planets[1])
    flight.hold = math.huge   -- the first planet waits for the first tap

    scene:scheduleUpdateWithPriorityLua(function(seconds)
        if flight.isOver then return end
        if flight.isCircling then circle(seconds) else fly(seconds) end
        traveller.move(flight.x, flight.y)
        moveCamera(seconds)
        showTheWay()
        tidy()
    end, 0)

    local touches = cc.EventListenerTouchOneByOne:create()
    touches:registerScriptHandler(function()
        if flight.isCircling then leave() end
        return true
    end, TOUCH_BEGAN)
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(touches, scene)

    -- The player may close the game in the middle of a flight. The runtime calls this global function, so the function
    -- of the newest flight replaces the one before.
    function onApplicationDidEnterBackground()
        if not flight.isOver then memory.saveFlight(flight.score) end
    end
    return scene
end
