-- A list view with the best scores, whose rows are copies of a model, and a horizontal list view.

local kit = require 'src.kit'
local HORIZONTAL = 2

local function makeRow()
    local row = kit.sheet(400, 56)
    for name, x in pairs {place = 36, player = 170, score = 340} do
        local label = kit.text('', 20)
        label:setName(name)
        label:setPosition(x, 28)
        row:addChild(label)
    end
    return row
end

return function(page)
    local list = ccui.ListView:create()
    list:setSize {width = 420, height = 420}
    list:setPosition(20, 50)
    list:setItemsMargin(6)
    list:setGravity(2)
    list:setBounceEnabled(true)
    list:setItemModel(makeRow())
    for i = 1, 100 do
        list:pushBackDefaultItem()
        local row = list:getItem(i - 1)
        row:getChildByName 'place':setString(i)
        row:getChildByName 'player':setString('Player ' .. i * 37 % 101)
        row:getChildByName 'score':setString(10100 - 100 * i)
    end
    page:addChild(list)

    local chosen = kit.text('Touch a row', 22)
    kit.place(page, chosen, 690, 440)
    list:addEventListenerListView(function(_, event)
        if event == 1 then chosen:setString('Row ' .. list:getCurSelectedIndex() + 1) end
    end)

    local stars = ccui.ListView:create()
    stars:setDirection(HORIZONTAL)
    stars:setSize {width = 440, height = 100}
    stars:setPosition(470, 290)
    stars:setItemsMargin(10)
    stars:setBackGroundColorType(1)
    stars:setBackGroundColor {r = 190, g = 206, b = 224}
    for i = 1, 20 do
        local star = ccui.ImageView:create 'star.png'
        star:setColor {r = 255, g = 255 - i * 8, b = 255 - i * 12}
        stars:pushBackCustomItem(star)
    end
    page:addChild(stars)

    kit.place(page, kit.button('To the end', 180, 48, function() list:scrollToBottom(0.6, true) end), 580, 220)
    kit.place(page, kit.button('To the top', 180, 48, function() list:scrollToTop(0.6, true) end), 800, 220)
    kit.place(page, kit.button('Remove first', 180, 48, function() list:removeItem(0) end), 580, 150)
    kit.place(page, kit.button('Insert first', 180, 48, function() list:insertDefaultItem(0) end), 800, 150)
end
