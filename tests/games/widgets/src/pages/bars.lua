-- Sliders, loading bars and images.

local kit = require 'src.kit'

return function(page)
    local track, bar = kit.bar(40)
    local slider = kit.slider(40)
    slider:addEventListenerSlider(function() bar:setPercent(slider:getPercent()) end)
    kit.place(page, slider, 120, 465, 'slider', 36)
    kit.place(page, track, 350, 465, 'follows it', 36)

    local pressed, disabled = kit.slider(60), kit.slider(60)
    pressed:setHighlighted(true)
    disabled:setBright(false)
    disabled:setTouchEnabled(false)
    kit.place(page, pressed, 580, 465, 'pressed', 36)
    kit.place(page, disabled, 810, 465, 'disabled', 36)

    for i, percent in ipairs {0, 10, 50, 100} do
        local x = 230 * i - 110
        for direction, name in pairs {[0] = 'from the left', [1] = 'from the right'} do
            local shown, some = kit.bar(percent)
            some:setDirection(direction)
            kit.place(page, shown, x, 405 - 55 * direction, percent .. ' %, ' .. name)
        end
        kit.place(page, kit.bar(percent, 200, 24), x, 290, percent .. ' %, nine-slice')
    end
    local wide = kit.slider(75)
    wide:setScale9Enabled(true)
    wide:setCapInsets(kit.rect(8, 7, 184, 2))
    wide:setSize {width = 860, height = 24}
    kit.place(page, wide, 460, 220, 'nine-slice', 36)

    local function picture(x, caption, change)
        local view = ccui.ImageView:create 'star.png'
        change(view)
        kit.place(page, view, x, 110, caption)
    end
    picture(80, 'picture', function() end)
    picture(230, 'own size', function(view)
        view:ignoreContentAdaptWithSize(false)
        view:setSize {width = 120, height = 60}
    end)
    picture(380, 'tinted', function(view) view:setColor {r = 120, g = 220, b = 255} end)
    picture(530, 'upside down', function(view) view:setFlippedY(true) end)
    picture(680, 'a part', function(view) view:setTextureRect(kit.rect(0, 0, 32, 64)) end)
    picture(830, 'nine-slice', function(view)
        view:loadTexture 'panel.png'
        view:setScale9Enabled(true)
        view:setSize {width = 130, height = 80}
    end)
end
