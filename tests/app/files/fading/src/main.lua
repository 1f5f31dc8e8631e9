-- Begins with a transition of a second, and says at its end how many frames were drawn.
local director = cc.Director:getInstance()

function init()
    local scene = cc.Scene:create()
    scene:registerScriptHandler(function(event)
        if event == 'exit' then io.stderr:write(director:getTotalFrames()) end
    end)
    director:runWithScene(cc.TransitionFade:create(1, scene))
end
