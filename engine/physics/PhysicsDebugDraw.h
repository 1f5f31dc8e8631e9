#pragma once

#include "engine/2d/drawing/DrawNode.h"

namespace cc {

class PhysicsJoint;
class PhysicsShape;
class PhysicsWorld;

/// Shows a developer the shapes and joints of a world, on a node in its scene.
class PhysicsDebugDraw {
public:
    void draw(const PhysicsWorld& world);   // what its mask asks for, in place of the drawing before
    void removeFromScene() { _node->removeFromParent(); }

private:
    void drawShape(const PhysicsShape& shape);
    void drawJoint(const PhysicsJoint& joint);

    const RefPtr<DrawNode> _node = DrawNode::create();
    std::vector<Vec2> _corners;   // keeps its room from polygon to polygon
};

}
