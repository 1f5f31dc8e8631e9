-- Panels with each type of layout, with clipping, and with backgrounds.

local kit = require 'src.kit'
local LINEAR, RELATIVE = 1, 2

local function tile(name, width, height)
    local tile = kit.sheet(width, height)
    local label = kit.text(name, 15)
    label:setPosition(width / 2, height / 2)
    tile:addChild(label)
    return tile
end

local function frame(page, x, y, caption, type)
    local panel = kit.panel(210, 190, {r = 180, g = 198, b = 218})
    panel:setLayoutType(type)
    panel:setPosition(x, y)
    page:addChild(panel)
    local label = kit.text(caption, 14)
    label:setPosition(x + 105, y - 12)
    page:addChild(label)
    return panel
end

return function(page)
    local column = frame(page, 10, 290, 'column with gravities', 1)
    for i, gravity in ipairs {1, 6, 3} do   -- left, centre, right
        local child = tile(i, 90, 44)
        column:addChild(child)
        child:getLayoutParameter(LINEAR):setGravity(gravity)
        child:getLayoutParameter(LINEAR):setMargin {left = 0, top = 12, right = 0, bottom = 0}
    end

    local row = frame(page, 240, 290, 'row with gravities', 2)
    for i, gravity in ipairs {2, 5, 4} do   -- top, centre, bottom
        local child = tile(i, 54, 70)
        row:addChild(child)
        child:getLayoutParameter(LINEAR):setGravity(gravity)
        child:getLayoutParameter(LINEAR):setMargin {left = 10, top = 0, right = 0, bottom = 0}
    end

    local relative = frame(page, 470, 290, 'relative to parent and siblings', 3)
    for name, align in pairs {TL = 1, TR = 3, C = 5, BL = 7, BR = 9} do
        local child = tile(name, 46, 36)
        relative:addChild(child)
        child:getLayoutParameter(RELATIVE):setAlign(align)
        child:getLayoutParameter(RELATIVE):setRelativeName(name)
    end
    for name, align in pairs {above = 11, below = 20, left = 14, right = 17} do
        local child = tile(name, 58, 26)
        relative:addChild(child)
        child:getLayoutParameter(RELATIVE):setAlign(align)
        child:getLayoutParameter(RELATIVE):setRelativeToWidgetName 'C'
    end

    local percent = frame(page, 700, 290, 'places and sizes in percent', 0)
    for i, x in ipairs {0.2, 0.5, 0.8} do
        local child = kit.sheet(0, 0)
        child:setAnchorPoint(0.5, 0.5)
        child:setSizeType(1)
        child:setSizePercent {x = 0.28, y = 0.2 * i}
        child:setPositionType(1)
        child:setPositionPercent {x = x, y = 0.5}
        percent:addChild(child)
    end

    local function clipping(x, caption, angle)
        local panel = frame(page, x, 50, caption, 0)
        panel:setClippingEnabled(true)
        panel:setRotation(angle)
        panel:setScale(0.75)
        panel:setPosition(x + 5, 95)
        local inner = kit.panel(160, 120, {r = 120, g = 160, b = 210})
        inner:setPosition(90, -30)
        inner:setClippingEnabled(true)
        panel:addChild(inner)
        for _, position in ipairs {{0, 190}, {105, 95}, {200, 20}} do
            local star = ccui.ImageView:create 'star.png'
            star:setScale(1.5)
            star:setPosition(unpack(position))
            panel:addChild(star)
            local small = ccui.ImageView:create 'star.png'
            small:setPosition(position[1], position[2])
            inner:addChild(small)
        end
    end
    clipping(20, 'clips', 0)
    clipping(240, 'clips while it is turned', 15)

    local gradient = frame(page, 470, 50, 'gradient', 0)
    gradient:setBackGroundColorType(2)
    gradient:setBackGroundColor({r = 255, g = 220, b = 120}, {r = 230, g = 90, b = 60})
    gradient:setBackGroundColorVector {x = 1, y = -1}
    local picture = frame(page, 700, 50, 'picture on a colour', 0)
    picture:setBackGroundImage 'star.png'
    picture:setBackGroundColorOpacity(120)
end
