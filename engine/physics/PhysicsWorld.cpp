#include "engine/physics/PhysicsWorld.h"

#include "engine/2d/node/Scene.h"
#include "engine/physics/Chipmunk.h"
#include "engine/physics/ChipmunkGuard.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/physics/PhysicsDebugDraw.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/SpaceLock.h"
#include "engine/physics/Walls.h"
#include "platform/StandardOutput.h"

#include <algorithm>
#include <random>

namespace cc {

std::unique_ptr<PhysicsWorld> PhysicsWorld::construct(Scene& scene)
{
    return std::unique_ptr<PhysicsWorld>(new PhysicsWorld(scene));
}

/// Chipmunk prints its version when it makes its first space, if it was built with assertions. Standard output belongs to
/// the game, so discard that line.
static cpSpace* newSpace()
{
    static bool isFirst = true;
    if (!std::exchange(isFirst, false)) return cpSpaceNew();
    cpSpace* space = nullptr;
    platform::runSilently([&] { space = cpSpaceNew(); });
    return space;
}

PhysicsWorld::PhysicsWorld(Scene& scene) : _scene(scene), _space(newSpace())
{
    // Chipmunk tells the contacts of two shapes apart by their numbers and corners. Numbers as low as those of corners
    // would mix them up. A multiple of the sizes of its tables leaves shapes in the order in which they came.
    _space->shapeIDCounter = 5ull * 13 * 23 * 47 * 97 * 193 * 389 * 769 * 1543;
    setGravity({0, -98});
    PhysicsContact::report(_space, &scene);
}

PhysicsWorld::~PhysicsWorld()
{
    PhysicsContact::report(_space, nullptr);   // the scene is half gone
    removeAllJoints();
    removeAllBodies();
    cpSpaceFree(_space);
}

void PhysicsWorld::update(float delta)
{
    const RefPtr keep(&_scene);   // it owns the world, and listeners may let go of it
    _timeSinceStep += delta;
    if (++_framesSinceStep >= _updateRate) {
        const auto time = float(_timeSinceStep * _speed);   // rounded once: equal products stay equal
        _framesSinceStep = 0;
        _timeSinceStep = 0;
        takeNewShapes();
        {
            const SpaceLock lock(_space);
            // With ten, a load tears a rope of nine links apart. Where bodies only touch, more would cost half a step.
            cpSpaceSetIterations(_space, _joints.empty() ? 10 : 20);
            // Chipmunk begins with the impulses of the last step, as much larger as this one is longer, and can only take
            // back what they were: who lands before a long frame would jump.
            _space->curr_dt = sane(time);
            if (_space->curr_dt > 0) stopAtWalls(*_space, _space->curr_dt);
            cpSpaceStep(_space, _space->curr_dt);
        }
        for (PhysicsBody* body : _bodies) body->update(time);
    }
    if (_debugDrawMask != DEBUGDRAW_NONE) debugDraw();
}

// ---- bodies

/// So many bodies answer in the order in which they came: which is shape A of a contact, which card lies on top. Those
/// beyond may cost nothing while they stand still.
static constexpr int fullWorld = 500;

void PhysicsWorld::addBody(PhysicsBody* body)
{
    if (!body || body->_world == this) return;
    const ChipmunkGuard guard;
    _bodies.pushBack(body);
    body->removeFromWorld();
    body->_world = this;
    body->setOneOfMany(_bodies.size() > fullWorld);
    body->syncSpace();
}

void PhysicsWorld::removeBody(PhysicsBody* body)
{
    if (!body || body->_world != this) return;
    const ChipmunkGuard guard;
    while (!body->_joints.empty()) PhysicsJoint::destroy(body->_joints.back());
    body->_world = nullptr;
    body->syncSpace();
    _bodies.eraseObject(body);
}

void PhysicsWorld::removeBody(int tag) { removeBody(getBody(tag)); }

void PhysicsWorld::removeAllBodies()
{
    const ChipmunkGuard guard;
    for (PhysicsBody* body : std::exchange(_bodies, {})) {
        body->_world = nullptr;
        body->syncSpace();
    }
}

/// Here and below, contact listeners may change the tree: the guard lets them hear of it after the walk.
void PhysicsWorld::addBodiesBelow(Node* node)
{
    const ChipmunkGuard guard;
    if (auto* body = node->getPhysicsBody()) {
        addBody(body);
        node->updatePhysicsBodyPosition(&_scene);   // it may stand below a parent that is elsewhere
        node->updatePhysicsBodyRotation(&_scene);
    }
    node->forEachChild([this](Node* child) { addBodiesBelow(child); });
}

void PhysicsWorld::removeBodiesBelow(Node* node)
{
    const ChipmunkGuard guard;
    if (auto* body = node->getPhysicsBody()) body->removeFromWorld();
    node->forEachChild([&](Node* child) {
        if (child->getParent() == node) removeBodiesBelow(child);   // while all are removed, those that left are listed
    });
}

PhysicsBody* PhysicsWorld::getBody(int tag) const
{
    auto found = std::find_if(_bodies.begin(), _bodies.end(), [&](PhysicsBody* body) { return body->getTag() == tag; });
    return found == _bodies.end() ? nullptr : *found;
}

// ---- joints

void PhysicsWorld::addJoint(PhysicsJoint* joint)
{
    if (!joint || joint->_world == this || !joint->getBodyA()) return;   // one that is destroyed has no bodies
    _joints.pushBack(joint);
    joint->removeFormWorld();
    joint->_world = this;
    joint->setEnable(true);
}

void PhysicsWorld::removeJoint(PhysicsJoint* joint, bool destroy)
{
    if (!joint || joint->_world != this) return;
    if (destroy) return PhysicsJoint::destroy(joint);
    joint->_world = nullptr;
    joint->sync();
    _joints.eraseObject(joint);
}

void PhysicsWorld::removeAllJoints(bool destroy)
{
    while (!_joints.empty()) removeJoint(_joints.back(), destroy);
}

// ---- questions

void PhysicsWorld::rayCast(const PhysicsRayCastCallback& callback, const Vec2& start, const Vec2& end)
{
    if (!callback) return;
    cpVect from = toChipmunk(start), to = toChipmunk(end);
    std::vector<PhysicsRayCastInfo> hits;
    auto collect = [&](cpShape* shape, cpVect normal, cpFloat fraction) {
        if (!(cpvlengthsq(normal) > 0)) {   // zero or nan, if the ray begins exactly on an edge
            cpPointQueryInfo nearest;
            cpShapePointQuery(shape, from, &nearest);
            normal = nearest.gradient;
        }
        const Vec2 contact = fromChipmunk(cpvlerp(from, to, fraction));
        hits.push_back({&ownerOf(*shape), start, end, contact, fromChipmunk(normal), float(fraction)});
    };
    using Collect = decltype(collect);
    auto call = [](cpShape* shape, cpVect, cpVect normal, cpFloat fraction, void* collect) {
        (*static_cast<Collect*>(collect))(shape, normal, fraction);
    };
    const RefPtr keep(&_scene);   // it owns the world, and the callback may let go of it
    takeNewShapes();
    const SpaceLock lock(_space);   // also keeps the shapes that the callback removes
    cpSpaceSegmentQuery(_space, from, to, 0, CP_SHAPE_FILTER_ALL, call, &collect);
    std::ranges::stable_sort(hits, {}, &PhysicsRayCastInfo::fraction);
    for (const PhysicsRayCastInfo& hit : hits)
        if (!callback(*this, hit)) return;
}

namespace {

struct Query {
    PhysicsWorld& world;
    const PhysicsQueryCallback& callback;
    bool goOn = bool(callback);
    RefPtr<Scene> keep = &world.getScene();

    static void report(cpShape* shape, void* query)
    {
        auto& self = *static_cast<Query*>(query);
        if (self.goOn) self.goOn = self.callback(self.world, ownerOf(*shape));
    }
};

}

void PhysicsWorld::queryRect(const PhysicsQueryCallback& callback, const Rect& rect)
{
    Query query{*this, callback};
    cpVect low = toChipmunk({rect.getMinX(), rect.getMinY()}), high = toChipmunk({rect.getMaxX(), rect.getMaxY()});
    takeNewShapes();
    const SpaceLock lock(_space);
    cpSpaceBBQuery(_space, cpBBNew(low.x, low.y, high.x, high.y), CP_SHAPE_FILTER_ALL, Query::report, &query);
}

void PhysicsWorld::queryPoint(const PhysicsQueryCallback& callback, const Vec2& point)
{
    Query query{*this, callback};
    auto report = [](cpShape* shape, cpVect, cpFloat, cpVect, void* query) { Query::report(shape, query); };
    takeNewShapes();
    const SpaceLock lock(_space);
    cpSpacePointQuery(_space, toChipmunk(point), 0, CP_SHAPE_FILTER_ALL, report, &query);
}

PhysicsShape* PhysicsWorld::getShape(const Vec2& point) const
{
    takeNewShapes();
    const cpShape* nearest = cpSpacePointQueryNearest(_space, toChipmunk(point), 0, CP_SHAPE_FILTER_ALL, nullptr);
    return nearest ? &ownerOf(*nearest) : nullptr;
}

Vector<PhysicsShape*> PhysicsWorld::getShapes(const Vec2& point)
{
    Vector<PhysicsShape*> shapes;
    auto collect = [&](PhysicsWorld&, PhysicsShape& shape) {
        shapes.pushBack(&shape);
        return true;
    };
    queryPoint(collect, point);
    return shapes;
}

// ---- settings

void PhysicsWorld::setGravity(const Vec2& gravity)
{
    _gravity = gravity;
    cpSpaceSetGravity(_space, toChipmunk(gravity));
    for (PhysicsBody* body : _bodies) body->setResting(false);
}

void PhysicsWorld::setSpeed(double speed)
{
    if (speed >= 0 && std::isfinite(speed)) _speed = speed;
}

void PhysicsWorld::setUpdateRate(int rate)
{
    if (rate > 0) _updateRate = rate;
}

void PhysicsWorld::setDebugDrawMask(int mask)
{
    _debugDrawMask = mask;
    if (mask == DEBUGDRAW_NONE && _debugDraw) std::exchange(_debugDraw, nullptr)->removeFromScene();
}

void PhysicsWorld::debugDraw()
{
    if (!_debugDraw) _debugDraw = std::make_unique<PhysicsDebugDraw>();
    _debugDraw->draw(*this);
}

// ---- new shapes

void PhysicsWorld::expect(PhysicsShape* shape) { _newShapes.pushBack(shape); }

/// Still ones in any order but that of their places, in which a game makes its tiles: chipmunk's tree would become a
/// list, and each search in it would take longer than the one before. What moves stays beside its neighbours, also in
/// memory.
void PhysicsWorld::takeNewShapes() const
{
    if (_newShapes.empty() || SpaceLock::isOn(_space)) return;
    const auto isStill = [](const PhysicsShape* shape) { return shape->getBody() && !shape->getBody()->isDynamic(); };
    const auto others = std::stable_partition(_newShapes.begin(), _newShapes.end(), isStill);
    std::shuffle(_newShapes.begin(), others, std::minstd_rand());   // the same one in every run
    for (PhysicsShape* shape : _newShapes) shape->enter(_space);    // unless its body has gone on to another world
    _newShapes.clear();
}

}
