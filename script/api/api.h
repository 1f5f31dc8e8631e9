#pragma once

#include "script/bind/bind.h"

/// What scripts see: lists of classes, each in the file of its name.
namespace script {

extern const Classes actions, armatureRecords, armatures, audio, builder, controls, deprecated, director, drawing,
    eases, effects, events, files, handlers, layers, menus, models, network, nodes, objects, openGL, particles, physics,
    shaders, skeletons, sprites, studio, text, textures, tilemaps, transitions, widgetParts, widgets;

/// What is easier said in Lua runs when the list is open.
extern const std::string_view physicsInLua, callsInLua, deprecatedInLua;

/// Opens all of them.
void openAll();

}

namespace H3D {

/// Opens the tables of the 3D engine (h3d.cpp).
void registerLuaBindings(lua_State*);

}
