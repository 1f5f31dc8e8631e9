-- Music and effects. The sounds are those of the sample game.

local sounds = cc.FileUtils:getInstance():getSearchPaths()[1] .. '../../../game/res/sound/'
local music, effect = sounds .. 'music.ogg', sounds .. 'land.ogg'
local function isSilent(seconds) return math.max(stage.listen(seconds)) < 0.001 end

cc.SimpleAudioEngine:destroyInstance()
local audio = cc.SimpleAudioEngine:getInstance()
assert(tolua.type(audio) == 'cc.SimpleAudioEngine' and audio:willPlayMusic())

assert(select('#', audio:playEffect(effect, false, 1, 0, 1, 0)) == 0 and isSilent(0.1))
assert(audio:playEffect 'missing.ogg' == 0xFEEDBAB)
assert(audio:playEffect(effect) and not isSilent(1) and isSilent(0.1))
local id = audio:playEffect(effect, true, 1, 1)
local left, right = stage.listen(1)
assert(left < 0.05 and right > 0.3 and not isSilent(1))
audio:stopEffect(id)
stage.listen(0.02)   -- it fades out
assert(isSilent(0.1))

audio:playMusic(effect)   -- plays once
stage.listen(1)
assert(not audio:isMusicPlaying())
audio:playMusic(music, true)
audio:stopMusic(1)   -- the argument isn't a boolean
assert(audio:isMusicPlaying() and not isSilent(0.5))
audio:stopMusic(nil)
assert(not audio:isMusicPlaying())

for volume, clamped in pairs {[2] = 1, [-0.2] = 0, [0.25] = 0.25} do
    audio:setMusicVolume(volume)
    audio:setEffectsVolume(volume)
    assert(audio:getMusicVolume() == clamped and audio:getEffectsVolume() == clamped)
end

cc.SimpleAudioEngine:destroyInstance()
assert(audio == cc.SimpleAudioEngine:getInstance() and audio:getMusicVolume() == 1)
audio:playMusic(music)
assert(audio:isMusicPlaying() and not isSilent(0.5))
