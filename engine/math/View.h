#pragma once

#include "engine/math/MatrixStacks.h"

namespace cc {

/// How the player sees the game. The Director sets it; whoever places, measures or draws something reads it.
struct View {
    static inline Size size;               // of the window, in points
    static inline float scale = 1;         // pixels of a picture to a point
    static inline float time = 0;          // in seconds, for shaders
    static inline MatrixStacks matrices;   // that are being drawn with

    static void reset() { size = {}, scale = 1, time = 0, matrices.reset(); }   // for another game

    // On the screen, y grows downwards from the upper left corner.
    static Vec2 toScene(const Vec2& screenPoint) { return matrices.toScene(screenPoint, size); }
    static Vec2 toScreen(const Vec2& scenePoint) { return matrices.toScreen(scenePoint, size); }
};

}
