#include "engine/physics/PhysicsContact.h"

#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SpaceLock.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/Scene.h"

#include <algorithm>

namespace cc {

/// Whether a contact listener has removed the shape or its body, or disabled the body. The space keeps both until the
/// step ends, but they must not collide any more: a bullet that is removed when it hits a body must not hit another
/// one.
static bool isGone(const PhysicsShape& shape)
{
    const PhysicsBody* body = shape.getBody();
    return !body || !body->getWorld() || !body->isEnabled();
}

/// Whether one of the shapes has been removed, or a joint between their bodies has its collisions disabled.
static bool areKeptApart(const PhysicsShape& a, const PhysicsShape& b)
{
    if (isGone(a) || isGone(b)) return true;
    const PhysicsBody* bodyB = b.getBody();
    const auto& joints = a.getBody()->getJoints();
    return std::any_of(joints.begin(), joints.end(), [bodyB](const PhysicsJoint* joint) {
        bool between = joint->getBodyA() == bodyB || joint->getBodyB() == bodyB;
        return between && joint->getWorld() && !joint->isCollisionEnabled();
    });
}

static bool collideByMask(const PhysicsShape& a, const PhysicsShape& b)
{
    if (a.getGroup() != 0 && a.getGroup() == b.getGroup()) return a.getGroup() > 0;
    return (a.getCategoryBitmask() & b.getCollisionBitmask()) && (b.getCategoryBitmask() & a.getCollisionBitmask());
}

bool collide(const PhysicsShape& a, const PhysicsShape& b) { return !areKeptApart(a, b) && collideByMask(a, b); }

bool areReported(const PhysicsShape& a, const PhysicsShape& b)
{
    return (a.getCategoryBitmask() & b.getContactTestBitmask()) && (b.getCategoryBitmask() & a.getContactTestBitmask());
}

static std::pair<PhysicsShape*, PhysicsShape*> shapesOf(const cpArbiter* arbiter)
{
    cpShape *a, *b;
    cpArbiterGetShapes(arbiter, &a, &b);
    return {&ownerOf(*a), &ownerOf(*b)};
}

static PhysicsContact* contactOf(const cpArbiter* arbiter)   // null if the masks don't ask for events
{
    return static_cast<PhysicsContact*>(cpArbiterGetUserData(arbiter));
}

/// Chipmunk may swap two shapes while they touch, which negates their normal and their surface velocity. Converts such a
/// vector from chipmunk's order to that of the contact, or back.
static cpVect inOrder(const cpArbiter* arbiter, cpVect vector)
{
    return shapesOf(arbiter).first == contactOf(arbiter)->getShapeA() ? vector : -vector;
}

void PhysicsContact::report(cpSpace* space, Scene* scene)
{
    auto* handler = cpSpaceAddDefaultCollisionHandler(space);
    handler->userData = scene;
    handler->beginFunc = [](cpArbiter* arbiter, cpSpace*, void* scene) -> cpBool {
        auto [a, b] = shapesOf(arbiter);
        if (areKeptApart(*a, *b)) return false;
        const bool collides = collideByMask(*a, *b);   // now, because masks that listeners set apply to later contacts
        if (!areReported(*a, *b)) return collides;
        auto* contact = new PhysicsContact(a, b, arbiter);   // the arbiter owns it until the shapes part
        cpArbiterSetUserData(arbiter, contact);
        a->getBody()->getWorld()->_hasNewContact = true;
        return contact->send(scene, EventCode::BEGIN) && collides;
    };
    handler->preSolveFunc = [](cpArbiter* arbiter, cpSpace*, void* scene) -> cpBool {
        auto [a, b] = shapesOf(arbiter);
        if (areKeptApart(*a, *b)) return false;   // a joint may have been added since the first touch
        PhysicsContact* contact = contactOf(arbiter);
        return !contact || contact->send(scene, EventCode::PRESOLVE);
    };
    handler->postSolveFunc = [](cpArbiter* arbiter, cpSpace*, void* scene) {
        if (PhysicsContact* contact = contactOf(arbiter)) contact->send(scene, EventCode::POSTSOLVE);
    };
    handler->separateFunc = [](cpArbiter* arbiter, cpSpace* space, void* scene) {
        const auto [a, b] = shapesOf(arbiter);
        for (const PhysicsShape* shape : {a, b})
            if (shape->getBody()) shape->getBody()->setResting(false);   // it may have lost the ground it rested on
        auto contact = RefPtr<PhysicsContact>::adopt(contactOf(arbiter));
        if (!contact) return;
        cpArbiterSetUserData(arbiter, nullptr);
        contact->_arbiter = nullptr;
        if (!scene || SpaceLock::isOn(space)) return void(contact->send(scene, EventCode::SEPARATE));
        EventLock::postpone(
            [contact, scene = RefPtr(static_cast<Scene*>(scene))] { contact->send(scene.get(), EventCode::SEPARATE); });
    };
}

PhysicsContact::PhysicsContact(PhysicsShape* a, PhysicsShape* b, cpArbiter* arbiter)
    : EventCustom(PHYSICSCONTACT_EVENT_NAME), _shapeA(a), _shapeB(b), _arbiter(arbiter)
{}

/// Returns whether the shapes collide, as decided by the listeners.
bool PhysicsContact::send(void* sender, EventCode phase)
{
    _eventCode = phase;
    _result = true;
    const auto* scene = static_cast<Scene*>(sender);
    if (scene && !scene->isSilent()) RefPtr(scene->getEventDispatcher())->dispatchEvent(this);
    return _result;
}

void PhysicsContact::generateContactData()
{
    cpContactPointSet set = cpArbiterGetContactPointSet(_arbiter);

    _previousData = std::exchange(_data, PhysicsContactData());
    _data->count = set.count;
    for (int i = 0; i < set.count; ++i)
        _data->points[i] = fromChipmunk(cpvlerp(set.points[i].pointA, set.points[i].pointB, 0.5));
    if (set.count > 0) _data->normal = fromChipmunk(inOrder(_arbiter, set.normal));
}

float PhysicsContactPostSolve::getRestitution() const { return cpArbiterGetRestitution(_arbiter); }

float PhysicsContactPostSolve::getFriction() const { return cpArbiterGetFriction(_arbiter); }

Vec2 PhysicsContactPostSolve::getSurfaceVelocity() const
{
    return fromChipmunk(inOrder(_arbiter, cpArbiterGetSurfaceVelocity(_arbiter)));
}

void PhysicsContactPreSolve::setRestitution(float restitution) { cpArbiterSetRestitution(_arbiter, sane(restitution)); }

void PhysicsContactPreSolve::setFriction(float friction) { cpArbiterSetFriction(_arbiter, sane(friction)); }

void PhysicsContactPreSolve::setSurfaceVelocity(const Vec2& velocity)
{
    cpArbiterSetSurfaceVelocity(_arbiter, inOrder(_arbiter, toChipmunk(velocity)));
}

void PhysicsContactPreSolve::ignore() { cpArbiterIgnore(_arbiter); }

}
