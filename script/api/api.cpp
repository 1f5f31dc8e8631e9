#include "script/api/api.h"

#include <string_view>

namespace script {

std::span<const Module> modules()
{
    static const Module all[] = {
        // a base comes before what derives from it
        {"cc", "events", &events},
        {"cc", "files", &files},
        {"cc", "audio", &audio},
        {"cc", "shaders", &shaders},
        {"cc", "textures", &textures},
        {"cc", "nodes", &nodes},
        {"cc", "layers", &layers},
        {"cc", "sprites", &sprites},
        {"cc", "text", &text},
        {"cc", "menus", &menus},
        {"cc", "drawing", &drawing},
        {"cc", "particles", &particles},
        {"cc", "tilemaps", &tilemaps},
        {"cc", "models", &models},
        {"sp", "skeletons", &skeletons},
        {"cc", "actions", &actions, callsInLua},
        {"cc", "eases", &eases},
        {"cc", "effects", &effects},
        {"cc", "transitions", &transitions},
        {"cc", "widgetParts", &widgetParts},
        {"ccui", "widgets", &widgets},
        {"ccs", "studio", &studio},
        {"cc", "controls", &controls},
        {"cc", "builder", &builder},
        {"cc", "network", &network, requestsInLua},
        {"cc", "director", &director},
        {"cc", "physics", &physics, physicsInLua},
        {"ccs", "armatureRecords", &armatureRecords},
        {"ccs", "armatures", &armatures},
        {"_G", "openGL", &openGL},
        {"_G", "handlers", &handlers},
        {"_G", "deprecated", &deprecated, deprecatedInLua},
    };
    return all;
}

void openAll()
{
    lua_State* L = mainState();
    for (const Module& module : modules()) {
        open(module.table, *module.classes);
        luaL_loadbuffer(L, module.lua.data(), module.lua.size(), module.name);
        lua_call(L, 0, 0);
    }
    H3D::registerLuaBindings(L);
}

}
