#pragma once

#include "script/bind/bind.h"

/// What scripts see: lists of classes, each in the file of its name.
namespace script {

extern const Classes audio;
extern const Classes armatureRecords, armatures;
extern const Classes actions, controls, deprecated, director, drawing, eases, effects, events, files, handlers, layers,
    menus, nodes, openGL, particles, physics, shaders, sprites, text, textures, tilemaps, transitions, widgetParts,
    widgets;
extern const Classes models, skeletons;
extern const Classes builder;
extern const Classes studio;

extern const Classes network;

/// Opens all of them.
void openAll();

}

namespace H3D {

/// Opens cc.Layer3D and the tables of the 3D engine (h3d.cpp).
void registerLuaBindings(lua_State*);

}
