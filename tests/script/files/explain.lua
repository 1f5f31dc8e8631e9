-- Adds to the error of a test the text of the line, and the variables in it.

local function show(value)
    if type(value) ~= 'table' then return tostring(value) end
    local fields = {}
    for key, field in pairs(value) do fields[#fields + 1] = tostring(key) .. ' = ' .. tostring(field) end
    return '{' .. table.concat(fields, ', '):sub(1, 200) .. '}'
end

return function(message)
    local level, place = 1
    repeat
        level = level + 1
        place = debug.getinfo(level, 'Slf')
    until place.source:find '^@script/'   -- the test's own function, not one that it called in C or in a game

    local lines = {}
    for line in io.lines(place.source:sub(2)) do lines[#lines + 1] = line end
    local text = lines[place.currentline]
    local report = {tostring(message), text:match '%S.*'}
    local function add(name, value)
        if not name or not text:find('%f[%w_]' .. name .. '%f[^%w_]') then return end
        report[#report + 1] = name .. ' = ' .. show(value)
    end
    for i = 1, 200 do
        add(debug.getupvalue(place.func, i))
        add(debug.getlocal(level, i))
    end
    return debug.traceback(table.concat(report, '\n    '), 2)
end
