#include "engine/physics/PhysicsWorld.h"

#include "engine/2d/drawing/DrawNode.h"
#include "engine/base/Complaint.h"
#include "engine/base/Scheduler.h"
#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/SpaceLock.h"
#include "engine/physics/Touched.h"
#include "engine/physics/Walls.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/Scene.h"
#include "platform/StandardOutput.h"

#include <algorithm>
#include <cmath>

namespace cc {

PhysicsWorld::PhysicsWorld(Scene& scene) : _scene(scene)
{
    // Chipmunk prints its version when it makes its first space, if it was built with assertions. Standard output
    // belongs to the game, so discard that line.
    platform::runSilently([this] { _space = cpSpaceNew(); });
    // Chipmunk identifies a contact by a hash of shape IDs and corner indices. Begin with a high shape ID, or IDs and
    // indices would be mixed up. As a multiple of the sizes of chipmunk's hash tables, it keeps shapes in the order of
    // their creation.
    _space->shapeIDCounter = 5ull * 13 * 23 * 47 * 97 * 193 * 389 * 769 * 1543;
    setGravity({0, -98});
    PhysicsContact::report(_space, &scene);
}

PhysicsWorld::~PhysicsWorld()
{
    PhysicsContact::report(_space, nullptr);   // the scene is being destroyed and can't send events any more
    _endedContacts.clear();
    removeAllJoints();
    removeAllBodies();
    cpSpaceFree(_space);
}

void PhysicsWorld::update(float delta)
{
    // The callback of a query may draw a frame. Bodies that it has removed are still in the space then.
    if (SpaceLock::isOn(_space)) return;
    const RefPtr keep(&_scene);   // the scene owns this world, and a listener may release it
    _waitingTime += delta;
    if (++_waitingFrames >= _updateRate) {
        _waitingFrames = 0;
        advance();
    }
    checkContactMasks(delta);
    _lastUpdate = _scene.getScheduler()->getAccumulatedTime();
    if (_debugDrawMask != DEBUGDRAW_NONE) debugDraw();
}

bool PhysicsWorld::isFrameOver() const { return _scene.getScheduler()->getAccumulatedTime() == _lastUpdate; }

/// Returns the duration of a step: 1/240 s, or more if the world is large or frames stay slow. Otherwise the steps
/// would make frames slower and slower. But in long steps, bodies leave each other at wrong angles, and ropes and
/// towers get too few corrections in a second. Ropes need more steps than heaps, or a heavy load would pull them apart.
static float chooseStepTime(float usualFrameTime, const cpSpace& space)
{
    const bool hasJoints = space.constraints->num > 0;
    const int connections = space.arbiters->num + space.constraints->num, few = hasJoints ? 300 : 75;
    const int size = std::max(connections, space.dynamicBodies->num / 8);   // 8 free bodies take as long as a contact
    const float least = std::max(1 / 240.0f, usualFrameTime / 12);
    const float most = std::max(1 / 60.0f, usualFrameTime) / (hasJoints ? 2 : 1);
    return std::clamp(least * std::sqrt(float(size) / float(few)), least, most);
}

/// Takes the steps of a frame: 4 at 60 frames a second, and more in a slow frame, such as one that loads a picture.
/// Longer steps would take bodies through the floor, and fewer ones would let them fall behind actions, timers and
/// music.
void PhysicsWorld::advance()
{
    // In a slow frame, the world advances by up to ten usual frames. More steps would make the next frame slow, too.
    const float frameTime = std::min(float(_waitingTime * _speed), 10 * std::max(_usualFrameTime, 1 / 60.0f));
    _waitingTime = 0;
    if (!(frameTime > 0)) {   // the world is paused, so bodies stay where the game puts them
        _space->curr_dt = 0;
        return;
    }

    // The usual duration of a frame follows the actual one. If frames stay slow, or the game runs at several times its
    // speed, steps get longer.
    const float ratio = frameTime / _usualFrameTime;
    const bool isUsual = ratio > 0.67f && ratio < 1.5f;
    if (isUsual) _usualFrameTime = std::lerp(_usualFrameTime, frameTime, 0.05f);
    else _usualFrameTime = std::min(frameTime, std::max(1.5f * _usualFrameTime, 1 / 60.0f));
    const int steps = std::max(int(std::lround(frameTime / chooseStepTime(_usualFrameTime, *_space))), 1);
    const float stepTime = frameTime / float(steps);   // round once, or equally long steps would differ slightly
    // A velocity that the game sets holds for a usual frame, also if this frame is slow.
    const int usualSteps = isUsual ? steps : std::clamp(int(std::lround(_usualFrameTime / stepTime)), 1, steps);

    checkGuidedMovements();
    // A script that has moved a lift after the steps of the last frame knew only the duration of that frame. This frame
    // may be a little longer or shorter. So scale the path, or the lift would jerk, and heroes would lose the ground.
    planMovements(steps, stepTime, isUsual ? ratio : 1);
    scaleImpulses(stepTime);
    _space->curr_dt = stepTime;   // or chipmunk would scale the impulses again
    ++_frame;
    for (int i = 0; i < steps; ++i) {
        _restOfFrame = float(steps - i) * stepTime;
        step(stepTime, i, usualSteps);
    }
    reportEndedContacts();
    _restOfFrame = 0;
    for (PhysicsBody* body : _bodies) body->endFrame(frameTime);
    _space->curr_dt = frameTime;   // a lift that the game moves between two frames gets its speed from this
}

/// Logs if the game has moved a body through a wall by mistake, once for each world.
void PhysicsWorld::checkGuidedMovements()
{
    for (PhysicsBody* body : _bodies)
        if (body->_guidedMovement.endsAsMistake(*body->_body) && !std::exchange(_hasComplained, true))
            complain("Walls and floors don't stop a body that an action or setPosition moves. Use setVelocity");
}

/// Puts bodies back to the start of the paths on which the game has moved them, and divides these paths into steps.
void PhysicsWorld::planMovements(int steps, double stepTime, double lateScale)
{
    double longest = 0;   // of the paths of static bodies
    for (PhysicsBody* body : _bodies) longest = std::max(longest, body->getMotion().plan(steps, stepTime, lateScale));
    for (PhysicsBody* body : _bodies) body->getMotion().beginFrame(longest);
}

/// Scales the contact impulses of the last step, with which chipmunk begins the next one (warm starting). A longer step
/// needs larger impulses against gravity, or uneven frames would shake heaps.
void PhysicsWorld::scaleImpulses(float stepTime)
{
    // Chipmunk wouldn't limit the factor: after slow motion, the impulses of a landing would throw bodies up.
    const double factor = std::min(stepTime / std::exchange(_lastStepTime, stepTime), 2.0f);
    if (factor == 1) return;   // as in most frames
    for (const cpArbiter& arbiter : each<cpArbiter>(*_space->arbiters))
        for (cpContact& contact : contactsOf(arbiter)) {
            contact.jnAcc *= factor;
            contact.jtAcc *= factor;
        }
}

/// Takes one step of a frame. "A frame of physics" in docs/architecture.md explains the order of the calls.
void PhysicsWorld::step(float stepTime, int index, int usualSteps)
{
    {
        const SpaceLock lock(_space);
        const auto bodies = each<cpBody>(*_space->dynamicBodies);   // and lifts, but not the tiles of a large world
        for (const cpBody& body : bodies) ownerOf(body).beginStep(index, usualSteps);
        // Contact listeners compare the positions of nodes, for example to let heroes through a platform from below.
        if (_scene.getEventDispatcher()->hasListeners(PHYSICSCONTACT_EVENT_NAME))
            for (const cpBody& body : bodies) ownerOf(body).moveNode();
        findWalls(*_space);
        stopAtContacts(*_space);
        for (const cpBody& body : bodies) {
            ownerOf(body).getContinuousCollision().preventTunnelling(_restOfFrame);
            if (index >= usualSteps - 1) ownerOf(body).getScriptVelocity().endHold();   // before listeners set new ones
        }
        sortJoints(*_space);
        cpSpaceStep(_space, stepTime);
    }
    // Not `bodies`: the changes by listeners have taken effect now, and may have removed some.
    for (const cpBody& body : each<cpBody>(*_space->dynamicBodies)) ownerOf(body).endStep();
}

void PhysicsWorld::reportEndedContacts()
{
    const EventLock lock;
    std::erase_if(_endedContacts, [&](const RefPtr<PhysicsContact>& contact) {
        if (!contact->isOver(_frame)) return false;
        lock.postpone(
            [contact, scene = RefPtr(&_scene)] { contact->send(*scene, PhysicsContact::EventCode::SEPARATE); });
        return true;
    });
}

/// Logs if contact listeners get nothing, because no body has a contact mask. Looks once: when bodies touch after the
/// game had time to set the masks.
void PhysicsWorld::checkContactMasks(float delta)
{
    _timeForMasks -= delta;
    if (_timeForMasks > 0 || _space->arbiters->num == 0) return;
    _timeForMasks = PHYSICS_INFINITY;
    const auto hasMask = [](const PhysicsShape* shape) { return shape->getContactTestBitmask() != 0; };
    const auto isSilent = [&](const PhysicsBody* body) { return std::ranges::none_of(body->getShapes(), hasMask); };
    if (std::ranges::all_of(_bodies, isSilent) && _scene.getEventDispatcher()->hasListeners(PHYSICSCONTACT_EVENT_NAME))
        complain("Contact functions aren't called, because no body has a contact mask: call setContactTestBitmask(-1) "
                 "on both bodies");
}

// ---- bodies

/// Games create tiles in the order of their positions. In that order, chipmunk's bounding box tree would degenerate
/// into a list, and queries would get slower with each tile. So balance the tree whenever a third of its shapes are
/// new.
void PhysicsWorld::countNewTile()
{
    if (3 * ++_newTiles <= cpSpatialIndexCount(_space->staticShapes)) return;
    cpBBTreeOptimize(_space->staticShapes);
    _newTiles = 0;
}

/// Up to this number of bodies, queries and contacts report the shapes in the order of their creation, so games can
/// rely on it to find the topmost card, or shape A of a contact. Further bodies may lose this order, but cost nothing
/// while they are static.
static constexpr int fullWorld = 500;

void PhysicsWorld::addBody(PhysicsBody* body)
{
    if (!body || body->_world == this) return;
    const EventLock lock;
    _bodies.pushBack(body);
    body->removeFromWorld();
    body->_world = this;
    body->_isOneOfMany = _bodies.size() > fullWorld;
    body->setMovedByGame(false);   // also adds it to the space
}

void PhysicsWorld::removeBody(PhysicsBody* body)
{
    if (!body || body->_world != this) return;
    const EventLock lock;
    while (!body->_joints.empty()) PhysicsJoint::destroy(body->_joints.back());
    body->_world = nullptr;
    reportEndedContacts();
    body->sync();
    _bodies.eraseObject(body);
}

void PhysicsWorld::removeAllBodies()
{
    const EventLock lock;
    for (PhysicsBody* body : std::exchange(_bodies, {})) {
        body->_world = nullptr;
        body->sync();
    }
    reportEndedContacts();
}

PhysicsBody* PhysicsWorld::getBody(int tag) const
{
    const auto found = std::ranges::find(_bodies, tag, &PhysicsBody::getTag);
    return found == _bodies.end() ? nullptr : *found;
}

// ---- joints

void PhysicsWorld::addJoint(PhysicsJoint* joint)
{
    if (!joint || joint->_world == this || !joint->getBodyA()) return;   // destroyed joints have no bodies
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

// ---- queries

void PhysicsWorld::rayCast(const PhysicsRayCastCallback& callback, const Vec2& start, const Vec2& end)
{
    if (!callback) return;
    using Hits = std::vector<cpSegmentQueryInfo>;
    Hits hits;
    const auto add = [](cpShape* shape, cpVect point, cpVect normal, cpFloat fraction, void* hits) {
        static_cast<Hits*>(hits)->push_back({shape, point, normal, fraction});
    };
    const cpVect from = toChipmunk(start), to = toChipmunk(end);
    cpSpaceSegmentQuery(_space, from, to, 0, CP_SHAPE_FILTER_ALL, add, &hits);
    std::ranges::stable_sort(hits, {}, [](const cpSegmentQueryInfo& hit) { return float(hit.alpha); });

    const RefPtr keep(&_scene);     // the scene owns this world, and the callback may release it
    const SpaceLock lock(_space);   // keeps the shapes in `hits` alive if the callback removes them
    for (const auto& [shape, point, normal, fraction] : hits) {
        cpPointQueryInfo nearest{shape, from, 0, normal};
        // Chipmunk returns zero or nan if the ray begins exactly on an edge.
        if (!(cpvlengthsq(normal) > 0)) cpShapePointQuery(shape, from, &nearest);
        const Vec2 contact = fromChipmunk(cpvlerp(from, to, fraction));
        const Vec2 direction = fromChipmunk(nearest.gradient);
        if (!callback(*this, {&ownerOf(*shape), start, end, contact, direction, float(fraction)})) return;
    }
}

void PhysicsWorld::queryRect(const PhysicsQueryCallback& callback, const Rect& rect)
{
    Vector<PhysicsShape*> shapes;
    const auto add = [](cpShape* shape, void* shapes) {
        static_cast<Vector<PhysicsShape*>*>(shapes)->pushBack(&ownerOf(*shape));
    };
    const cpVect low = toChipmunk({rect.getMinX(), rect.getMinY()}),
                 high = toChipmunk({rect.getMaxX(), rect.getMaxY()});
    cpSpaceBBQuery(_space, cpBBNew(low.x, low.y, high.x, high.y), CP_SHAPE_FILTER_ALL, add, &shapes);
    report(shapes, callback);
}

void PhysicsWorld::queryPoint(const PhysicsQueryCallback& callback, const Vec2& point)
{
    report(getShapes(point), callback);
}

void PhysicsWorld::report(const Vector<PhysicsShape*>& shapes, const PhysicsQueryCallback& callback)
{
    const RefPtr keep(&_scene);
    const SpaceLock lock(_space);
    for (PhysicsShape* shape : shapes)
        if (!callback || !callback(*this, *shape)) return;
}

PhysicsShape* PhysicsWorld::getShape(const Vec2& point) const
{
    const cpShape* nearest = cpSpacePointQueryNearest(_space, toChipmunk(point), 0, CP_SHAPE_FILTER_ALL, nullptr);
    return nearest ? &ownerOf(*nearest) : nullptr;
}

Vector<PhysicsShape*> PhysicsWorld::getShapes(const Vec2& point) const
{
    Vector<PhysicsShape*> shapes;
    const auto add = [](cpShape* shape, cpVect, cpFloat, cpVect, void* shapes) {
        static_cast<Vector<PhysicsShape*>*>(shapes)->pushBack(&ownerOf(*shape));
    };
    cpSpacePointQuery(_space, toChipmunk(point), 0, CP_SHAPE_FILTER_ALL, add, &shapes);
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
    if (mask == DEBUGDRAW_NONE && _debugNode) std::exchange(_debugNode, nullptr)->removeFromParent();
}

}
