-- Buttons, and controls that have a value.

local kit = require 'src.kit'

local function sprites(...)
    local made = {}
    for i, name in ipairs {...} do made[i] = cc.Sprite:create(name .. '.png') end
    return unpack(made)
end

return function(scene)
    local sheet = kit.sheet(scene, 'Buttons and values', 20, 20, 300, 600)

    local taps = 0
    local counter = kit.button('Tap me', 130, 44, function(button)
        taps = taps + 1
        button:setTitleForState(taps .. (taps == 1 and ' tap' or ' taps'), 1)
    end)
    kit.place(sheet, counter, 80, 530)
    local target = kit.place(sheet, kit.button('Disabled', 130, 44), 220, 530)
    target:setEnabled(false)

    local slider = cc.ControlSlider:create('track.png', 'fill.png', 'ball.png', 'ball_pressed.png')
    slider:setMaximumValue(100)
    kit.place(sheet, slider, 120, 458)
    local percent = kit.place(sheet, kit.text('', 16), 264, 458)
    kit.follow(slider, function() percent:setString(('%d %%'):format(slider:getValue())) end)
    slider:setValue(40)

    local on, off = kit.text('ON', 15, {r = 255, g = 255, b = 255}), kit.text('OFF', 15)
    local mask, onSide, offSide, thumb = sprites('switch_mask', 'switch_on', 'switch_off', 'switch_thumb')
    local switch = cc.ControlSwitch:create(mask, onSide, offSide, thumb, on, off)
    kit.place(sheet, switch, 80, 386)
    kit.place(switch, sprites 'switch_rim', 50, 18)
    kit.place(sheet, kit.text('wakes the button', 14, kit.faint), 208, 386)
    kit.follow(switch, function()
        target:setEnabled(switch:isOn())
        target:setTitleForState(switch:isOn() and 'Enabled' or 'Disabled', 1)
    end)
    switch:setOn(false)

    local stepper = cc.ControlStepper:create(sprites('stepper_minus', 'stepper_plus'))
    stepper:setMaximumValue(20)
    kit.place(sheet, stepper, 80, 312)
    local steps = kit.place(sheet, kit.text('', 24), 208, 312)
    kit.follow(stepper, function() steps:setString(('%d'):format(stepper:getValue())) end)

    local knob = cc.ControlPotentiometer:create('knob_track.png', 'knob_progress.png', 'knob_thumb.png')
    kit.place(sheet, knob, 110, 162)
    local volume = kit.place(sheet, kit.text('', 24), 230, 162)
    kit.follow(knob, function() volume:setString(('%.2f'):format(knob:getValue())) end)
    knob:setValue(0.3)

    kit.place(sheet, kit.text('All of them answer to taps and drags.', 13, kit.faint), 150, 24)
end
