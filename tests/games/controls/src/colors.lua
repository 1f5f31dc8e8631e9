-- A colour picker, and edit boxes.

local kit = require 'src.kit'

return function(scene)
    local sheet = kit.sheet(scene, 'Colours', 340, 320, 280, 300)
    local picker = kit.place(sheet, cc.ControlColourPicker:create(), 140, 160)
    local name = kit.place(sheet, kit.text('', 22), 140, 38)
    kit.follow(picker, function()
        local color = picker:getColor()
        name:setColor(color)
        name:setString(('#%02X%02X%02X'):format(color.r, color.g, color.b))
    end)
    picker:setColor {r = 40, g = 120, b = 220}
    name:setColor(picker:getColor())
    name:setString '#2878DC'

    local fields = kit.sheet(scene, 'Text', 340, 20, 280, 280)
    local heard = kit.place(fields, kit.text('Tap a box and type.', 13, kit.faint), 140, 24)
    for i, row in ipairs {{'Your name', 0}, {'Password', 0, 0}, {'A number', 2}} do
        local placeholder, mode, flag = unpack(row)
        local box = cc.EditBox:create(kit.size(240, 44), kit.picture 'panel')
        box:setPlaceHolder(placeholder)
        box:setFont('Sans', 20)
        box:setFontColor(kit.ink)
        box:setPlaceholderFontColor {r = 160, g = 174, b = 192}
        box:setInputMode(mode)
        if flag then box:setInputFlag(flag) end
        box:registerScriptEditBoxHandler(function(event, from)
            heard:setString(event .. ': ' .. #from:getText() .. ' bytes')
        end)
        kit.place(fields, box, 140, 274 - 58 * i)
    end
end
