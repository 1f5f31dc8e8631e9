-- Sliders, loading bars and pictures.

local kit = require 'src.kit'

return function(page)
    local bar = ccui.LoadingBar:create('fill.png', 40)
    local slider = kit.slider(40)
    slider:addEventListenerSlider(function() bar:setPercent(slider:getPercent()) end)
    kit.place(page, slider, 150, 450)
    kit.place(page, bar, 420, 450, 'follows the slider')

    local wide = kit.slider(75)
    wide:setScale9Enabled(true)
    wide:setCapInsets(kit.rect(8, 7, 184, 2))
    wide:setSize {width = 300, height = 24}
    kit.place(page, wide, 720, 450)

    for i, percent in ipairs {0, 10, 50, 100} do
        for direction, name in pairs {[0] = 'from the left', [1] = 'from the right'} do
            local some = ccui.LoadingBar:create('fill.png', percent)
            some:setDirection(direction)
            kit.place(page, some, 230 * i - 110, 380 - 60 * direction, percent .. ' %, ' .. name)
        end
        local slice = ccui.LoadingBar:create 'fill.png'
        slice:setScale9Enabled(true)
        slice:setCapInsets(kit.rect(8, 7, 184, 2))
        slice:setSize {width = 200, height = 24}
        slice:setPercent(percent)
        kit.place(page, slice, 230 * i - 110, 255, percent .. ' %, nine-slice')
    end

    local function picture(x, caption, change)
        local view = ccui.ImageView:create 'star.png'
        change(view)
        kit.place(page, view, x, 130, caption)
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
