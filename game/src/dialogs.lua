-- The dialogs for the settings, the best flights, and the result of a flight.

local kit = require 'src.kit'
local memory = require 'src.memory'
local sound = require 'src.sound'

local dialogs = {}

function dialogs.flights(scene)
    kit.dialog(scene, 'Best flights', 620, function(box, close)
        local list = ccui.ListView:create()
        list:setSize {width = 420, height = 386}   -- the last visible row is cut off, to show that the list scrolls
        list:setItemsMargin(8)
        for place, flight in ipairs(memory.flights) do
            local row = ccui.Layout:create()
            row:setSize {width = 420, height = 52}
            kit.put(row, kit.text(place .. '.', 28, kit.lilac), 30, 26)
            kit.put(row, kit.text(flight.score, 34, place == 1 and kit.gold or kit.white), 130, 26)
            kit.put(row, kit.text(flight.day, 24, kit.lilac), 320, 26)
            list:pushBackCustomItem(row)
        end
        kit.put(box, list, 64, 130)
        if #memory.flights == 0 then kit.put(box, kit.text('None yet. Off you go!', 28), 260, 330) end
        kit.put(box, kit.button('Close', 200, close), 260, 66)
    end)
end

function dialogs.settings(scene, onClose)
    local settings = memory.settings
    kit.dialog(scene, 'Settings', 620, function(box, close)
        local function caption(words, y)
            kit.put(box, kit.text(words, 28, kit.lilac), 52, y):setAnchorPoint {x = 0, y = 0.5}
        end

        caption('Colour', 480)
        local marker = kit.put(box, cc.Sprite:create 'box.png', 0, 0)
        local function mark() marker:setPosition(124 + 78 * settings.color, 480) end
        mark()
        for i, color in ipairs(memory.colors) do
            local choice = ccui.ImageView:create 'comet.png'
            choice:setColor(color)
            choice:setScale(1.6)   -- large enough for a thumb
            kit.onTap(choice, function()
                memory.set('color', i)
                mark()
            end)
            kit.put(box, choice, 124 + 78 * i, 480)
        end

        caption('Tail', 385)
        local slider = ccui.Slider:create()
        slider:loadBarTexture 'bar.png'
        slider:loadProgressBarTexture 'bar-full.png'
        slider:loadSlidBallTextures('knob.png', 'knob.png', 'knob.png')
        slider:setScale9Enabled(true)
        slider:setCapInsets {x = 8, y = 6, width = 24, height = 4}
        slider:setSize {width = 298, height = 16}
        slider:setPercent(settings.tail)
        slider:addEventListenerSlider(function() memory.set('tail', slider:getPercent()) end)
        kit.put(box, slider, 319, 385)

        caption('Show the way', 290)
        kit.put(box, kit.switch(settings.guide, function(isOn) memory.set('guide', isOn) end), 436, 290)

        caption('Sound', 195)
        kit.put(box, kit.switch(sound.isOn(), function(isOn)
            memory.set('isQuiet', not isOn)
            sound.followSettings()
        end), 436, 195)

        kit.put(box, kit.button('Done', 200, function()
            close()
            onClose()
        end), 260, 76)
    end)
end

function dialogs.result(scene, score, isBest, again, home)
    kit.dialog(scene, isBest and 'New best!' or 'Lost in space', 440, function(box)
        local label = kit.put(box, kit.text(score, 110), 260, isBest and 245 or 275)
        if isBest then
            sound.play 'best'
            label:runAction(cc.RepeatForever:create(cc.Sequence:create(
                cc.ScaleTo:create(0.4, 1.12), cc.ScaleTo:create(0.4, 1))))
        else
            kit.put(box, kit.text('Best ' .. memory.best(), 28, kit.lilac), 260, 190)
        end
        kit.put(box, kit.button('Home', 180, home, true), 142, 86)
        kit.put(box, kit.button('Again', 220, again), 358, 86)
    end)
end

return dialogs
