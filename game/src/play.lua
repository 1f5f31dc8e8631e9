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

return function()
    local scene, world = cc.Scene:create(), cc.Node:create()
    local size = director:getWinSize()
    local moveSky = sky(scene)
    scene:addChild(world)
    local label = kit.put(scene, kit.title('0', 60), 32, size.height - 54)
    label:setAnchorPoint {x = 0, y = 0.5}
    kit.put(world, kit.text('Tap when the next planet is ahead', 30), size.width / 2, 70)   -- scrolls away later

    local flight = {score = 0, planets = {}, x = 0, y = 0}   -- the state of the game
    scene.flight = flight                                    -- for tests
    local traveller = comet(world)
    local stars = {}
    local camera, landings = 0, 0

    local guide = {}
    for i = 1, GUIDE_DOTS do
        guide[i] = kit.put(world, cc.Sprite:create 'glow.png', 0, 0)
        guide[i]:setScale(0.6)
        guide[i]:setOpacity(255 - 30 * i)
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
        flight.planet = planet
        flight.angle = math.atan2(y, x)
        flight.turn = x * flight.dy - y * flight.dx > 0 and 1 or -1
        flight.hold, flight.held = math.max(6 - flight.score / 15, 2.5), 0
        planet.wake()
    end

    local function leave()
        sound.play('leave', flight.x)
        flight.planet.letGo()
        flight.left, flight.planet = flight.planet, nil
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
        flight.angle = flight.angle + flight.turn * SPEED / planet.orbit * 0.55 * seconds
        local x, y = math.cos(flight.angle), math.sin(flight.angle)
        flight.x, flight.y = planet.x + planet.orbit * x, planet.y + planet.orbit * y
        flight.dx, flight.dy = -flight.turn * y, flight.turn * x
        planet.ring:setPercentage(100 * (1 - flight.held / flight.hold))
        if flight.held > flight.hold then leave() end
    end

    local function fly(seconds)
        flight.x, flight.y = flight.x + flight.dx * SPEED * seconds, flight.y + flight.dy * SPEED * seconds
        for _, planet in ipairs(flight.planets) do
            if planet ~= flight.left and math.sqrt((flight.x - planet.x) ^ 2 + (flight.y - planet.y) ^ 2) < planet.orbit then
                sound.play('land', planet.x, landings)
                traveller.burst()
                if not planet.isAwake then   -- each planet counts only once, and raises the pitch of the next landing
                    landings = landings + 1
                    addScore(1, planet.x, planet.y + planet.orbit + 30)
                end
                catch(planet)
                return
            end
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
        local height = flight.y - camera
        if flight.x < 0 or flight.x > size.width or height < 0 or height > size.height then finish() end
    end

    local function look(seconds)
        local target = (flight.planet or flight.left).y - 260
        camera = camera + (target - camera) * math.min(4 * seconds, 1)
        world:setPositionY(-camera)
        moveSky(camera)
        for i, dot in ipairs(guide) do
            dot:setVisible(memory.settings.guide and flight.planet ~= nil)
            dot:setPosition(flight.x + flight.dx * (20 + 34 * i), flight.y + flight.dy * (20 + 34 * i))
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
    flight.x, flight.y, flight.dx, flight.dy = size.width / 2, 100, 1, 0
    catch(flight.planets[1])

    scene:scheduleUpdateWithPriorityLua(function(seconds)
        if flight.isOver then return end
        if flight.planet then circle(seconds) else fly(seconds) end
        traveller.move(flight.x, flight.y)
        look(seconds)
        tidy()
    end, 0)

    local touches = cc.EventListenerTouchOneByOne:create()
    touches:registerScriptHandler(function()
        if flight.planet then leave() end
        return true
    end, TOUCH_BEGAN)
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(touches, scene)

    function onApplicationDidEnterBackground()   -- the player may close the game in the middle of a flight
        if not flight.isOver then memory.saveFlight(flight.score) end
    end
    return scene
end
