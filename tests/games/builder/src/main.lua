-- A scene that was made in the builder editor. All nodes and animations are in res/aquarium.ccbi, and only the game
-- logic is here.

for _, game in ipairs {'scene', 'widgets', 'text'} do   -- for the images of these games
    cc.FileUtils:getInstance():addSearchPath('../' .. game .. '/res')
end

local Aquarium = {stars = 0}

function Aquarium:count(stars)
    self.stars = stars
    self.score:setString('Stars eaten: ' .. stars)
end

function Aquarium:onFeed()   -- called by the button
    self.button:setEnabled(false)
    self.timelines:runAnimationsForSequenceNamed 'feed'
end

function Aquarium:onBite() self:count(self.stars + 1) end   -- called by keyframes, like onReady
function Aquarium:onReady() self.button:setEnabled(true) end

local game = {}

function game:onAgain()   -- called by the shell
    Aquarium:count(0)
    Aquarium.timelines:runAnimationsForSequenceNamedTweenDuration('arrive', 0.4)
end

local scene = cc.Scene:create()
scene:addChild(require 'src.connect'('aquarium', game, {Aquarium = Aquarium}))
Aquarium:count(0)
cc.Director:getInstance():runWithScene(scene)
