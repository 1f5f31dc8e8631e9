-- A scroll view for both directions, and a page view.

local kit = require 'src.kit'
local BOTH = 3

return function(page)
    local map = ccui.ScrollView:create()
    map:setSize {width = 420, height = 400}
    map:setPosition(20, 60)
    map:setDirection(BOTH)
    map:setBounceEnabled(true)
    map:setInnerContainerSize {width = 1000, height = 1000}
    for column = 0, 9 do
        for row = 0, 9 do
            local tint = (column + row) % 2 * 30
            local tile = kit.panel(100, 100, {r = 150 + tint, g = 180 + tint, b = 210 + tint})
            tile:setPosition(column * 100, row * 100)
            tile:setTouchEnabled(false)
            map:addChild(tile)
        end
    end
    local button = kit.button('Middle', 120, 50, function() map:scrollToPercentBothDirection({x = 50, y = 50}, 0.5, true) end)
    button:setPosition(200, 850)
    map:addChild(button)
    page:addChild(map)

    local book = ccui.PageView:create()
    book:setSize {width = 420, height = 340}
    book:setPosition(480, 120)
    for i, color in ipairs {{r = 250, g = 214, b = 150}, {r = 170, g = 220, b = 180}, {r = 200, g = 190, b = 240}} do
        local sheet = kit.panel(420, 340, color)
        local label = kit.text('Page ' .. i, 40)
        label:setPosition(210, 170)
        sheet:addChild(label)
        book:addPage(sheet)
    end
    page:addChild(book)
    local number = kit.text('Page 1 of 3', 20)
    kit.place(page, number, 690, 80)
    book:addEventListenerPageView(function() number:setString('Page ' .. book:getCurPageIndex() + 1 .. ' of 3') end)
    book:scrollToPage(1)
end
