-- Texts, buttons and dialogs in the style of this game.

local sound = require 'src.sound'

local kit = {
    white = {r = 255, g = 255, b = 255},
    lilac = {r = 190, g = 176, b = 255},
    gold = {r = 255, g = 209, b = 102},
    ink = {r = 74, g = 38, b = 70},
}

local FONT = 'fonts/Quicksand-Bold.ttf'
local TOUCH_ENDED = 2

--- Adds a node to a parent, at this position. Returns the node.
function kit.put(parent, node, x, y)
    parent:addChild(node)
    node:setPosition(x, y)
    return node
end

function kit.text(words, size, color)
    local label = cc.Label:createWithTTF(words, FONT, size)
    local c = color or kit.white
    label:setTextColor {r = c.r, g = c.g, b = c.b, a = 255}
    return label
end

--- A text with a shadow, which makes it readable on any background.
function kit.title(words, size, color)
    local label, factor = kit.text(words, size, color), cc.Director:getInstance():getContentScaleFactor()
    -- Labels multiply the offset of their shadow by the content scale factor.
    label:enableShadow({r = 46, g = 24, b = 92, a = 255}, {width = 0, height = -size / 8 / factor}, 0)
    return label
end

--- Calls a function, with a sound, each time the player taps the widget.
function kit.onTap(widget, act)
    widget:addTouchEventListener(function(_, event)
        if event ~= TOUCH_ENDED then return end   -- a touch also begins, and it may move or be cancelled
        sound.play 'tap'
        act()
    end)
end

function kit.button(words, width, onTap, isQuiet)
    local picture = isQuiet and 'button-quiet' or 'button'
    local button = ccui.Button:create(picture .. '.png', picture .. '-pressed.png')
    button:setScale9Enabled(true)
    button:setCapInsets {x = 24, y = 24, width = 12, height = 8}
    button:setSize {width = width, height = 80}
    button:setTitleFontName(FONT)
    button:setTitleFontSize(30)
    button:setTitleColor(isQuiet and kit.white or kit.ink)
    button:setTitleText(words)
    kit.onTap(button, onTap)
    return button
end

function kit.switch(isOn, onChange)
    local switch = ccui.CheckBox:create('box.png', 'box.png', 'tick.png', 'box.png', 'tick.png')
    switch:setSelectedState(isOn)
    switch:addEventListenerCheckBox(function()
        onChange(switch:getSelectedState())
        sound.play 'tap'
    end)
    return switch
end

--- Opens a dialog above the scene. `fill(box, close)` adds its contents; `close` is a function that closes the dialog.
function kit.dialog(scene, title, height, fill)
    local size, width = cc.Director:getInstance():getWinSize(), 520
    local dialog = ccui.Layout:create()
    dialog:setSize(size)   -- blocks the touches for everything below
    dialog:setCascadeOpacityEnabled(true)
    dialog:addChild(cc.LayerColor:create {r = 16, g = 10, b = 44, a = 170})
    scene:addChild(dialog, 100)

    local box = ccui.ImageView:create 'panel.png'
    box:setScale9Enabled(true)
    box:setSize {width = width, height = height}
    kit.put(dialog, box, size.width / 2, size.height / 2)
    kit.put(box, kit.text(title, 40, kit.gold), width / 2, height - 58)
    fill(box, function()
        box:removeFromParent()
        -- While the dialog fades out, it still blocks a quick second tap.
        dialog:runAction(cc.Sequence:create(cc.FadeOut:create(0.3), cc.RemoveSelf:create()))
    end)

    box:setScale(0.6)
    box:runAction(cc.EaseBackOut:create(cc.ScaleTo:create(0.3, 1)))
end

return kit
