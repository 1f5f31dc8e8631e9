#include "app/SoundModule.h"

#include "engine/audio/SoundSystem.h"
#include "script/host/NativeModules.h"
#include "script/host/TickerMgr.h"

namespace app {
namespace {

using ccaudio::EventHandle;
using ccaudio::SoundSystem;

// No value is refused: what does not fit is an empty name, 0, or a handle of nothing.
void read(lua_State* L, int at, bool& out) { out = lua_toboolean(L, at); }
void read(lua_State* L, int at, float& out) { out = float(lua_tonumber(L, at)); }
void read(lua_State* L, int at, std::string& out) { out = lua_isstring(L, at) ? lua_tostring(L, at) : ""; }
void read(lua_State* L, int at, EventHandle& out)
{
    out = EventHandle(reinterpret_cast<std::uintptr_t>(lua_topointer(L, at)));
}

void push(lua_State* L, bool flag) { lua_pushboolean(L, flag); }
void push(lua_State* L, float number) { lua_pushnumber(L, number); }
void push(lua_State* L, unsigned number) { lua_pushnumber(L, number); }
void push(lua_State* L, EventHandle handle) { lua_pushlightuserdata(L, reinterpret_cast<void*>(handle)); }

/// Takes the last arguments, so that a call with a colon works like one with a dot. Missing ones are nil.
template<class R, class... A> R invoke(lua_State* L, R (SoundSystem::*method)(A...))
{
    constexpr int count = sizeof...(A);
    if (lua_gettop(L) < count) lua_settop(L, count);
    return std::apply(
        [&](auto... arguments) {
            [[maybe_unused]] int at = -count;
            (read(L, at++, arguments), ...);
            return (SoundSystem::getInstance()->*method)(arguments...);
        },
        std::tuple<std::decay_t<A>...>());
}

template<auto method> int command(lua_State* L)
{
    invoke(L, method);
    return 0;
}

template<auto method> int query(lua_State* L)
{
    push(L, invoke(L, method));
    return 1;
}

int getSoundSystem(lua_State* L)
{
    lua_pushlightuserdata(L, SoundSystem::getInstance());
    return 1;
}

constexpr luaL_Reg functions[] = {
    {"get_sound_system", getSoundSystem},
    {"load_sound", command<&SoundSystem::loadSound>},
    {"load_fsb", command<&SoundSystem::loadFsb>},
    {"play_sound", query<&SoundSystem::playSound>},
    {"play_event", query<&SoundSystem::playEvent>},
    {"key_off_by_name", query<&SoundSystem::keyOff>},
    {"is_playing", query<&SoundSystem::isPlaying>},
    {"is_channels_active", query<&SoundSystem::isChannelsActive>},
    {"load_event", query<&SoundSystem::loadEvent>},
    {"get_group", query<&SoundSystem::getGroup>},
    {"set_group_volume", command<&SoundSystem::setGroupvolume>},
    {"set_category_mute", command<&SoundSystem::setCategoryMute>},
    {"set_category_paused", command<&SoundSystem::setCategoryPaused>},
    {"set_system_mute", command<&SoundSystem::setSystemMute>},
    {"set_listener_pos", command<&SoundSystem::setCenter>},
    {"set_event_mute", command<&SoundSystem::setMute>},
    {"start_event", command<&SoundSystem::start>},
    {"stop_event", command<&SoundSystem::stop>},
    {"release_event", command<&SoundSystem::release>},
    {"free_event", command<&SoundSystem::freeEvent>},
    {"set_event_volume", command<&SoundSystem::setVolume>},
    {"pause_all", command<&SoundSystem::pauseAll>},
    {"resume_all", command<&SoundSystem::resumeAll>},
    {"set_event_paused", command<&SoundSystem::setEventPaused>},
    {"get_event_volume", query<&SoundSystem::getVolume>},
    {"reload_system", command<&SoundSystem::reload>},
    {"get_state", query<&SoundSystem::getState>},
};

class FmodTicker : public Ticker {
    void tick(float) override
    {
        if (auto* system = SoundSystem::getExistingInstance()) system->update();
    }
};

}

void init_fmod()
{
    for (auto& [name, function] : functions) script::register_method("_fmod", name, function);
    TickerMgr::instance().add_ticker(std::make_shared<FmodTicker>());
}

}
