#include "engine/physics/PhysicsBody.h"

#include "engine/base/Complaint.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SpaceLock.h"
#include "engine/physics/Touched.h"
#include "engine/physics/Walls.h"
#include "engine/scene/node/Scene.h"

#include <algorithm>

namespace cc {

static constexpr double radiansPerDegree = -0.017453292519943295;   // chipmunk's angles are counter-clockwise

// ---- creation

PhysicsBody* PhysicsBody::create(float mass, float moment)
{
    auto* body = autoreleased<PhysicsBody>();
    body->setMass(mass);
    body->setMoment(moment);
    return body;
}

PhysicsBody* PhysicsBody::createWith(PhysicsShape* shape, bool dynamic)
{
    if (!shape) return nullptr;
    auto* body = create();
    body->addShape(shape);
    body->setDynamic(dynamic);
    return body;
}

static void updatePosition(cpBody* body, cpFloat delta)
{
    tame(*body);
    if (ownerOf(*body).isDynamic()) cpBodyUpdatePosition(body, delta);
}

/// Moves the contacts between lifts and the bodies below them to the front. Chipmunk corrects the last contact most
/// exactly. If that were the contact between a press and a crate, the press would push the crate through the ground.
static void sortContacts(cpSpace& space)
{
    std::partition(space.arbiters->arr, space.arbiters->arr + space.arbiters->num, [&](const void* element) {
        const auto& arbiter = *static_cast<const cpArbiter*>(element);
        const cpFloat slope = cpvdot(arbiter.n, space.gravity);   // above 0 if body_a is the upper body
        return slope != 0 && ownerOf(slope > 0 ? *arbiter.body_a : *arbiter.body_b).isLift();
    });
}

/// Chooses the number of iterations: how often chipmunk corrects all contacts of this step. Ten are enough for most
/// steps because these are short. With only ten, a lift would press a tower together, a tall box would tip over when it
/// lands, and if it lands on a tower, all boxes would hop. Large worlds have no time for more.
static void chooseIterations(cpSpace& space)
{
    const int count = std::max(space.arbiters->num, 1);
    const int forTower = space.constraints->num > 0 ? 30 : std::clamp(3000 / count, 30, 120);   // or bridges shake
    // Whether the game moves a lift or a windmill in this step. Dynamic bodies have no v_bias at this time.
    const auto isPushing = [](const cpBody* body) { return !cpveql(body->v_bias, cpvzero) || body->w_bias != 0; };
    int needed = 0;
    for (const cpArbiter& arbiter : each<cpArbiter>(*space.arbiters)) {
        const bool isOnTower = arbiter.body_a->i_inv > 0 && arbiter.body_b->i_inv > 0;   // characters can't rotate
        if (arbiter.state == CP_ARBITER_STATE_FIRST_COLLISION || isPushing(arbiter.body_a) || isPushing(arbiter.body_b))
            needed = std::max(needed, isOnTower ? forTower : 30);
    }
    // Lower the number slowly after a landing, because the tower below still shakes.
    space.iterations = std::max({10, space.iterations - 4, std::min(needed, 12000 / count)});
}

/// Chipmunk calls this function for each body when the contacts of a step are known but not yet solved. So contacts are
/// corrected here. Unlike cpBodyUpdateVelocity, which it replaces, this function keeps the forces for the next step.
static void updateVelocity(cpBody* body, cpVect gravity, cpFloat, cpFloat delta)
{
    PhysicsBody& self = ownerOf(*body);
    // Once in each step, before the first body. Chipmunk calls nothing else at this time.
    if (body == body->space->dynamicBodies->arr[0]) {
        sortContacts(*body->space);
        chooseIterations(*body->space);
    }
    if (!self.isDynamic()) return;
    if (self.isResting()) {
        // A body that falls for one step has this energy per mass.
        cpFloat slow = cpvlengthsq(gravity) * delta * delta;
        if (cpBodyKineticEnergy(body) <= slow * body->m) return self.getScriptVelocity().stop();
        self.setResting(false);
    }
    correctContacts(*body);
    cpVect acceleration = (self.isGravityEnabled() ? gravity : cpvzero) + body->f * body->m_inv;
    const cpFloat seconds = self.getScriptVelocity().takeGravityTime();
    body->v = cpvclamp(body->v + acceleration * seconds, self.getVelocityLimit());
    cpFloat limit = self.getAngularVelocityLimit();
    body->w = std::clamp(body->w + body->t * body->i_inv * delta, -limit, limit);
}

PhysicsBody::PhysicsBody() : _body(cpBodyNew(getMass(), getMoment()))
{
    // Until the game sets these masks, a body reports other ones than its shapes have.
    _collisionBitmask = 0;
    _contactTestBitmask = -1;
    cpBodySetUserData(_body, this);
    cpBodySetPositionUpdateFunc(_body, updatePosition);
    cpBodySetVelocityUpdateFunc(_body, updateVelocity);
}

static void free(cpBody* body)
{
    // A joint can't leave a locked space yet, and it still refers to the body.
    const cpSpace* space = body->constraintList ? body->constraintList->space : nullptr;
    if (!SpaceLock::postpones(space, [body] { free(body); })) cpBodyFree(body);
}

PhysicsBody::~PhysicsBody()
{
    while (!_joints.empty()) PhysicsJoint::destroy(_joints.back());
    removeAllShapes(false);
    free(_body);
}

// ---- for the node and the world

void PhysicsBody::removeFromWorld()
{
    if (_world) _world->removeBody(this);
}

void PhysicsBody::setPosition(const Vec2& position)
{
    tame(*_body);
    const cpVect before = _body->p;
    cpBodySetPosition(_body, toChipmunk(position + _positionOffset));
    reindex();   // before the body gets a velocity, because chipmunk enlarges the bounding box of a moving shape
    const cpVect offset = _body->p - before;
    if (_dynamic && exceedsSize(*_body, {offset})) _collision.teleport();   // for example, a dead hero begins again
    _motion.add({offset});
}

void PhysicsBody::setRotation(float degrees)
{
    tame(*_body);
    const cpFloat before = _body->a;
    cpBodySetAngle(_body, sane(_rotationOffset + degrees) * radiansPerDegree);
    reindex();
    _motion.add({cpvzero, std::remainder(_body->a - before, 2 * CP_PI)});
}

void PhysicsBody::moveTo(const Vec2& position)
{
    if (_node && !_world) return _node->setPosition(position);
    setPosition(position);
    moveNode();
}

void PhysicsBody::beginStep(int index, int usualSteps)
{
    _motion.beginStep();
    if (!_dynamic) return;
    _velocity.beginStep();
    _collision.beginStep(index, usualSteps);
}

void PhysicsBody::endStep()
{
    _motion.endStep();
    if (!_dynamic) return;
    _body->v = cpvclamp(_body->v, _velocityLimit);   // contacts may have exceeded the limit
    _velocity.endStep();
}

void PhysicsBody::endFrame(float frameTime)
{
    _motion.endFrame();
    _collision.endFrame();
    if (_enabled && !_body->space) sync();   // a listener has added the body, which joins the next frame
    moveNode();
    if (!_dynamic || _resting) return;
    const double rest = std::clamp(1 - sane(_linearDamping) * frameTime, 0.0, 1.0);
    if (rest > 0) _body->v = _body->v * rest;
    else _velocity.set({});   // holds the body against gravity
    _body->w *= std::clamp(1 - sane(_angularDamping) * frameTime, 0.0, 1.0);
}

void PhysicsBody::moveNode()
{
    if (!_node) return;
    const Node& scene = _world->getScene();
    Node* parent = _node->getParent();
    Vec2 position = getPosition();
    float rotation = getRotation();
    if (parent && parent != &scene) position = parent->convertToNodeSpace(scene.convertToWorldSpace(position));
    for (Node* above = parent; above && above != &scene; above = above->getParent()) rotation -= above->getRotation();
    _movingNode = true;
    _node->setPosition(position);
    _node->setRotation(rotation);
    _movingNode = false;
}

// ---- shapes

PhysicsShape* PhysicsBody::addShape(PhysicsShape* shape, bool addMassAndMoment)
{
    if (!shape || shape->_body == this) return shape;
    const RefPtr keep(shape);
    if (shape->_body) shape->_body->removeShape(shape);
    if (shape->_body) return shape;   // while it was removed, a listener has added it to another body
    _shapes.pushBack(shape);
    shape->_body = this;
    if (addMassAndMoment) addInertia(shape->getMass(), shape->getMoment());
    if (shape->getGroup() == 0) shape->_group = _group;
    shape->updateFilter();
    shape->sync();
    return shape;
}

void PhysicsBody::removeShape(PhysicsShape* shape, bool reduceMassAndMoment)
{
    if (!shape || shape->_body != this) return;
    const EventLock lock;
    shape->_body = nullptr;
    if (reduceMassAndMoment) addInertia(-shape->getMass(), -shape->getMoment());
    shape->sync();
    _shapes.eraseObject(shape);
}

void PhysicsBody::removeAllShapes(bool reduceMassAndMoment)
{
    const EventLock lock;
    while (!_shapes.empty()) removeShape(_shapes.front(), reduceMassAndMoment);
}

PhysicsShape* PhysicsBody::getShape(int tag) const
{
    const auto found = std::ranges::find(_shapes, tag, &PhysicsShape::getTag);
    return found == _shapes.end() ? nullptr : *found;
}

// ---- mass

void PhysicsBody::setInertia(float& inertia, float value)
{
    if (!(value > 0)) return;
    inertia = value;
    sync();
}

void PhysicsBody::addInertia(float mass, float moment)
{
    // Infinity minus infinity isn't a number.
    if (mass != -PHYSICS_INFINITY) _mass = std::max(0.0f, _mass + mass);
    if (moment != -PHYSICS_INFINITY) _moment = std::max(0.0f, _moment + moment);
    sync();
}

// ---- switches

void PhysicsBody::setDynamic(bool dynamic)
{
    if (dynamic == _dynamic) return;
    _motion.cancel();   // a body that the game has moved must not fly on when it becomes dynamic
    _dynamic = dynamic;
    _velocity.stop();
    if (!dynamic) resetForces();
    setMovedByGame(_isMovedByGame);
}

void PhysicsBody::setEnable(bool enable)
{
    _enabled = enable;
    sync();
}

void PhysicsBody::setRotationEnable(bool enable)
{
    _rotationEnabled = enable;
    sync();
}

void PhysicsBody::setGravityEnable(bool enable)
{
    if (_dynamic) _gravityEnabled = enable;
}

void PhysicsBody::setResting(bool rest)
{
    _resting = rest && _dynamic;
    if (_resting) _velocity.stop();
}

// ---- motion

/// Logs a force that the game applies in each frame. After half a second, the sum of such forces exceeds 30 times the
/// newest one, and soon the body flies off like a rocket.
static void checkSumOfForces(cpVect before, cpVect after, const Vec2& newest)
{
    const float most = 30 * newest.length();
    if (cpvlength(before) <= most && cpvlength(after) > most)
        complain("Forces add up until resetForces. In each frame, apply an impulse instead: force times seconds");
}

void PhysicsBody::applyForce(const Vec2& force, const Vec2& offset)
{
    if (!_dynamic || _mass == PHYSICS_INFINITY) return;
    _resting = false;
    const cpVect before = _body->f;
    cpBodyApplyForceAtWorldPoint(_body, toChipmunk(force), cpBodyGetPosition(_body) + toChipmunk(offset));
    if (_velocityLimit == PHYSICS_INFINITY) checkSumOfForces(before, _body->f, force);
}

void PhysicsBody::resetForces()
{
    _body->f = cpvzero;
    _body->t = 0;
}

void PhysicsBody::applyTorque(float torque)
{
    _resting = false;
    _body->t = saneTorque(torque);
}

void PhysicsBody::applyImpulse(const Vec2& impulse, const Vec2& offset)
{
    if (!_dynamic) return;
    const cpVect before = _body->v;
    cpBodyApplyImpulseAtWorldPoint(_body, toChipmunk(impulse), cpBodyGetPosition(_body) + toChipmunk(offset));
    const cpVect change = std::exchange(_body->v, before) - before;
    setVelocity(getVelocity() + fromChipmunk(change));
}

/// Logs the velocity of a new platform. Later, the game may have stopped its hero by setDynamic(false), and still set
/// his velocity in each frame.
static void checkStaticVelocity(const Vec2& velocity, const Node* node)
{
    const bool isNew = !node || !node->isRunning();
    if (isNew && velocity != Vec2::ZERO)
        complain("A static body ignores its velocity. Let platforms be dynamic, with setMass(1e12), "
                 "setGravityEnable(false) and setRotationEnable(false)");
}

void PhysicsBody::setVelocity(const Vec2& velocity)
{
    if (!_dynamic) return checkStaticVelocity(velocity, _node);
    _resting = false;
    _velocity.set(velocity);
}

void PhysicsBody::setAngularVelocity(float velocity)
{
    if (!_dynamic) return;
    _resting = false;
    _velocity.setSpin(sane(velocity));
}

// ---- position

float PhysicsBody::getRotation() const { return float(cpBodyGetAngle(_body) / radiansPerDegree) - _rotationOffset; }

void PhysicsBody::setPositionOffset(const Vec2& offset)
{
    Vec2 position = getPosition();
    _positionOffset = offset;
    setPosition(position);
}

void PhysicsBody::setRotationOffset(float degrees)
{
    if (!(std::abs(_rotationOffset - degrees) > 0.5f)) return;
    float rotation = getRotation();
    _rotationOffset = degrees;
    setRotation(rotation);
}

// ---- for all shapes of the body

void PhysicsBody::set(int PhysicsObject::*setting, int value)
{
    this->*setting = value;
    for (PhysicsShape* shape : _shapes) shape->set(setting, value);
}

// ---- the body in chipmunk's space

/// Updates the positions of the shapes in chipmunk's spatial index, which queries use.
void PhysicsBody::reindex()
{
    _resting = false;
    cpSpace* space = cpBodyGetSpace(_body);
    if (!space || SpaceLock::postpones(space, [self = RefPtr(this)] { self->reindex(); })) return;
    if (!_isMovedByGame && _motion.isSimulated()) setMovedByGame(true);
    cpSpaceReindexShapesForBody(space, _body);
}

/// Limits a mass or moment to values that chipmunk can calculate with. Beyond them, rounding makes it zero or infinite.
static float limited(float inertia, float limit)
{
    return inertia < limit ? std::max(inertia, 1e-6f) : PHYSICS_INFINITY;
}

/// Notes whether the game moves the body. A static body that stays in its place is a tile, and chipmunk skips most
/// pairs of tiles.
void PhysicsBody::setMovedByGame(bool isMovedByGame)
{
    _isMovedByGame = isMovedByGame;
    for (PhysicsShape* shape : _shapes) shape->updateFilter();
    sync();
}

/// Whether a static body can be static for chipmunk, too. Such a body costs nothing in a step, but chipmunk doesn't
/// report contacts between two of them. So if listeners want the contacts of two static bodies, at least one has to be
/// kinematic. A shape makes its body kinematic if its contact test mask has a bit at least as high as the lowest bit of
/// its category. If the masks of two shapes match, this is true for at least one of them.
static bool canBeIdle(const PhysicsShape* shape)
{
    const unsigned category = shape->getCategoryBitmask(), tests = shape->getContactTestBitmask();
    return tests < (category & -category);
}

/// Adds the body to the space of its world while it is enabled, and removes it otherwise, with its shapes and joints.
/// Also updates its type, mass and moment there.
void PhysicsBody::sync()
{
    _resting = false;
    const EventLock lock;
    const auto again = [self = RefPtr(this)] { self->sync(); };
    if (SpaceLock::postpones(_body->space, again)) return;
    cpSpace* wanted = _world && _enabled ? _world->_space : nullptr;
    if (_body->space && _body->space != wanted) {
        _motion.cancel();
        _velocity.leaveSpace();
        _guidedMovement = {};
        while (_body->shapeList) cpSpaceRemoveShape(_body->space, _body->shapeList);
        cpSpaceRemoveBody(_body->space, _body);
    }

    const bool isIdle = _isOneOfMany && !_isMovedByGame && !_dynamic && std::ranges::all_of(_shapes, canBeIdle);
    if (isIdle != (cpBodyGetType(_body) == CP_BODY_TYPE_STATIC))
        cpBodySetType(_body, isIdle ? CP_BODY_TYPE_STATIC : CP_BODY_TYPE_KINEMATIC);
    _body->m = _dynamic ? limited(getMass(), 1e12f) : PHYSICS_INFINITY;
    _body->m_inv = 1 / _body->m;
    // A moment contains a squared length, so large bodies need a higher limit.
    _body->i = _dynamic && _rotationEnabled ? limited(getMoment(), 1e20f) : PHYSICS_INFINITY;
    _body->i_inv = 1 / _body->i;

    if (wanted && !_body->space && !_world->isInFrame() && !SpaceLock::postpones(wanted, again)) {
        cpSpaceAddBody(wanted, _body);
        _collision.joinSpace();
        for (PhysicsShape* shape : _shapes) shape->sync();
    }
    for (PhysicsJoint* joint : _joints) joint->sync();   // they need a body that can move
}

}
