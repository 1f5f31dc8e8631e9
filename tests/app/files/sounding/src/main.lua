-- Exits while music is playing, after a sound event has faded out.
function init()
    cc.SimpleAudioEngine:getInstance():playMusic('tap.ogg', true)
    _fmod.load_sound 'events.json'
    local event = _fmod.play_sound('events/tap', 0, 0)
    _fmod.stop_event(event, false)
    assert(_fmod.is_channels_active(event))

    local scene = cc.Scene:create()
    scene:scheduleUpdateWithPriorityLua(function()
        if not _fmod.is_channels_active(event) then os.exit(12) end
    end, 0)
    cc.Director:getInstance():runWithScene(scene)
end
