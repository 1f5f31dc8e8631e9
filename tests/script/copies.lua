-- clone() copies the options of widgets and layout parameters. This test changes each option that has a getter; the
-- others are in tests/ui/CloneTest.cpp.

local skipped = {
    setHighlighted = true,       -- isn't copied, because no finger presses the copy
    setTouchPriority = true,     -- isn't copied, because it has no effect
    setLayoutParameter = true,   -- its getter needs an argument
}

local function change(value, step)
    if type(value) == 'boolean' then return not value end
    if type(value) == 'number' then return value + step end
    if type(value) == 'string' then return value .. step end
    local changed = {}
    for key, part in pairs(value) do changed[key] = change(part, step) end
    return changed
end
local function isEqual(a, b)
    if type(a) ~= 'table' then return a == b end
    for key, part in pairs(a) do if not isEqual(part, b[key]) then return false end end
    return true
end

local checked = 0
local function check(path, class, option, getter)
    for _, step in ipairs {1, -1} do   -- some options are at an end of their range
        local model = class:create()
        local before = getter(model)
        model['set' .. option](model, change(before, step))
        local now = getter(model)
        if not isEqual(before, now) then
            assert(isEqual(now, getter(model:clone())), path .. ' loses ' .. option)
            checked = checked + 1
            return
        end
    end
end

for _, path in ipairs(stage.classes()) do
    local class = ccui[path:match '^ccui%.(.*)$']
    local above = class and class.clone and class
    while above and above ~= cc.ProtectedNode and above ~= cc.Ref do
        for setter in pairs(above) do
            local option = not skipped[setter] and setter:match '^set(.*)$'
            local getter = option and (class['get' .. option] or class['is' .. option])
            if getter then check(path, class, option, getter) end
        end
        above = getmetatable(above).__index
    end
end
assert(checked > 300, checked)
