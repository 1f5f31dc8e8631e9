-- Plays the music and the effects, unless the player has switched them off.

local memory = require 'src.memory'

local audio = cc.SimpleAudioEngine:getInstance()
local SCALE = {0, 2, 4, 7, 9, 12}   -- in semitones: the pitches that go with the music

local sound = {}

function sound.isOn() return not memory.settings.isQuiet end

--- Starts or stops the music, as the settings say.
function sound.followSettings()
    if not sound.isOn() then
        audio:stopMusic()
        return
    end
    audio:setEffectsVolume(0.6)
    for _, name in ipairs {'tap', 'leave', 'land', 'star', 'tick', 'lost', 'best'} do
        audio:preloadEffect('sound/' .. name .. '.ogg')
    end
    audio:playMusic('sound/music.ogg', true)
end

--- Plays an effect. `x` is its position on the screen, and `steps` raises its pitch along the scale. Both are optional.
function sound.play(name, x, steps)
    if not sound.isOn() then return end
    local pitch = 2 ^ (SCALE[(steps or 0) % #SCALE + 1] / 12)
    local pan = x and x / cc.Director:getInstance():getWinSize().width - 0.5 or 0
    audio:playEffect('sound/' .. name .. '.ogg', false, pitch, pan)
end

return sound
