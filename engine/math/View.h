#pragma once

#include "engine/math/MatrixStacks.h"

namespace cc {

/// The current size, scale, time and matrices. The Director sets them, and all code for layout and drawing reads them.
struct View {
    static inline Size size;               // of the window, in points
    static inline float scale = 1;         // pixels of an image for each point
    static inline float time = 0;          // in seconds, for shaders
    static inline MatrixStacks matrices;   // the current matrices for drawing

    static void reset() { size = {}, scale = 1, time = 0, matrices.reset(); }   // before another game starts

    // On the screen, y grows downwards from the upper left corner.
    static Vec2 toScene(const Vec2& screenPoint) { return matrices.toScene(screenPoint, size); }
    static Vec2 toScreen(const Vec2& scenePoint) { return matrices.toScreen(scenePoint, size); }
};

}
