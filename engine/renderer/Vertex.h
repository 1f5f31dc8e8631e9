#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vec.h"

namespace cc {

struct Tex2F {
    float u = 0, v = 0;   // v grows downwards
};

/// The vertex that all 2D drawing sends to the GPU: position at byte 0, colour at 12, texture coordinates at 16.
struct V3F_C4B_T2F {
    Vec3 vertices;
    Color4B colors;
    Tex2F texCoords;
};
static_assert(sizeof(V3F_C4B_T2F) == 24);

struct V3F_C4B_T2F_Quad {
    V3F_C4B_T2F tl, bl, tr, br;
};

}
