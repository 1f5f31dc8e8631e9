-- Starts with a transition of one second, and prints the number of drawn frames at its end.
local director = cc.Director:getInstance()

function init()
    local scene = cc.Scene:create()
    scene:registerScriptHandler(function(event)
        if event == 'exit' then io.stderr:write(director:getTotalFrames()) end
    end)
    director:runWithScene(cc.TransitionFade:create(1, scene))
end
