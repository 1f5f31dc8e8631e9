#pragma once

#include "script/bind/bind.h"

/// What scripts see: lists of classes, each in the file of its name.
namespace script {

extern const Classes actions, controls, deprecated, director, drawing, eases, effects, events, files, handlers, layers,
    menus, nodes, openGL, particles, physics, shaders, sprites, text, textures, tilemaps, transitions, widgetParts,
    widgets;

extern const Classes network;

/// Opens all of them.
void openAll();

}
