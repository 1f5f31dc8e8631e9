-- A planet. It sleeps until the comet visits it, and smiles from then on.

local kit = require 'src.kit'

local RADIUS = 50   -- of the planets in the images

return function(parent, x, y, radius, kind)
    local planet = {x = x, y = y, radius = radius, orbit = radius + 42}
    local scale = radius / RADIUS

    -- The ring shows how long the planet will still hold the comet.
    local ring = cc.ProgressTimer:create(cc.Sprite:create 'ring.png')
    ring:setPercentage(100)
    ring:setScale(planet.orbit / 95)
    ring:setOpacity(70)
    planet.ring = kit.put(parent, ring, x, y)

    planet.node = kit.put(parent, cc.Sprite:create('planet' .. kind .. '.png'), x, y)
    planet.node:setScale(scale)
    local face = kit.put(planet.node, cc.Sprite:create 'face-asleep.png', 64, 60)

    function planet.wake()
        planet.isAwake = true
        face:setTexture 'face-awake.png'
        ring:setOpacity(200)
        planet.node:stopAllActions()
        planet.node:setScale(scale * 0.82)
        planet.node:runAction(cc.EaseElasticOut:create(cc.ScaleTo:create(0.9, scale), 0.4))
    end

    function planet.letGo()
        ring:setColor(kit.white)   -- it is golden if the time was nearly over
        ring:runAction(cc.Spawn:create(cc.FadeTo:create(0.3, 70), cc.ProgressTo:create(0.3, 100)))
    end

    function planet.remove()
        ring:removeFromParent()
        planet.node:removeFromParent()
    end

    return planet
end
