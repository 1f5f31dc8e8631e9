// The function of PhysicsWorld that draws its shapes and joints for debugging.
#include "engine/2d/drawing/DrawNode.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/node/Scene.h"

namespace cc {

static constexpr Color4F fill{1, 0, 0, 0.3f}, outline{1, 0, 0, 1}, jointLine{0, 0, 1, 1}, jointPoint{0, 1, 0, 1};
static constexpr int circleCorners = 12;

static Vec2 inScene(const cpBody* body, cpVect point) { return fromChipmunk(cpBodyLocalToWorld(body, point)); }

static void draw(DrawNode& canvas, const cpShape& shape)
{
    auto at = [&](cpVect point) { return inScene(shape.body, point); };
    std::vector<Vec2> corners;
    if (shape.klass->type == CP_SEGMENT_SHAPE) {
        const float radius = cpSegmentShapeGetRadius(&shape);
        const Vec2 a = at(cpSegmentShapeGetA(&shape)), b = at(cpSegmentShapeGetB(&shape));
        return canvas.drawSegment(a, b, radius > 0 ? radius : 1, outline);
    }
    if (shape.klass->type == CP_CIRCLE_SHAPE) {
        const Vec2 center = at(cpCircleShapeGetOffset(&shape));
        const cpFloat radius = cpCircleShapeGetRadius(&shape);
        for (int i = 0; i < circleCorners; ++i)
            corners.push_back(center + fromChipmunk(cpvforangle(2 * CP_PI * i / circleCorners) * radius));
    } else {
        for (int i = 0; i < cpPolyShapeGetCount(&shape); ++i) corners.push_back(at(cpPolyShapeGetVert(&shape, i)));
    }
    canvas.drawPolygon(corners, fill, 1, outline);
}

static void draw(DrawNode& canvas, const cpConstraint* c)
{
    auto line = [&](const Vec2& from, const Vec2& to) { canvas.drawSegment(from, to, 1, jointLine); };
    auto dot = [&](const Vec2& point) { canvas.drawDot(point, 2, jointPoint); };
    auto anchors = [&](auto getAnchorA, auto getAnchorB, bool withLine) {
        const Vec2 a = inScene(c->a, getAnchorA(c)), b = inScene(c->b, getAnchorB(c));
        if (withLine) line(a, b);
        dot(a);
        dot(b);
    };
    if (cpConstraintIsPinJoint(c)) anchors(cpPinJointGetAnchorA, cpPinJointGetAnchorB, true);
    if (cpConstraintIsSlideJoint(c)) anchors(cpSlideJointGetAnchorA, cpSlideJointGetAnchorB, true);
    if (cpConstraintIsDampedSpring(c)) anchors(cpDampedSpringGetAnchorA, cpDampedSpringGetAnchorB, true);
    if (cpConstraintIsPivotJoint(c)) anchors(cpPivotJointGetAnchorA, cpPivotJointGetAnchorB, false);
    if (cpConstraintIsGrooveJoint(c)) {
        line(inScene(c->a, cpGrooveJointGetGrooveA(c)), inScene(c->a, cpGrooveJointGetGrooveB(c)));
        dot(inScene(c->b, cpGrooveJointGetAnchorB(c)));
    }   // other joints only affect angles
}

void PhysicsWorld::debugDraw()
{
    if (!_debugNode) _debugNode = DrawNode::create();
    if (!_debugNode->getParent()) _scene.addChild(_debugNode);   // the game may have removed all children of the scene
    _debugNode->clear();
    const auto drawShape = [](cpShape* shape, void* canvas) { draw(*static_cast<DrawNode*>(canvas), *shape); };
    if (_debugDrawMask & DEBUGDRAW_SHAPE) cpSpaceEachShape(_space, drawShape, _debugNode.get());
    if (_debugDrawMask & DEBUGDRAW_JOINT)
        for (const PhysicsJoint* joint : _joints) draw(*_debugNode, joint->main());
}

}
