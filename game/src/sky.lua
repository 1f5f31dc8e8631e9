-- The evening sky in the background. While the comet climbs, near stars move more than far ones (parallax scrolling).

local kit = require 'src.kit'

return function(scene)
    local size = cc.Director:getInstance():getWinSize()
    local background = cc.LayerGradient:create({r = 24, g = 17, b = 66, a = 255}, {r = 112, g = 62, b = 140, a = 255})
    scene:addChild(background)

    local layers = {}
    for depth = 1, 3 do
        local layer = cc.SpriteBatchNode:create('glow.png', 40)
        scene:addChild(layer)
        layers[depth] = {node = layer, stars = {}}
        for i = 1, 32 - depth * 7 do
            local star = kit.put(layer, cc.Sprite:createWithTexture(layer:getTexture()), math.random(0, size.width), 0)
            star:setScale(0.08 + 0.1 * depth + 0.1 * math.random())
            star:setOpacity(math.random(70, 200))
            layers[depth].stars[i] = {node = star, y = math.random() * size.height}
            star:runAction(cc.RepeatForever:create(cc.Sequence:create(
                cc.DelayTime:create(3 * math.random()), cc.FadeTo:create(1, 40), cc.FadeTo:create(1, 220))))
        end
    end

    --- Colours the sky and moves the stars for this height. A star that leaves the screen at the bottom appears again
    --- at the top.
    return function(height)
        local blue = (1 - math.cos(height / 1000)) / 2   -- 0 where the horizon is purple, 1 where it is blue
        background:setEndColor {r = 112 - 92 * blue, g = 62 + 46 * blue, b = 140}
        for depth, layer in ipairs(layers) do
            for _, star in ipairs(layer.stars) do
                star.node:setPositionY((star.y - height * 0.08 * depth) % size.height)
            end
        end
    end
end
