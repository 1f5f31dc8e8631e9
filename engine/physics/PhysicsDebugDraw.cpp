#include "engine/physics/PhysicsDebugDraw.h"

#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/node/Scene.h"

namespace cc {

static constexpr Color4F fill{1, 0, 0, 0.3f}, outline{1, 0, 0, 1}, jointLine{0, 0, 1, 1}, jointPoint{0, 1, 0, 1};
static constexpr int circleCorners = 12;

static Vec2 inScene(const cpBody* body, cpVect point) { return fromChipmunk(cpBodyLocalToWorld(body, point)); }

void PhysicsDebugDraw::draw(const PhysicsWorld& world)
{
    _node->clear();
    if (world.getDebugDrawMask() & PhysicsWorld::DEBUGDRAW_SHAPE)
        for (const PhysicsBody* body : world.getAllBodies())
            if (body->isEnabled())
                for (const PhysicsShape* shape : body->getShapes()) drawShape(*shape);
    if (world.getDebugDrawMask() & PhysicsWorld::DEBUGDRAW_JOINT)
        for (const PhysicsJoint* joint : world.getAllJoints()) drawJoint(*joint);
    if (!_node->getParent()) world.getScene().addChild(_node);   // the game may have removed all children of the scene
}

void PhysicsDebugDraw::drawShape(const PhysicsShape& shape)
{
    for (const cpShape* part : shape._shapes) {
        auto at = [&](cpVect point) { return shape.getBody()->local2World(fromChipmunk(point)); };
        _corners.clear();
        if (part->klass->type == CP_SEGMENT_SHAPE) {
            const float radius = cpSegmentShapeGetRadius(part);
            _node->drawSegment(
                at(cpSegmentShapeGetA(part)), at(cpSegmentShapeGetB(part)), radius > 0 ? radius : 1, outline);
            continue;
        }
        if (part->klass->type == CP_CIRCLE_SHAPE) {
            const Vec2 center = at(cpCircleShapeGetOffset(part));
            const cpFloat radius = cpCircleShapeGetRadius(part);
            for (int i = 0; i < circleCorners; ++i)
                _corners.push_back(center + fromChipmunk(cpvforangle(2 * CP_PI * i / circleCorners) * radius));
        } else {
            for (int i = 0; i < cpPolyShapeGetCount(part); ++i) _corners.push_back(at(cpPolyShapeGetVert(part, i)));
        }
        _node->drawPolygon(_corners, fill, 1, outline);
    }
}

/// Joints that only affect angles have nothing to draw.
void PhysicsDebugDraw::drawJoint(const PhysicsJoint& joint)
{
    const cpConstraint* c = joint.main();
    auto line = [&](const Vec2& from, const Vec2& to) { _node->drawSegment(from, to, 1, jointLine); };
    auto dot = [&](const Vec2& point) { _node->drawDot(point, 2, jointPoint); };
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
    }
}

}
