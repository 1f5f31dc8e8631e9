-- Saves and loads the settings and the best flights.

local json = require 'cjson'
local storage = cc.UserDefault:getInstance()

local memory = {
    colors = {   -- of the comet, for the player to choose
        {r = 255, g = 226, b = 130}, {r = 128, g = 226, b = 255}, {r = 255, g = 158, b = 200}, {r = 164, g = 244, b = 160},
    },
}

--- Returns the saved table. A missing field gets its default value, because older saves lack newer settings.
local function load(key, defaults)
    local isReadable, saved = pcall(json.decode, storage:getStringForKey(key, ''))
    if not isReadable or type(saved) ~= 'table' then saved = {} end
    for name, value in pairs(defaults) do
        if saved[name] == nil then saved[name] = value end
    end
    return saved
end

memory.flights = load('flights', {})   -- a list of {score, day}, the best first
memory.settings = load('settings', {color = 1, tail = 50, guide = true, isQuiet = false})

function memory.color() return memory.colors[memory.settings.color] end
function memory.best() return memory.flights[1] and memory.flights[1].score or 0 end

--- Changes a setting, and saves all of them.
function memory.set(name, value)
    memory.settings[name] = value
    storage:setStringForKey('settings', json.encode(memory.settings))
end

--- Saves the best flights together with a new one, and returns this list.
function memory.saveFlight(score)
    local flights = {unpack(memory.flights)}   -- a copy, because the new flight may not be over yet
    if score > 0 then table.insert(flights, {score = score, day = os.date '%d.%m.%Y'}) end
    table.sort(flights, function(a, b) return a.score > b.score end)
    flights[11] = nil
    storage:setStringForKey('flights', json.encode(flights))
    return flights
end

return memory
