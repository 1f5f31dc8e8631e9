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
    return std::ranges::any_of(a.getBody()->getJoints(), [&](const PhysicsJoint* joint) {
        const bool isBetween = joint->getBodyA() == b.getBody() || joint->getBodyB() == b.getBody();
        return isBetween && joint->getWorld() && !joint->isCollisionEnabled();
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

/// Chipmunk may swap two shapes while they touch, which negates their normal and their surface velocity. Converts such
/// a vector from chipmunk's order to that of the contact, or back.
static cpVect inOrder(const cpArbiter* arbiter, cpVect vector)
{
    return shapesOf(arbiter).first == contactOf(arbiter)->getShapeA() ? vector : -vector;
}

/// Two balls already overlap when chipmunk finds their contact. From there, they would leave each other at a wrong
/// angle. So let them meet where they first touched in this step.
static void moveBackToFirstTouch(cpArbiter& arbiter)
{
    const cpShape *a = arbiter.a, *b = arbiter.b;
    if (a->klass->type != CP_CIRCLE_SHAPE || b->klass->type != CP_CIRCLE_SHAPE || arbiter.count != 1) return;
    const auto* ball = reinterpret_cast<const cpCircleShape*>(a);
    const cpVect path = (a->body->v - b->body->v) * a->space->curr_dt;   // of the first ball, as seen from the second
    cpSegmentQueryInfo touch;
    if (!cpShapeSegmentQuery(b, ball->tc - path, ball->tc, ball->r, &touch)) return;
    if (touch.alpha == 0) return;   // the game has put them into each other
    arbiter.n = -touch.normal;
    arbiter.contacts->r1 = ball->tc + arbiter.n * ball->r - a->body->p;
    arbiter.contacts->r2 = touch.point - b->body->p;
}

void PhysicsContact::report(cpSpace* space, Scene* scene)
{
    auto* handler = cpSpaceAddDefaultCollisionHandler(space);
    handler->userData = scene;
    handler->beginFunc = [](cpArbiter* arbiter, cpSpace*, void*) -> cpBool {
        auto [a, b] = shapesOf(arbiter);
        if (areKeptApart(*a, *b)) return false;
        moveBackToFirstTouch(*arbiter);
        const bool collides = collideByMask(*a, *b);   // now, because masks that listeners set apply to later contacts
        return areReported(*a, *b) ? begin(arbiter, collides) : collides;
    };
    handler->preSolveFunc = [](cpArbiter* arbiter, cpSpace*, void*) -> cpBool {
        auto [a, b] = shapesOf(arbiter);
        if (areKeptApart(*a, *b)) return false;   // a joint may have been added since the first touch
        PhysicsContact* contact = contactOf(arbiter);
        return !contact || contact->preSolve(*a->getBody()->getWorld());
    };
    handler->postSolveFunc = [](cpArbiter* arbiter, cpSpace*, void* scene) {
        PhysicsContact* contact = contactOf(arbiter);
        const bool hasSentPreSolve = contact && contact->_eventCode == EventCode::PRESOLVE;   // once in a frame
        if (hasSentPreSolve) contact->send(*static_cast<Scene*>(scene), EventCode::POSTSOLVE);
    };
    handler->separateFunc = [](cpArbiter* arbiter, cpSpace* space, void* scene) {
        const auto [a, b] = shapesOf(arbiter);
        for (const PhysicsShape* shape : {a, b})
            if (shape->getBody()) shape->getBody()->setResting(false);   // it may have lost the ground it rested on
        auto contact = RefPtr<PhysicsContact>::adopt(contactOf(arbiter));
        cpArbiterSetUserData(arbiter, nullptr);
        if (!contact || !scene) return;
        contact->_arbiter = nullptr;
        PhysicsWorld& world = *static_cast<Scene*>(scene)->getPhysicsWorld();
        world._endedContacts.push_back(std::move(contact));
        if (!SpaceLock::isOn(space)) world.reportEndedContacts();   // the game has removed or disabled one of them
    };
}

PhysicsContact::PhysicsContact(PhysicsShape* a, PhysicsShape* b)
    : EventCustom(PHYSICSCONTACT_EVENT_NAME), _shapeA(a), _shapeB(b), _bodyA(a->getBody()), _bodyB(b->getBody())
{}

bool PhysicsContact::isOver(unsigned frame) const { return _begun != frame || isGone(*_shapeA) || isGone(*_shapeB); }

bool PhysicsContact::send(const Scene& scene, EventCode phase)
{
    _eventCode = phase;
    _result = true;
    if (!scene.isSilent()) RefPtr(scene.getEventDispatcher())->dispatchEvent(this);
    return _result;
}

/// Begins a contact. If the shapes have parted so shortly before that listeners don't know it yet, their contact goes
/// on. Returns whether the shapes collide.
bool PhysicsContact::begin(cpArbiter* arbiter, bool collides)
{
    const auto [a, b] = shapesOf(arbiter);
    PhysicsWorld& world = *a->getBody()->getWorld();
    const auto isSame = [a = a, b = b](const auto& contact) {
        return (contact->_shapeA == a && contact->_shapeB == b) || (contact->_shapeA == b && contact->_shapeB == a);
    };
    const auto ended = std::ranges::find_if(world._endedContacts, isSame);
    const bool goesOn = ended != world._endedContacts.end();
    auto contact = goesOn ? *ended : RefPtr<PhysicsContact>::adopt(new PhysicsContact(a, b));
    if (goesOn) world._endedContacts.erase(ended);
    contact->retain();   // for the arbiter
    cpArbiterSetUserData(arbiter, contact.get());
    contact->_arbiter = arbiter;
    // A ball that rattles between two bumpers hits them again and again, so its contact has to end. Bodies in a heap
    // only tremble, and stay in contact.
    const bool isHit = cpvdot(arbiter->body_a->v - arbiter->body_b->v, arbiter->n) > 100;   // points a second
    if (!goesOn || !isHit) contact->_begun = world._frame;
    if (goesOn) return contact->_isAccepted;
    contact->_isAccepted = contact->send(world._scene, EventCode::BEGIN) && collides;
    for (const cpBody* body : {arbiter->body_a, arbiter->body_b})
        if (!contact->_isAccepted && exceedsSize(*body, {body->v * world._restOfFrame}))
            ownerOf(*body).getContinuousCollision().waitForGame();
    return contact->_isAccepted;
}

/// Calls the listeners in the first step of a frame. Their result and their settings apply to all steps of the frame.
bool PhysicsContact::preSolve(const PhysicsWorld& world)
{
    const bool isFirstStep = std::exchange(_solved, world._frame) != world._frame;
    if (isFirstStep) {
        send(world._scene, EventCode::PRESOLVE);
        _settings = {_arbiter->e, _arbiter->u, PhysicsContactPreSolve(_arbiter).getSurfaceVelocity()};
    } else {
        _arbiter->e = _settings.restitution;
        _arbiter->u = _settings.friction;
        PhysicsContactPreSolve(_arbiter).setSurfaceVelocity(_settings.surfaceVelocity);
    }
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
