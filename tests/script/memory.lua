-- Objects that come and go leave nothing behind.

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
    return collectgarbage 'count'
end

local before = objects(1000)
assert(objects(100000) < before + 100)   -- kilobytes
