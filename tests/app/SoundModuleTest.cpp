#include "app/SoundModule.h"
#include "engine/scene/director/Director.h"
#include "script/host/NativeModules.h"
#include "tests/audio/Listening.h"

using namespace ccaudio;

namespace {

class SoundModule : public Listening {
protected:
    SoundModule()
    {
        record("sound/tone.wav", {});
        game.write("sound/p.json", R"({
            "ui/click": {"sound": "tone.wav", "instances": 3},
            "ship/far/horn": {"sound": "tone.wav", "loop": true, "range": [100, 300]}
        })");
        SoundSystem::getInstance()->loadSound("sound/p.json");
        app::init_fmod();
    }
    void run(const std::string& code) { ASSERT_EQ(0, luaL_dostring(L, code.c_str())) << lua_tostring(L, -1); }

    lua_State* const L = script::get_state();
};

TEST_F(SoundModule, MutesAndPausesSoundEvents)
{
    run("horn = _fmod.play_sound('p/ship/far/horn', 0, 0)");
    for (const std::string silence : {
             "_fmod.set_event_mute(horn, on)",
             "_fmod.set_event_paused(horn, on)",
             "_fmod.set_category_mute('master', on)",
             "_fmod.set_category_paused('master', on)",
             "_fmod.set_group_volume('master', on and 0 or 1)",
             "_fmod.set_system_mute(on)",
             "_fmod[on and 'pause_all' or 'resume_all']()",
         })
        for (const std::string on : {"true", "false"}) {
            run("local on = " + on + " " + silence);
            EXPECT_EQ(on == "true", listen().isSilent()) << silence;
        }
}

TEST_F(SoundModule, AcceptsAnyArguments)
{
    cc::Director::getInstance();   // creates the scheduler that the node below needs
    run(R"(
        assert(_fmod.get_sound_system() == _fmod.get_sound_system())
        local none = _fmod.play_sound('p/nothing', 0, 0)
        assert(type(none) == 'userdata' and not _fmod.is_playing(none) and _fmod.get_event_volume(none) == -1)
        assert(_fmod.get_state(nil) == 0 and _fmod.get_state() == 0)
        local horn = _fmod:play_sound('p/ship/far/horn', 100, '50')
        assert(_fmod.get_state(horn) == 25)
        assert(select('#', _fmod.set_event_volume(horn, 0.5)) == 0)
        _fmod.set_listener_pos(200, 50))");
    EXPECT_NEAR(amplitude / 2, listen().left(), 0.02);

    run(R"(
        local count = 0
        for name, f in pairs(_fmod) do
            count = count + 1
            _fmod.load_sound 'sound/p.json'
            local values = {0, 0 / 0, 1e99, 'p/ui/click', 'master', true, {}, print, io.stdout, _fmod.get_sound_system(),
                _fmod.get_group 'p', _fmod.play_sound 'p/ship/far/horn', cc.Node:create()}
            f()
            for _, a in ipairs(values) do
                f(a)
                for _, b in ipairs(values) do f(a, b) f(a, b, b) end
            end
        end
        assert(count == 27))");
    const Heard heard = listen();
    for (const float sample : heard.samples) ASSERT_TRUE(std::isfinite(sample));
}

}
