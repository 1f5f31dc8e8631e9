-- Texts with different fonts and alignments.

local kit = require 'src.kit'

return function(page)
    local system = ccui.Text:create('Font of the system', 'Serif', 30)
    system:setColor(kit.ink)
    kit.place(page, system, 200, 450, 'as large as its text')
    local file = ccui.Text:create('Font file 你好', 'fonts/MicroHei.ttf', 30)
    file:setTextColor {r = 30, g = 90, b = 190, a = 255}
    kit.place(page, file, 470, 450, 'font file')
    local outlined = ccui.Text:create('Outline', 'fonts/MicroHei.ttf', 34)
    outlined:enableOutline({r = 200, g = 70, b = 30, a = 255}, 2)
    kit.place(page, outlined, 720, 450, 'outline')

    kit.place(page, ccui.TextBMFont:create('Pictures 123', 'fonts/gold.fnt'), 200, 360, 'font of pictures')
    kit.place(page, ccui.TextAtlas:create('2024', 'fonts/digits.png', 24, 36, '.'), 470, 360, 'character map')
    local touched = kit.text('Touch me', 26)
    touched:setTouchEnabled(true)
    touched:setTouchScaleChangeEnabled(true)
    kit.place(page, touched, 720, 360, 'grows while it is touched')

    for horizontal = 0, 2 do
        for vertical = 0, 2 do
            local sheet = kit.sheet(280, 84)
            local text = kit.text('A text that takes two lines in its box', 18)
            text:ignoreContentAdaptWithSize(false)
            text:setSize {width = 260, height = 70}
            text:setTextHorizontalAlignment(horizontal)
            text:setTextVerticalAlignment(vertical)
            text:setPosition(140, 42)
            sheet:addChild(text)
            sheet:setPosition(20 + 300 * horizontal, 200 - 95 * vertical)
            page:addChild(sheet)
        end
    end
end
