#pragma once

struct cpSpace;

namespace cc {

class DrawNode;

/// Draws what is in a space: shapes and joints, as the mask of the world says.
void drawSpace(DrawNode& node, cpSpace* space, int mask);

}
