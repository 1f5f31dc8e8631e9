-- Plays some 6,700 small physics levels at 60 steps a second, and compares the failing ones with failing.txt, the list
-- of known failures. ./check runs this as the test "levels".
--
-- Write failing.txt again, after a change to physics:
--     ACCEPT=1 ./check -R levels
-- Watch all levels whose names contain a text, or save a picture of how the last one ends:
--     LEVEL='stairs: box 24x40' ./run --size 1500x900 tests/levels
--     LEVEL='stairs: box 24x40' ./run --size 1500x900 --offscreen --fixed-step --screenshot end.png tests/levels
--
-- The window is tiny otherwise, because most of the time would go into drawing.

local level = require 'src.level'
local levels = require 'src.kinds'

local watched = os.getenv 'LEVEL'
local listFile = cc.FileUtils:getInstance():fullPathForFilename 'failing.txt'

local known = {}       -- by name: true for the levels in the list
local played = {}      -- by name: why a level fails, or '' if it passes
local tolerated = {}   -- by name: the same for a replay that ended as listed, unlike the first play
for name in io.lines(listFile) do known[name] = true end

-- A few levels pass or fail by a hair's breadth, so that a rounding error of another processor or compiler changes
-- their result. If a level doesn't end as listed, play it again up to ten times, each time at a slightly different
-- position. Report it only if no replay ends as listed. But if more than 50 levels need a replay, the cause isn't
-- rounding, so report them all.
local replays = (os.getenv 'ACCEPT' or watched) and 0 or 10
local replayed, mostReplayed = 0, 50

local function accept()
    local file = io.open(listFile, 'w')
    for _, each in ipairs(levels) do
        if played[each.name] ~= '' then file:write(each.name, '\n') end
    end
    file:close()
    print('Written: ' .. listFile)
end

local function report()
    local kinds, counts = {}, {}   -- how many levels of each kind differ
    local function change(text, name)
        print(text .. name)
        local kind = name:match '[^:]*'
        if not counts[kind] then kinds[#kinds + 1] = kind end
        counts[kind] = (counts[kind] or 0) + 1
    end
    if replayed > mostReplayed then tolerated = {} end
    for _, each in ipairs(levels) do
        local reason, isKnown = tolerated[each.name] or played[each.name], known[each.name]
        if reason ~= '' and not isKnown then change('Fails now:  ', each.name .. '\n            ' .. reason) end
        if reason == '' and isKnown then change('Passes now: ', each.name) end
    end
    for name in pairs(known) do
        if not played[name] then change('No such level: ', name) end
    end
    if #kinds == 0 then return print(#levels .. ' levels end as listed') end
    print '\nLevels that differ from failing.txt, by kind:'
    for _, kind in ipairs(kinds) do print(('%5d %s'):format(counts[kind], kind)) end
    print('See tests/levels/src/main.lua for how to watch them.\n' ..
          'If you meant this, write the list again: ACCEPT=1 ./check -R levels')
end

local function playFrom(number, replay)
    local current = levels[number]
    if not current then
        if os.getenv 'ACCEPT' then accept() elseif not watched then report() end
        return cc.Director:getInstance():endToLua()
    end
    if watched and not current.name:find(watched, 1, true) then return playFrom(number + 1, 0) end
    level.start(current.play, replay / 100, watched, function(reason)
        if watched then print(current.name .. '\n    ' .. (reason == '' and 'passes' or reason)) end
        local isAsListed = (reason ~= '') == (known[current.name] or false)
        if replay == 0 then played[current.name] = reason elseif isAsListed then tolerated[current.name] = reason end
        if isAsListed or replay == replays or replayed > mostReplayed then return playFrom(number + 1, 0) end
        if replay == 0 then replayed = replayed + 1 end
        playFrom(number, replay + 1)
    end)
end

cc.Director:getInstance():runWithScene(cc.Scene:create())
playFrom(1, 0)
