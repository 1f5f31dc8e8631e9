-- Temporary objects must not leak memory.

local function objects(count)
    for _ = 1, count / 100 do
        for _ = 1, 100 do
            local node = cc.Node:create()
            node.field = {}
            node:registerScriptHandler(function() return node end)
        end
        stage.step()
    end
    collectgarbage()
    collectgarbage()
    return collectgarbage 'count', stage.kilobytesInUse()
end

local luaBefore, allBefore = objects(1000)
local lua, all = objects(100000)
assert(lua < luaBefore + 100 and all < allBefore + 2000)   -- in kilobytes; the graphics driver allocates 1024 at a time
