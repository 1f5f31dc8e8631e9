#include "engine/physics/PhysicsDebugDraw.h"

#include "engine/2d/DrawNode.h"
#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsWorld.h"

namespace cc {

static constexpr Color4F fill{1, 0, 0, 0.3f}, outline{1, 0, 0, 1}, jointLine{0, 0, 1, 1}, jointPoint{0, 1, 0, 1};

static DrawNode& nodeOf(void* data) { return *static_cast<DrawNode*>(data); }

static void drawPolygon(int count, const cpVect* corners, cpFloat, cpSpaceDebugColor, cpSpaceDebugColor, void* node)
{
    std::vector<Vec2> points;
    for (int i = 0; i < count; ++i) points.push_back(fromChipmunk(corners[i]));
    nodeOf(node).drawPolygon(points, fill, 1, outline);
}

static void drawCircle(cpVect center, cpFloat angle, cpFloat radius, cpSpaceDebugColor, cpSpaceDebugColor, void* node)
{
    cpVect corners[12];
    for (int i = 0; i < 12; ++i) corners[i] = center + cpvforangle(angle + i * CP_PI / 6) * radius;
    drawPolygon(12, corners, 0, {}, {}, node);
}

static void drawEdge(cpVect a, cpVect b, cpFloat radius, cpSpaceDebugColor, cpSpaceDebugColor, void* node)
{
    nodeOf(node).drawSegment(fromChipmunk(a), fromChipmunk(b), radius > 0 ? float(radius) : 1, outline);
}

static void drawJointLine(cpVect a, cpVect b, cpSpaceDebugColor, void* node)
{
    nodeOf(node).drawSegment(fromChipmunk(a), fromChipmunk(b), 1, jointLine);
}

static void drawJointPoint(cpFloat, cpVect point, cpSpaceDebugColor, void* node)
{
    nodeOf(node).drawDot(fromChipmunk(point), 2, jointPoint);
}

void drawSpace(DrawNode& node, cpSpace* space, int mask)
{
    cpSpaceDebugDrawOptions options{};
    options.drawCircle = drawCircle;
    options.drawSegment = drawJointLine;
    options.drawFatSegment = drawEdge;
    options.drawPolygon = drawPolygon;
    options.drawDot = drawJointPoint;
    options.colorForShape = [](cpShape*, void*) { return cpSpaceDebugColor{}; };
    options.data = &node;
    // Chipmunk has the same bits.
    options.flags = cpSpaceDebugDrawFlags(mask & (PhysicsWorld::DEBUGDRAW_SHAPE | PhysicsWorld::DEBUGDRAW_JOINT));
    cpSpaceDebugDraw(space, &options);
}

}
