-- Compiled code assigns new values to a variable of another function. The garbage collector must not free these values,
-- whatever its settings are.

local source = [[
    local kept = {}
    local function renew() kept = {1, 2, 3} end
    ;('x'):rep(300):gsub('.', renew)   -- compiled while `kept` is still a local variable of a running function
    return renew, function() return kept end
]]
local function losses(rounds, everyTime)
    local lost, junk = 0, {}
    for _ = 1, rounds do
        local renew, get = loadstring(source)()
        for i = 1, 600 do
            ('x'):gsub('x', renew)
            for k = 1, 30 do junk[k] = {i, k, tostring(i)} end
            if #get() ~= 3 or get()[1] ~= 1 then lost = lost + 1 break end
            everyTime()
        end
    end
    return lost
end

local function nothing() end
assert(losses(300, nothing) == 0)
local pause, speed = collectgarbage('setpause', 100), collectgarbage('setstepmul', 5000)
assert(losses(300, nothing) == 0)
collectgarbage('setpause', pause)
collectgarbage('setstepmul', speed)
assert(losses(30, function() collectgarbage('step', 10) end) == 0)

-- Repeated steps finally complete a cycle.
local weak = setmetatable({{}}, {__mode = 'v'})
repeat until collectgarbage 'step'
repeat until collectgarbage 'step'
assert(weak[1] == nil)

-- A step restarts a stopped collector, and so does a restart. When they are called in every frame, the memory must not
-- grow, and not every call may run a whole cycle.
for _, option in ipairs {'step', 'restart'} do
    collectgarbage()
    local before, most, cycles = collectgarbage 'count', 0, 0
    for _ = 1, 300 do
        collectgarbage 'stop'
        collectgarbage(option)
        assert(collectgarbage 'isrunning')
        for k = 1, 1000 do local pair = {k} pair.itself = pair end
        most = math.max(most, collectgarbage 'count')
        if not weak[1] then weak[1], cycles = {}, cycles + 1 end
    end
    assert(most < 3 * before + 1000, option .. ' lets the memory grow')
    assert(cycles < 250, option .. ' takes a cycle each time')
end
