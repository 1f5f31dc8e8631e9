-- Text fields. A tap on one opens the keyboard.

local kit = require 'src.kit'

return function(page)
    local news = kit.text('Nothing has happened yet', 20)
    kit.place(page, news, 460, 440)
    local events = {[0] = 'opened the keyboard', 'closed the keyboard', 'typed', 'deleted a letter'}

    local function field(y, placeholder, change)
        local sheet, field = kit.field(placeholder, 420)
        sheet:setPosition(250, y)
        page:addChild(sheet)
        change(field)
        field:addEventListenerTextField(function(_, event)
            news:setString('You have ' .. events[event] .. ': ' .. field:getStringValue())
        end)
    end
    field(340, 'Your name', function() end)
    field(260, 'At most 5 letters', function(field)
        field:setMaxLengthEnabled(true)
        field:setMaxLength(5)
        field:setText 'Letters'
    end)
    field(180, 'Password', function(field)
        field:setText 'secret'
        field:setPasswordEnabled(true)
    end)
end
