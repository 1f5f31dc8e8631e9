-- Rich texts, built from elements and from markup.

local kit = require 'src.kit'
local white = {r = 255, g = 255, b = 255}

return function(page)
    local text = ccui.RichText:create()
    text:ignoreContentAdaptWithSize(false)
    text:setSize {width = 380, height = 240}
    local parts = {
        {'Parts of a text have their own ', 20, kit.ink}, {'colours', 20, {r = 210, g = 60, b = 40}}, {' and ', 20, kit.ink},
        {'sizes', 34, {r = 30, g = 120, b = 70}}, {', and are wrapped where a row ends. ', 20, kit.ink},
    }
    for tag, part in ipairs(parts) do
        local words, size, color = unpack(part)
        text:pushBackElement(ccui.RichElementText:create(tag, color, 255, words, 'Sans', size))
    end
    text:pushBackElement(ccui.RichElementImage:create(6, white, 255, 'star.png', 0, 1))
    text:pushBackElement(ccui.RichElementText:create(7, kit.ink, 255, ' Pictures too, and ', 'Sans', 20))
    local button = kit.button('buttons', 100, 36)
    text:pushBackElement(ccui.RichElementCustomNode:create(8, white, 255, button))
    kit.place(page, text, 220, 280, 'built by hand')

    local markup = 'Markup: <color=FFC850FF>colour</color>, <size=30>size</size>, <u>underline</u>, '
        .. '<outline=2=F2662EFF>outline</outline>, <shadow>shadow</shadow>,<br>'
        .. 'a <link="more"><color=8CC8FFFF><u>link</u></color></link>, a picture <img="star.png"> and '
        .. '中文字也可以换行，不会在一个字的中间断开。'
    local board = kit.panel(440, 260, {r = 60, g = 84, b = 112})
    board:setPosition(460, 150)
    page:addChild(board)
    local box = ccui.RichTextBox:create(markup, 'fonts/MicroHei.ttf', 20, {width = 400, height = 240})
    box:setAnchorPoint {x = 0, y = 0}
    box:setPosition(20, 10)
    board:addChild(box)
    local caption = kit.text('from markup', 14)
    caption:setPosition(680, 136)
    page:addChild(caption)
end
