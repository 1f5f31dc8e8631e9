-- Exits after one second, with the width of the window as its status.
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
