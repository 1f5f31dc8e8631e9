#pragma once

#include "engine/2d/drawing/DrawNode.h"

namespace cc {

class PhysicsJoint;
class PhysicsShape;
class PhysicsWorld;

/// Draws the shapes and joints of a world for debugging, on a node in the world's scene.
class PhysicsDebugDraw {
public:
    void draw(const PhysicsWorld& world);   // replaces the last drawing; the world's debug draw mask selects the parts
    void removeFromScene() { _node->removeFromParent(); }

private:
    void drawShape(const PhysicsShape& shape);
    void drawJoint(const PhysicsJoint& joint);

    const RefPtr<DrawNode> _node = DrawNode::create();
    std::vector<Vec2> _corners;   // of one polygon; a member to save allocations
};

}
