-- Plays the sample game without a mistake, and then misses. The player has played an older version, without the tail.

local files = cc.FileUtils:getInstance()
local game = files:getSearchPaths()[1] .. '../../../game/'
files:addSearchPath(game)
files:addSearchPath(game .. 'res/')
local director = cc.Director:getInstance()
director:getOpenGLView():setFrameSize(64, 96)   -- a small window, because the test draws thousands of frames
cc.UserDefault:getInstance():setStringForKey('settings', '{"color":2}')
require 'src.main'
local run = director.runWithScene
director.runWithScene = director.replaceScene   -- the stage has a scene already
init()
director.runWithScene = run
stage.steps(30)
assert(stage.listen(0.5) > 0.02, 'no music')

local function tap(x, y)   -- a position in the game; the window is in the upper left corner of the stage
    stage.tap(x / 10, 320 - 96 + y / 10)
    stage.step()
end
local title = director:getRunningScene()
local nodes = title:getChildrenCount()
tap(423, 116)
stage.steps(30)
assert(title:getChildrenCount() > nodes, 'the button "Settings" opens a dialog')
tap(418, 650)
stage.steps(2)
local saved = require('cjson').decode(cc.UserDefault:getInstance():getStringForKey 'settings')
assert(saved.color == 3 and saved.tail == 50, 'a new colour is saved at once')
tap(320, 246)
tap(320, 246)
stage.steps(30)
assert(director:getRunningScene() == title, 'the second tap on "Done" presses the button "Play" below')
assert(title:getChildrenCount() == nodes, 'the button "Done" closes the dialog')

math.randomseed(7)
local scene = require('src.play')()
local flight = scene.flight
director:replaceScene(scene)

--- Whether the comet would fly to the middle of the next planet now.
local function aims()
    local target
    for _, planet in ipairs(flight.planets) do
        if planet.y > flight.planet.y and (not target or planet.y < target.y) then target = planet end
    end
    local x, y = target.x - flight.x, target.y - flight.y
    return x * flight.dx + y * flight.dy > 0 and math.abs(x * flight.dy - y * flight.dx) < 25
end

stage.steps(900)
assert(flight.isCircling, 'the first planet holds the comet until the first tap')
for _ = 1, 4000 do
    if flight.isCircling and aims() then stage.tap(5, 5) end
    stage.step()
    if flight.score >= 20 and flight.isCircling or flight.isOver then break end
end
assert(flight.score >= 20, 'the pilot was lost at ' .. flight.score)

local memory = require 'src.memory'
onApplicationDidEnterBackground()
saved = require('cjson').decode(cc.UserDefault:getInstance():getStringForKey 'flights')
assert(saved[1].score == flight.score, 'a player who closes the game in the middle of a flight loses the score')

local home, score = flight.planet, flight.score   -- a planet that the comet has already visited
stage.tap(5, 5)
flight.x, flight.y, flight.dx, flight.dy = home.x, home.y + home.orbit + 9, 0, -1
stage.step()
assert(flight.planet == home and flight.score == score, 'a planet counts once')

stage.steps(1200)   -- a comet can't stay at a planet forever
assert(flight.isOver)
assert(#memory.flights == 1 and memory.best() == flight.score, 'each flight is listed once')
