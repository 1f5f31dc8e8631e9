-- A table with a million rows, and a scroll view.

local kit = require 'src.kit'

local rows, rowHeight, width = 1000000, 44, 260

local function makeCell(list, index)
    local cell = list:dequeueCell()
    if not cell then
        cell = cc.TableViewCell:create()
        local stripe = cc.LayerColor:create({r = 0, g = 0, b = 0, a = 255}, width, rowHeight)
        cell:addChild(stripe, 0, 1)
        local title = kit.text('', 18)
        title:setAnchorPoint {x = 0, y = 0.5}
        title:setPosition(16, rowHeight / 2)
        cell:addChild(title, 0, 2)
    end
    local shade = index % 2 == 0 and 250 or 236
    cell:getChildByTag(1):setColor {r = shade, g = shade, b = 250}
    cell:getChildByTag(2):setString('Row ' .. index + 1)
    return cell
end

return function(scene)
    local sheet = kit.sheet(scene, 'A million rows', 640, 210, 300, 410)
    local tapped = kit.place(sheet, kit.text('Tap a row.', 13, kit.faint), 150, 20)

    local list = cc.TableView:create(kit.size(width, 324))
    list:setDelegate()
    list:setVerticalFillOrder(0)
    list:registerScriptHandler(function() return rows end, 8)
    list:registerScriptHandler(function() return rowHeight, width end, 6)
    list:registerScriptHandler(makeCell, 7)
    list:registerScriptHandler(function(_, cell) tapped:setString('Row ' .. cell:getIdx() + 1 .. ' was tapped.') end, 2)
    list:registerScriptHandler(function(_, cell) cell:getChildByTag(1):setColor {r = 255, g = 214, b = 130} end, 3)
    list:registerScriptHandler(function(_, cell)
        local shade = cell:getIdx() % 2 == 0 and 250 or 236
        cell:getChildByTag(1):setColor {r = shade, g = shade, b = 250}
    end, 4)
    list:setPosition(20, 40)
    sheet:addChild(list)
    list:reloadData()

    local window = kit.sheet(scene, 'A larger sky', 640, 20, 300, 176)
    local sky = cc.LayerColor:create({r = 34, g = 52, b = 96, a = 255}, 780, 300)
    for i = 1, 60 do
        local star = cc.Sprite:create 'star.png'
        star:setScale(0.2 + i % 5 * 0.08)
        star:setRotation(i * 37)
        kit.place(sky, star, i * 483 % 780, i * 113 % 300)
    end
    local view = cc.ScrollView:create(kit.size(260, 116), sky)
    view:setPosition(20, 16)
    view:setContentOffset {x = -200, y = -80}
    window:addChild(view)
end
