#include "app/SoundModule.h"

#include "engine/audio/SoundSystem.h"
#include "script/host/TickerMgr.h"
#include "script/host/values.h"

namespace app {
namespace {

using ccaudio::SoundSystem;

// Scripts may pass any value. An invalid one becomes an empty name, 0, or a handle that refers to nothing.
using Name = script::OrEmpty<std::string>;
using Number = script::OrEmpty<float>;
using script::LuaBoolean;

/// Scripts get it as a light userdata.
struct SoundHandle {
    std::uintptr_t value;
    SoundHandle(const void* pointer = nullptr) : value(reinterpret_cast<std::uintptr_t>(pointer)) {}
    SoundHandle(ccaudio::EventHandle event) : value(std::uintptr_t(event)) {}
    operator ccaudio::EventHandle() const { return ccaudio::EventHandle(value); }
};
bool take(script::Lua& lua, int at, SoundHandle& out)
{
    out = lua_topointer(lua.state, at);
    return true;
}
int give(script::Lua& lua, SoundHandle handle)
{
    return lua_pushlightuserdata(lua.state, reinterpret_cast<void*>(handle.value)), 1;
}

SoundSystem& sound() { return *SoundSystem::getInstance(); }

}
}

template<> inline constexpr script::TypeName script::nameOf<app::SoundHandle>{"handle"};

namespace app {

static const script::Classes soundEvents = {
    /// Plays sound events, which the project files of the game define. See docs/sound.md.
    TABLE(_fmod, {"get_sound_system", [] { return SoundHandle(&sound()); }},
        {"load_sound", [](Name project) { sound().loadSound(project); }},
        {"load_fsb", [](Name bank) { sound().loadFsb(bank); }},
        {"load_event", [](Name event) { return SoundHandle(sound().loadEvent(event)); }},
        {"get_group",
            [](Name group, LuaBoolean cacheEvents) { return SoundHandle(sound().getGroup(group, cacheEvents)); }},

        {"play_sound", [](Name event, Number x, Number y) { return SoundHandle(sound().playSound(event, x, y)); }},
        {"play_event", [](SoundHandle event, Number x, Number y) { return sound().playEvent(event, x, y); }},
        {"start_event", [](SoundHandle event) { sound().start(event); }},
        {"stop_event", [](SoundHandle event, LuaBoolean immediate) { sound().stop(event, immediate); }},
        {"key_off_by_name", [](SoundHandle event, Name parameter) { return sound().keyOff(event, parameter); }},
        {"release_event",
            [](SoundHandle event, LuaBoolean data, LuaBoolean wait) { sound().release(event, data, wait); }},
        {"free_event", [](SoundHandle event) { sound().freeEvent(event); }},
        {"set_event_mute", [](SoundHandle event, LuaBoolean mute) { sound().setMute(event, mute); }},
        {"set_event_volume", [](SoundHandle event, Number volume) { sound().setVolume(event, volume); }},
        {"set_event_paused", [](SoundHandle event, LuaBoolean paused) { sound().setEventPaused(event, paused); }},
        {"get_event_volume", [](SoundHandle event) { return sound().getVolume(event); }},
        {"get_state", [](SoundHandle event) { return sound().getState(event); }},
        {"is_playing", [](SoundHandle event) { return sound().isPlaying(event); }},
        {"is_channels_active", [](SoundHandle event) { return sound().isChannelsActive(event); }},

        {"set_group_volume", [](Name category, Number volume) { sound().setGroupvolume(category, volume); }},
        {"set_category_mute", [](Name category, LuaBoolean mute) { sound().setCategoryMute(category, mute); }},
        {"set_category_paused", [](Name category, LuaBoolean paused) { sound().setCategoryPaused(category, paused); }},
        {"set_system_mute", [](LuaBoolean mute) { sound().setSystemMute(mute); }},
        {"set_listener_pos", [](Number x, Number y) { sound().setCenter(x, y); }},
        {"pause_all", [] { sound().pauseAll(); }}, {"resume_all", [] { sound().resumeAll(); }},
        {"reload_system", [] { sound().reload(); }})
        .lastCount(),
};

namespace {

class FmodTicker : public Ticker {
    void tick(float) override
    {
        if (auto* system = SoundSystem::getExistingInstance()) system->update();
    }
};

}

void init_fmod()
{
    script::open("_G", soundEvents, "soundEvents");
    TickerMgr::instance().add_ticker(std::make_shared<FmodTicker>());
}

}
