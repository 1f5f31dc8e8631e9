-- Creates widgets with the images and colours of this game.

local kit = {}

kit.ink = {r = 38, g = 54, b = 74}
kit.TOUCH_ENDED = 2    -- touch event of a widget
kit.TOUCH_BEGAN = 40   -- event type for registerScriptHandler
local font = 'Sans'

function kit.rect(x, y, width, height) return {x = x, y = y, width = width, height = height} end

--- A panel, which is transparent if it has no colour.
function kit.panel(width, height, color)
    local panel = ccui.Layout:create()
    panel:setSize {width = width, height = height}
    if color then
        panel:setBackGroundColorType(1)
        panel:setBackGroundColor(color)
    end
    return panel
end

--- A panel with rounded corners.
function kit.sheet(width, height)
    local sheet = kit.panel(width, height)
    sheet:setBackGroundImageScale9Enabled(true)
    sheet:setBackGroundImage 'panel.png'
    return sheet
end

function kit.text(text, size, color)
    local label = ccui.Text:create(text, font, size)
    label:setColor(color or kit.ink)
    label:setTouchEnabled(false)
    return label
end

function kit.button(title, width, height, onTap)
    local button = ccui.Button:create('button.png', 'button_pressed.png', 'button_disabled.png')
    button:setScale9Enabled(true)
    button:setCapInsets(kit.rect(14, 12, 20, 20))
    button:setSize {width = width, height = height}
    button:setTitleFontName(font)
    button:setTitleFontSize(math.floor(height * 0.42))
    button:setTitleText(title)
    button:addTouchEventListener(function(_, event)
        if event == kit.TOUCH_ENDED and onTap then onTap() end
    end)
    return button
end

function kit.checkBox(isSelected)
    local box = ccui.CheckBox:create('box.png', 'box_pressed.png', 'check.png', 'box_disabled.png', 'check_disabled.png')
    box:setSelectedState(isSelected or false)
    return box
end

function kit.slider(percent)
    local slider = ccui.Slider:create()
    slider:loadBarTexture 'track.png'
    slider:loadProgressBarTexture 'fill.png'
    slider:loadSlidBallTextures('ball.png', 'ball_pressed.png', 'ball_disabled.png')
    slider:setPercent(percent)
    return slider
end

function kit.field(placeholder, width)
    local sheet = kit.sheet(width, 48)
    local field = ccui.TextField:create('', font, 22)
    field:getVirtualRenderer():setTextColor {r = kit.ink.r, g = kit.ink.g, b = kit.ink.b, a = 255}
    field:setPlaceHolder(placeholder)   -- after setTextColor, which would also change the colour of the placeholder
    field:setPosition(width / 2, 24)
    field:setTouchAreaEnabled(true)
    field:setTouchSize {width = width, height = 48}
    sheet:addChild(field)
    return sheet, field
end

--- A loading bar in front of an empty track.
function kit.bar(percent, width, height)
    local track, bar = ccui.ImageView:create 'track.png', ccui.LoadingBar:create('fill.png', percent)
    for _, part in ipairs {track, bar} do
        part:setTouchEnabled(false)
        if width then
            part:setScale9Enabled(true)
            part:setCapInsets(kit.rect(8, 7, 184, 2))
            part:setSize {width = width, height = height}
        end
    end
    bar:setPosition(track:getSize().width / 2, track:getSize().height / 2)
    track:addChild(bar)
    return track, bar
end

--- Adds a widget at this position, with a caption below. `height` is for widgets that are drawn higher than their size.
function kit.place(parent, widget, x, y, caption, height)
    widget:setPosition(x, y)
    parent:addChild(widget)
    if not caption then return end
    local label = kit.text(caption, 14, {r = 96, g = 116, b = 140})
    label:setPosition(x, y - (height or widget:getSize().height) / 2 - 14)
    parent:addChild(label)
end

return kit
