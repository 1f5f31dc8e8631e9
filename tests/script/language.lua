-- Scripts get the results of Lua 5.1, also in compiled loops.

local function countWrongLengths()
    local hand, wrong = {}, 0
    local player = {cards = hand}
    for i = 1, 1000 do
        local before = #hand
        table.insert(player.cards, i)
        if #hand ~= before + 1 then wrong = wrong + 1 end
    end
    return wrong
end

local function countWrongKeys()
    local wrong = 0
    for i = 1, 400 do
        local list, last = {}, nil
        for k = 1, i * 7 % 5 + 1 do list[k] = k end
        local key = next(list)
        while key do last, key = key, next(list, key) end
        if last ~= #list then wrong = wrong + 1 end
    end
    return wrong
end

for _, options in ipairs {{}, {3}, {'+fwd', 'fuse'}, {3, 'misspelt'}} do
    local isValid, message = pcall(function() jit.opt.start(unpack(options)) end)
    assert(isValid or message:find 'language.lua:%d+: .*misspelt', message)
    for _, count in ipairs {countWrongLengths, countWrongKeys} do
        for _ = 1, 100 do
            local wrong = loadstring(string.dump(count))()   -- each copy is compiled anew
            assert(wrong == 0, wrong)
        end
    end
end

-- Random numbers are whole, even if their limits aren't.
for _, case in ipairs {{2, 5, 2.5, 5}, {1, 2, 2.5}, {-1, 1, -1.5, '1.5'}} do
    local found, lowest, highest = {}, case[1], case[2]
    for _ = 1, 1000 do found[math.random(unpack(case, 3))] = true end
    for number = lowest, highest do
        assert(found[number], number)
        found[number] = nil
    end
    assert(next(found) == nil, next(found))
end
math.randomseed(5)
local share = math.random()
math.randomseed(5)
assert(math.random(11, 1010) == 11 + math.floor(share * 1000))   -- levels from a fixed seed stay the same

-- Clamped numbers are neither -0 nor nan.
for _, case in ipairs {
    {'max', 0, -0, '0'}, {'max', -0, -0, '0'}, {'max', 0, 0 / 0, '0'}, {'max', -1, 2, '2'},
    {'min', 0, -0, '0'}, {'min', -0, -0, '0'}, {'min', 1, 0 / 0, '1'}, {'min', -1, 2, '-1'},
} do
    local name, a, b, expected = unpack(case)
    local choose = math[name]
    for i = 1, 100 do   -- is compiled after half of them
        local result, swapped = tostring(choose(a, b)), tostring(choose(b, a))
        assert(result == expected and swapped == expected, name .. ' ' .. i .. ': ' .. result .. ' ' .. swapped)
    end
end
assert(math.max(3) == 3 and math.max('3', 2) == 3 and math.min(3, 1, 2) == 1)

-- table.remove ignores the fraction of a position.
for _, case in ipairs {{'acde', 'b', 2.5}, {'abcd', 'e', 5.5}, {'abcd', 'e'}, {'abcde', nil, 0.5}} do
    for _ = 1, 100 do
        local list = {'a', 'b', 'c', 'd', 'e'}
        local removed = table.remove(list, case[3])
        assert(removed == case[2] and table.concat(list) == case[1], table.concat(list))
    end
end

-- unpack returns the elements behind a nil, but not those of a metatable.
local function count(...) return select('#', ...) end
local function pack(...) return {...} end
assert(count(unpack {1, nil, 3}) == 3 and count(unpack(pack(nil, nil, nil, 4, nil, 6), 2)) == 5)
assert(count(unpack(setmetatable({1, 2}, {__index = {1, 2, 3}, __len = error}))) == 2)
assert(table.unpack == nil or table.unpack == unpack)   -- only some versions of LuaJIT have it

for name, call in pairs {
    random = function() local _ = math.random(1, nil) end,
    unpack = function() local _ = unpack(nil) end,
    max = function() local _ = math.max(1, nil) end,
    remove = function() table.remove(nil) end,
} do
    local _, message = pcall(call)
    assert(message:find("language.lua:%d+: bad argument #%d to '" .. name .. "'"), message)
end
