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
