#pragma once

#include "script/bind/bind.h"

/// The classes that scripts can use. Each list is in the file with its name.
namespace script {

extern const Classes actions, armatureRecords, armatures, audio, builder, controls, deprecated, director, drawing,
    eases, effects, events, files, handlers, layers, menus, models, network, nodes, objects, openGL, particles, physics,
    shaders, skeletons, sprites, studio, text, textures, tilemaps, transitions, widgetParts, widgets;

/// Lua code that extends these lists. It runs after its list is opened.
extern const std::string_view physicsInLua, callsInLua, deprecatedInLua;

/// Opens all lists.
void openAll();

}

namespace H3D {

/// Opens the tables of the 3D engine (h3d.cpp).
void registerLuaBindings(lua_State*);

}
