-- A scene from the builder editor. All that is seen and all that moves is in res/aquarium.ccbi; here are only the rules.

for _, game in ipairs {'scene', 'widgets', 'text'} do   -- for their pictures
    cc.FileUtils:getInstance():addSearchPath('../' .. game .. '/res')
end

local Aquarium = {stars = 0}

function Aquarium:count(stars)
    self.stars = stars
    self.score:setString('Stars eaten: ' .. stars)
end

function Aquarium:onFeed()   -- the button
    self.button:setEnabled(false)
    self.timelines:runAnimationsForSequenceNamed 'feed'
end

function Aquarium:onBite() self:count(self.stars + 1) end   -- keyframes
function Aquarium:onReady() self.button:setEnabled(true) end

local game = {}

function game:onAgain()   -- the shell
    Aquarium:count(0)
    Aquarium.timelines:runAnimationsForSequenceNamedTweenDuration('arrive', 0.4)
end

local scene = cc.Scene:create()
scene:addChild(require 'src.connect'('aquarium', game, {Aquarium = Aquarium}))
Aquarium:count(0)
cc.Director:getInstance():runWithScene(scene)
