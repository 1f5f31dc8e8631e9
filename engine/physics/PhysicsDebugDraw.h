#pragma once

#include "engine/2d/drawing/DrawNode.h"

struct cpConstraint;
struct cpShape;

namespace cc {

// These functions draw the parts of a physics world for debugging.
void draw(DrawNode& canvas, const cpShape& shape);
void draw(DrawNode& canvas, const cpConstraint& joint);

}
