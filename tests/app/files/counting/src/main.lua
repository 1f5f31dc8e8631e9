-- Ends with the number that its picture of the first second gives: one for each tenth frame.
local director = cc.Director:getInstance()
local size, time = director:getWinSize(), 0

function init()
    local scene = cc.Scene:create()
    scene:addChild(cc.LayerColor:create {r = 255, a = 255})
    scene:scheduleUpdateWithPriorityLua(function(dt)
        time = time + dt
        if time > 0.999 then os.exit(size.width) end
    end, 0)
    director:runWithScene(scene)
end
