-- The title screen.

local comet = require 'src.comet'
local dialogs = require 'src.dialogs'
local kit = require 'src.kit'
local memory = require 'src.memory'
local planet = require 'src.planet'
local sky = require 'src.sky'

local director = cc.Director:getInstance()

return function()
    local scene = cc.Scene:create()
    local size = director:getWinSize()
    local middle = size.width / 2
    local moveSky = sky(scene)

    for i, word in ipairs {'Little', 'Comet'} do
        local label = kit.title(word, 96, i == 1 and kit.white or kit.gold)
        kit.put(scene, label, middle, size.height - 60 - 96 * i)
        label:setScale(0)
        label:runAction(cc.Sequence:create(
            cc.DelayTime:create(0.15 * i), cc.EaseBackOut:create(cc.ScaleTo:create(0.5, 1))))
    end

    local home = planet(scene, middle, size.height / 2 - 10, 92, 2)
    home.wake()
    local traveller = comet(scene)

    local play = kit.button('Play', 300, function()
        director:replaceScene(cc.TransitionFade:create(0.4, require('src.play')()))
    end)
    kit.put(scene, play, middle, 212)
    play:runAction(cc.RepeatForever:create(cc.Sequence:create(
        cc.EaseSineInOut:create(cc.ScaleTo:create(0.8, 1.05)), cc.EaseSineInOut:create(cc.ScaleTo:create(0.8, 1)))))
    kit.put(scene, kit.button('Flights', 190, function() dialogs.flights(scene) end, true), middle - 103, 116)
    kit.put(scene, kit.button('Settings', 190, function()
        dialogs.settings(scene, function()
            traveller.remove()
            traveller = comet(scene)   -- in its new colour
        end)
    end, true), middle + 103, 116)
    if memory.best() > 0 then kit.put(scene, kit.text('Best ' .. memory.best(), 28, kit.lilac), middle, 46) end

    local time = 0
    scene:scheduleUpdateWithPriorityLua(function(seconds)
        time = time + seconds
        moveSky(time * 60)
        traveller.move(home.x + home.orbit * math.cos(time * 2), home.y + home.orbit * math.sin(time * 2))
    end, 0)
    return scene
end
