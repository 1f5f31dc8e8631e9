-- Functions that all parts of this game use.

local kit = {}

kit.ink = {r = 38, g = 54, b = 74}
kit.faint = {r = 96, g = 116, b = 140}
kit.VALUE_CHANGED = 256
kit.TOUCH_UP_INSIDE = 32
local font = 'Sans'

function kit.size(width, height) return {width = width, height = height} end

function kit.text(text, size, color)
    local label = cc.Label:createWithSystemFont(text, font, size)
    label:setColor(color or kit.ink)
    return label
end

function kit.picture(name, insets)
    return cc.Scale9Sprite:create(insets or {x = 14, y = 12, width = 20, height = 20}, name .. '.png')
end

--- Adds a panel with a title. (x, y) is its lower left corner.
function kit.sheet(parent, title, x, y, width, height)
    local sheet = kit.picture 'panel'
    sheet:setPreferredSize(kit.size(width, height))
    sheet:setAnchorPoint {x = 0, y = 0}
    sheet:setPosition(x, y)
    parent:addChild(sheet)
    kit.place(sheet, kit.text(title, 18), width / 2, height - 22)
    return sheet
end

function kit.place(parent, node, x, y)
    node:setPosition(x, y)
    parent:addChild(node)
    return node
end

function kit.button(title, width, height, onTap)
    local button = cc.ControlButton:create(kit.text(title, math.floor(height * 0.42), {r = 255, g = 255, b = 255}),
        kit.picture 'button')
    button:setBackgroundSpriteForState(kit.picture 'button_pressed', 2)
    button:setBackgroundSpriteForState(kit.picture 'button_disabled', 4)
    button:setPreferredSize(kit.size(width, height))
    button:registerControlEventHandler(onTap or print, kit.TOUCH_UP_INSIDE)
    return button
end

--- Calls `show` with the control now and whenever its value changes.
function kit.follow(control, show)
    control:registerControlEventHandler(show, kit.VALUE_CHANGED)
    show(control)
end

return kit
