-- Buttons and check boxes in all their states.

local kit = require 'src.kit'

return function(page)
    local taps = 0
    local counter = kit.text('Tapped 0 times', 20)
    local function count()
        taps = taps + 1
        counter:setString('Tapped ' .. taps .. ' times')
    end

    local function states(y, name, make)
        local normal, pressed, disabled = make(), make(), make()
        pressed:setHighlighted(true)
        disabled:setBright(false)
        disabled:setTouchEnabled(false)
        kit.place(page, normal, 160, y, name)
        kit.place(page, pressed, 400, y, 'pressed')
        kit.place(page, disabled, 640, y, 'disabled')
    end
    states(450, 'nine-slice', function() return kit.button('Play', 180, 60, count) end)
    states(355, 'one picture only, which grows', function()
        local button = ccui.Button:create 'star.png'
        button:addTouchEventListener(function(_, event) if event == kit.TOUCH_ENDED then count() end end)
        return button
    end)
    states(250, 'nine-slice without a pressed picture', function()
        local button = kit.button('Options', 180, 50, count)
        local plain = ccui.Button:create 'button.png'
        plain:setScale9Enabled(true)
        plain:setSize(button:getSize())
        plain:setTitleText 'Options'
        plain:setTitleFontSize(20)
        return plain
    end)
    states(160, 'check box', function() return kit.checkBox(true) end)
    states(80, 'not selected', function() return kit.checkBox(false) end)

    counter:setPosition(830, 450)
    page:addChild(counter)
    local round = kit.button('Turned', 150, 50, count)
    round:setRotation(-20)
    kit.place(page, round, 830, 330)
    local faded = kit.button('Faded', 150, 50, count)
    faded:setCascadeOpacityEnabled(true)
    faded:setOpacity(110)
    kit.place(page, faded, 830, 200)
end
