-- Is closed in its first frame. Counts these runs, and prints the events that it gets.
local settings = cc.UserDefault:getInstance()
local times = settings:getIntegerForKey 'closed'

function onApplicationDidEnterBackground()
    io.stderr:write 'background '
    settings:setIntegerForKey('closed', times + 1)
end

function init()
    local scene = cc.Scene:create()
    scene:registerScriptHandler(function(event)
        io.stderr:write(event, ' ')
        if event == 'enter' then os.execute 'kill $PPID' end
        if event == 'exit' then cc.Director:getInstance():mainLoop() end -- too late for another frame
    end)
    cc.Director:getInstance():runWithScene(scene)
    io.stderr:write(times, ': ')
end
