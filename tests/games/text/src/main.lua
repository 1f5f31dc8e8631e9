-- Shows all kinds of labels on several pages. The next page appears after a tap, or after three seconds.

local file, pictures = 'fonts/MicroHei.ttf', 'fonts/gold.fnt'
local languages = {'Quick brown fox', 'Съешь булок', '你好世界，测试文字'}
local white = {r = 255, g = 255, b = 255, a = 255}
local red = {r = 230, g = 40, b = 40, a = 255}
local blue = {r = 40, g = 80, b = 230, a = 255}
local black = {r = 0, g = 0, b = 0, a = 200}

local TOUCH_BEGAN, TOUCH_ENDED = 40, 42   -- event types for registerScriptHandler

local director = cc.Director:getInstance()
director:setProjection(0)   -- orthographic, so that a pixel of a letter covers exactly one pixel of the window
local page

--- Adds the label with its upper left corner at this position.
local function show(label, x, y)
    label:setAnchorPoint(0, 1)
    label:setPosition(x, y)
    page:addChild(label)
    return label
end

local function note(text, x, y)
    show(cc.Label:createWithTTF(text, file, 14), x, y):setTextColor {r = 160, g = 190, b = 220, a = 255}
end

--- Shows the bounding box of the label.
local function frame(label)
    local box = label:getBoundingBox()
    local frame = cc.LayerColor:create({r = 255, g = 255, b = 255, a = 30}, box.width, box.height)
    frame:setPosition(box.x, box.y)
    page:addChild(frame)
    return label
end

local pages = {}

pages['Fonts'] = function()
    local makers = {
        {'font file', function(text) return cc.Label:createWithTTF(text, file, 26) end},
        {'font file, distance field', function(text)
            return cc.Label:createWithTTF({fontFilePath = file, fontSize = 26, distanceFieldEnabled = true}, text)
        end},
        {'pictures', function(text) return cc.Label:createWithBMFont(pictures, text) end},
        {'system font', function(text) return cc.Label:createWithSystemFont(text, 'Sans', 26) end},
        {'older label, system font', function(text) return cc.LabelTTF:create(text, 'Serif', 26) end},
    }
    for row, maker in ipairs(makers) do
        local name, make = unpack(maker)
        note(name, 40, 650 - 90 * row)
        for column, text in ipairs(languages) do show(make(text), 300 * column - 260, 630 - 90 * row) end
    end
    note('character map, and its older label', 40, 110)
    show(cc.Label:createWithCharMap 'fonts/digits.plist', 40, 90):setString '2024.12'
    show(cc.LabelAtlas:_create('3/4', 'fonts/digits.png', 24, 36, 46), 340, 90)
end

pages['Effects'] = function()
    local effects = {
        {'none', function() end},
        {'outline', function(label) label:enableOutline(red, 2) end},
        {'shadow', function(label) label:enableShadow(black, {width = 3, height = -3}) end},
        {'both', function(label)
            label:enableOutline(blue, 2)
            label:enableShadow(black, {width = 4, height = -4})
        end},
        {'text colour', function(label) label:setTextColor {r = 255, g = 220, b = 60, a = 255} end},
        {'glow', function(label) label:enableGlow {r = 60, g = 255, b = 120, a = 255} end},
    }
    for row, effect in ipairs(effects) do
        local name, enable = unpack(effect)
        local y = 650 - 85 * row
        note(name, 40, y - 5)
        local labels = {
            cc.Label:createWithTTF({
                fontFilePath = file, fontSize = name == 'glow' and 60 or 34, distanceFieldEnabled = name == 'glow',
            }, 'Fox Лиса 你好'),
            cc.Label:createWithSystemFont('Fox Лиса 你好', 'Sans', 34),
            cc.Label:createWithBMFont(pictures, 'Fox Лиса'),
            cc.Label:createWithCharMap 'fonts/digits.plist',
        }
        labels[4]:setString '12'
        for column, x in ipairs {150, 430, 700, 870} do
            local isPossible = column == 1 or name ~= 'glow' and (column == 2 or name == 'none' or name == 'shadow')
            if isPossible then
                enable(labels[column])
                show(labels[column], x, y + 10)
            end
        end
    end
end

pages['Alignment'] = function()
    local text = 'Left or right,\nсправа, 左右'
    local makers = {
        {'font file', function() return cc.Label:createWithTTF(text, file, 16) end},
        {'system font', function() return cc.Label:createWithSystemFont(text, 'Sans', 16) end},
        {'pictures', function() return cc.Label:createWithBMFont(pictures, 'Ab Ж') end},
        {'character map', function()
            local label = cc.Label:createWithCharMap 'fonts/digits.plist'
            label:setString '12\n3'
            return label
        end},
    }
    for i, maker in ipairs(makers) do
        local name, make = unpack(maker)
        local x, y = 40 + 450 * ((i - 1) % 2), i < 3 and 590 or 300
        note(name, x, y)
        for column = 0, 2 do
            for row = 0, 2 do
                local label = make()
                label:setDimensions(135, 80)
                label:setAlignment(column, row)
                frame(show(label, x + 140 * column, y - 22 - 85 * row))
            end
        end
    end
end

local passage = 'Labels break their lines at spaces, 而中文可以在任何字之间换行。 Слова не рвутся.'

pages['Overflow'] = function()
    local function column(number, name, change)
        local x = 300 * number - 260
        note(name, x, 590)
        local makers = {
            function() return cc.Label:createWithTTF(passage, file, 20) end,
            function() return cc.Label:createWithBMFont(pictures, 'Golden letters wrap') end,
            function() return cc.Label:createWithSystemFont(passage, 'Sans', 20) end,
            function()
                local label = cc.Label:createWithCharMap 'fonts/digits.plist'
                label:setString '12.345\n678'
                return label
            end,
        }
        for row, make in ipairs(makers) do
            local label = make()
            change(label)
            frame(show(label, x, 703 - 135 * row))
        end
    end
    column(1, 'width 260', function(label) label:setWidth(260) end)
    column(2, 'width 260, height 60', function(label) label:setDimensions(260, 60) end)
    column(3, 'width 100, breaks anywhere', function(label)
        label:setLineBreakWithoutSpace(true)
        label:setDimensions(100, 125)
    end)
end

pages['Letters'] = function()
    for row, text in ipairs(languages) do
        local label = show(cc.Label:createWithTTF(text, file, 48), 60, 640 - 130 * row)
        label:enableShadow(black, {width = 3, height = -3})
        for i = 0, label:getStringLength() - 1 do
            local letter = label:getLetter(i)
            letter:setRotation(10 * math.sin(i))
            letter:setPositionY(letter:getPositionY() + 12 * math.sin(i * 0.9))
            letter:setColor {r = 255, g = 255 - 20 * i % 200, b = 120 + 15 * i % 130}
        end
    end
    local label = show(cc.Label:createWithBMFont(pictures, '1234567890'), 60, 130)
    for i = 0, 9 do label:getLetter(i):setScale(0.6 + i * 0.1) end
end

local isTyping = false

pages['Input'] = function()
    local function field(placeholder, y)
        local field = ccui.TextField:create(placeholder, file, 32)
        field:setPosition(480, y)
        field:setTouchAreaEnabled(true)
        field:setTouchSize {width = 600, height = 60}
        field:addEventListenerTextField(function(_, event)
            if event < 2 then isTyping = event == 0 end
        end)
        page:addChild(field)
        local line = cc.LayerColor:create({r = 255, g = 255, b = 255, a = 90}, 600, 2)
        line:setPosition(180, y - 28)
        page:addChild(line)
        return field
    end
    field('Tap here and type', 420)
    field('A secret, тайна, 不能看', 300):setPasswordEnabled(true)
end

local names = {'Fonts', 'Effects', 'Alignment', 'Overflow', 'Letters', 'Input'}
local current

local function turn()
    current = (current or 0) % #names + 1
    local scene = cc.Scene:create()
    page = cc.LayerColor:create {r = 45, g = 62, b = 90, a = 255}
    scene:addChild(page)
    show(cc.Label:createWithTTF(('%s %d/%d'):format(names[current], current, #names), file, 24), 40, 630)
    pages[names[current]]()

    local listener = cc.EventListenerTouchOneByOne:create()
    listener:registerScriptHandler(function() return true end, TOUCH_BEGAN)
    listener:registerScriptHandler(turn, TOUCH_ENDED)
    page:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, page)
    if director:getRunningScene() then director:replaceScene(scene) else director:runWithScene(scene) end
end

turn()
director:getScheduler():scheduleScriptFunc(function()
    if not isTyping then turn() end
end, 3, false)
