#include "script/api/api.h"

#include <string_view>

namespace script {

void openAll()
{
    const struct {
        const char *module, *chapter;
        const Classes* classes;
        std::string_view lua = "";   // runs after the list is opened
    } all[] = {
        // base classes come before derived ones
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
        {"cc", "network", &network},
        {"cc", "director", &director},
        {"cc", "physics", &physics, physicsInLua},
        {"ccs", "armatureRecords", &armatureRecords},
        {"ccs", "armatures", &armatures},
        {"_G", "openGL", &openGL},
        {"_G", "handlers", &handlers},
        {"_G", "objects", &objects},
        {"_G", "deprecated", &deprecated, deprecatedInLua},
    };
    lua_State* L = mainState();
    for (const auto& [module, chapter, classes, lua] : all) {
        open(module, *classes, chapter);
        luaL_loadbuffer(L, lua.data(), lua.size(), chapter);
        lua_call(L, 0, 0);
    }
    H3D::registerLuaBindings(L);
}

}
