-- The comet with its tail, in the colour that the player has chosen.

local kit = require 'src.kit'
local memory = require 'src.memory'

return function(parent)
    local color = memory.color()
    local tail = cc.MotionStreak:create(0.15 + memory.settings.tail / 60, 4, 30, color, 'tail.png')
    tail:setBlendFunc(770, 1)   -- additive blending, so that the tail glows
    parent:addChild(tail, 1)

    local comet = cc.Sprite:create 'comet.png'
    comet:setColor(color)
    parent:addChild(comet, 2)
    kit.put(comet, cc.Sprite:create 'comet-face.png', 24, 24)

    return {
        move = function(x, y)
            comet:setPosition(x, y)
            tail:setPosition(x, y)
        end,
        burst = function()
            local sparks = kit.put(parent, cc.ParticleSystemQuad:create 'sparks.plist', comet:getPosition())
            sparks:setPositionType(1)   -- the sparks scroll with the planets
            sparks:setStartColor {r = color.r / 255, g = color.g / 255, b = color.b / 255, a = 1}
            sparks:setAutoRemoveOnFinish(true)
        end,
        hide = function() comet:setVisible(false) end,
        remove = function()
            comet:removeFromParent()
            tail:removeFromParent()
        end,
    }
end
