#include "engine/physics/PhysicsJoint.h"

#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SpaceLock.h"
#include "engine/scene/node/Node.h"

#include <algorithm>

namespace cc {

// ---- for all kinds of joints

PhysicsJoint::~PhysicsJoint()
{
    for (cpConstraint* constraint : _constraints) cpConstraintFree(constraint);
}

void PhysicsJoint::destroy(PhysicsJoint* joint)
{
    if (!joint) return;
    RefPtr keep(joint);
    joint->removeFormWorld();
    for (PhysicsBody* body : {std::exchange(joint->_bodyA, nullptr), std::exchange(joint->_bodyB, nullptr)})
        if (body) body->_joints.eraseObject(joint);
    joint->sync();
}

void PhysicsJoint::removeFormWorld()
{
    if (_world) _world->removeJoint(this, false);
}

void PhysicsJoint::setEnable(bool enable)
{
    _enabled = enable;
    sync();
}

float PhysicsJoint::getMaxForce() const { return cpConstraintGetMaxForce(main()); }

void PhysicsJoint::setMaxForce(float force)
{
    if (!(force >= 0)) return;
    for (cpConstraint* constraint : _constraints) cpConstraintSetMaxForce(constraint, force);
}

template<class T, class... Make> T* PhysicsJoint::connect(PhysicsBody* a, PhysicsBody* b, Make&&... make)
{
    if (!a || !b || a == b) {
        complain("PhysicsJoint: it takes two bodies");
        return nullptr;
    }
    auto joint = makeRef<T>();
    joint->_constraints = {make(a->_body, b->_body)...};
    joint->_bodyA = a;
    joint->_bodyB = b;
    a->_joints.pushBack(joint);
    b->_joints.pushBack(joint);
    return joint;
}

void PhysicsJoint::bring(PhysicsBody& body, const Vec2& position) { body.moveTo(position); }

/// While a motor works against a limit, the impulses of both grow. Forget them when it turns back, or a flipper that
/// has waited for long wouldn't react.
void PhysicsJoint::forgetFights()
{
    if (!_bodyA) return;
    for (const PhysicsJoint* other : _bodyA->getJoints()) {
        const bool isLimit = cpConstraintIsRotaryLimitJoint(other->main());
        if (!isLimit || (other->_bodyA != _bodyB && other->_bodyB != _bodyB)) continue;
        reinterpret_cast<cpRotaryLimitJoint*>(other->main())->jAcc = 0;
        reinterpret_cast<cpSimpleMotor*>(main())->jAcc = 0;
    }
}

/// Returns the square of the longest distance between a body and an anchor of a pivot or groove joint, otherwise 0.
static cpFloat leverSquared(const cpConstraint* constraint)
{
    auto longest = [](auto... anchors) { return std::max({cpvlengthsq(anchors)...}); };
    if (cpConstraintIsPivotJoint(constraint))
        return longest(cpPivotJointGetAnchorA(constraint), cpPivotJointGetAnchorB(constraint));
    if (!cpConstraintIsGrooveJoint(constraint)) return 0;
    return longest(
        cpGrooveJointGetGrooveA(constraint), cpGrooveJointGetGrooveB(constraint), cpGrooveJointGetAnchorB(constraint));
}

/// Whether chipmunk can solve the constraint. It would divide by zero if both bodies have infinite mass or moment, or
/// if their moment is so small compared to their mass that the mass is lost in rounding.
static bool isSolvable(const cpConstraint* constraint)
{
    const cpBody *a = constraint->a, *b = constraint->b;
    bool turns = cpConstraintIsDampedRotarySpring(constraint) || cpConstraintIsRotaryLimitJoint(constraint) ||
                 cpConstraintIsRatchetJoint(constraint) || cpConstraintIsGearJoint(constraint) ||
                 cpConstraintIsSimpleMotor(constraint);
    const cpFloat easeOfTurning = a->i_inv + b->i_inv, easeOfMoving = a->m_inv + b->m_inv;
    return turns ? easeOfTurning > 0 : easeOfMoving > 1e-14 * easeOfTurning * leverSquared(constraint);
}

/// Whether a joint can use this body. A static body can hold a joint even if it is disabled or in no world.
static bool takesPart(const cpBody* body, const cpSpace* space)
{
    return body->space == space || (!body->space && body->m_inv == 0 && body->i_inv == 0);
}

/// Adds the constraints to the space while both bodies take part, and removes them otherwise.
void PhysicsJoint::sync()
{
    const auto again = [self = RefPtr(this)] { self->sync(); };
    cpSpace* space = _world && _enabled ? _world->_space : nullptr;
    for (cpConstraint* constraint : _constraints) {
        bool wanted =
            space && takesPart(constraint->a, space) && takesPart(constraint->b, space) && isSolvable(constraint);
        cpSpace* old = cpConstraintGetSpace(constraint);
        if (old == (wanted ? space : nullptr)) continue;
        if (SpaceLock::postpones(old, again)) return;
        if (old) cpSpaceRemoveConstraint(old, constraint);
        if (wanted && SpaceLock::postpones(space, again)) return;
        if (wanted) cpSpaceAddConstraint(space, constraint);
    }
    if (_bodyA) return;
    // The joint is destroyed. Its constraints may exist for longer than the bodies.
    for (cpConstraint* constraint : _constraints) constraint->a = constraint->b = nullptr;
}

// ---- the kinds of joints

PhysicsJointFixed* PhysicsJointFixed::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr)
{
    auto pivot = [&](cpBody* bodyA, cpBody* bodyB) {
        for (PhysicsBody* body : {a, b}) bring(*body, anchr);
        return cpPivotJointNew(bodyA, bodyB, toChipmunk(anchr));
    };
    auto angle = [](cpBody* bodyA, cpBody* bodyB) { return cpGearJointNew(bodyA, bodyB, 0, 1); };
    auto* joint = connect<PhysicsJointFixed>(a, b, pivot, angle);
    if (joint) joint->setCollisionEnable(false);
    return joint;
}

PhysicsJointPin* PhysicsJointPin::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr)
{
    return connect<PhysicsJointPin>(a, b, [&](auto* a, auto* b) { return cpPivotJointNew(a, b, toChipmunk(anchr)); });
}

/// Checks and reports a value by which chipmunk divides: the length of a groove, the angle of a ratchet, or the ratio
/// of a gear.
static bool isDivisor(const char* what, float number)
{
    bool valid = std::isfinite(number) && number != 0;
    if (!valid) complain(StringUtils::format("PhysicsJoint: the %s can't be %g", what, number));
    return valid;
}

/// The present distance of two anchors.
static float distance(const PhysicsBody* a, const PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2)
{
    return a && b ? a->local2World(anchr1).distance(b->local2World(anchr2)) : 0;
}

PhysicsJointLimit* PhysicsJointLimit::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2)
{
    return construct(a, b, anchr1, anchr2, 0, distance(a, b, anchr1, anchr2));
}

PhysicsJointLimit* PhysicsJointLimit::construct(
    PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2, float min, float max)
{
    return connect<PhysicsJointLimit>(a, b, [&](auto* a, auto* b) {
        return cpSlideJointNew(a, b, toChipmunk(anchr1), toChipmunk(anchr2), sane(min), sane(max));
    });
}

Vec2 PhysicsJointLimit::getAnchr1() const { return fromChipmunk(cpSlideJointGetAnchorA(main())); }
void PhysicsJointLimit::setAnchr1(const Vec2& anchr) { cpSlideJointSetAnchorA(main(), toChipmunk(anchr)); }
Vec2 PhysicsJointLimit::getAnchr2() const { return fromChipmunk(cpSlideJointGetAnchorB(main())); }
void PhysicsJointLimit::setAnchr2(const Vec2& anchr) { cpSlideJointSetAnchorB(main(), toChipmunk(anchr)); }
float PhysicsJointLimit::getMin() const { return cpSlideJointGetMin(main()); }
void PhysicsJointLimit::setMin(float min) { cpSlideJointSetMin(main(), sane(min)); }
float PhysicsJointLimit::getMax() const { return cpSlideJointGetMax(main()); }
void PhysicsJointLimit::setMax(float max) { cpSlideJointSetMax(main(), sane(max)); }

PhysicsJointDistance* PhysicsJointDistance::construct(
    PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2)
{
    return connect<PhysicsJointDistance>(
        a, b, [&](auto* a, auto* b) { return cpPinJointNew(a, b, toChipmunk(anchr1), toChipmunk(anchr2)); });
}

float PhysicsJointDistance::getDistance() const { return cpPinJointGetDist(main()); }
void PhysicsJointDistance::setDistance(float distance) { cpPinJointSetDist(main(), sane(distance)); }

PhysicsJointSpring* PhysicsJointSpring::construct(
    PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2, float stiffness, float damping)
{
    return connect<PhysicsJointSpring>(a, b, [&, length = distance(a, b, anchr1, anchr2)](auto* a, auto* b) {
        return cpDampedSpringNew(a, b, toChipmunk(anchr1), toChipmunk(anchr2), length, sane(stiffness), sane(damping));
    });
}

Vec2 PhysicsJointSpring::getAnchr1() const { return fromChipmunk(cpDampedSpringGetAnchorA(main())); }
void PhysicsJointSpring::setAnchr1(const Vec2& anchr) { cpDampedSpringSetAnchorA(main(), toChipmunk(anchr)); }
Vec2 PhysicsJointSpring::getAnchr2() const { return fromChipmunk(cpDampedSpringGetAnchorB(main())); }
void PhysicsJointSpring::setAnchr2(const Vec2& anchr) { cpDampedSpringSetAnchorB(main(), toChipmunk(anchr)); }
float PhysicsJointSpring::getRestLength() const { return cpDampedSpringGetRestLength(main()); }
void PhysicsJointSpring::setRestLength(float length) { cpDampedSpringSetRestLength(main(), sane(length)); }
float PhysicsJointSpring::getStiffness() const { return cpDampedSpringGetStiffness(main()); }
void PhysicsJointSpring::setStiffness(float stiffness) { cpDampedSpringSetStiffness(main(), sane(stiffness)); }
float PhysicsJointSpring::getDamping() const { return cpDampedSpringGetDamping(main()); }
void PhysicsJointSpring::setDamping(float damping) { cpDampedSpringSetDamping(main(), sane(damping)); }

PhysicsJointGroove* PhysicsJointGroove::construct(
    PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA, const Vec2& grooveB, const Vec2& anchr2)
{
    if (!isDivisor("length of a groove", grooveA.distance(grooveB))) return nullptr;
    return connect<PhysicsJointGroove>(a, b, [&](auto* a, auto* b) {
        return cpGrooveJointNew(a, b, toChipmunk(grooveA), toChipmunk(grooveB), toChipmunk(anchr2));
    });
}

Vec2 PhysicsJointGroove::getGrooveA() const { return fromChipmunk(cpGrooveJointGetGrooveA(main())); }
void PhysicsJointGroove::setGrooveA(const Vec2& grooveA)
{
    if (isDivisor("length of a groove", grooveA.distance(getGrooveB())))
        cpGrooveJointSetGrooveA(main(), toChipmunk(grooveA));
    sync();
}
Vec2 PhysicsJointGroove::getGrooveB() const { return fromChipmunk(cpGrooveJointGetGrooveB(main())); }
void PhysicsJointGroove::setGrooveB(const Vec2& grooveB)
{
    if (isDivisor("length of a groove", grooveB.distance(getGrooveA())))
        cpGrooveJointSetGrooveB(main(), toChipmunk(grooveB));
    sync();
}
Vec2 PhysicsJointGroove::getAnchr2() const { return fromChipmunk(cpGrooveJointGetAnchorB(main())); }
void PhysicsJointGroove::setAnchr2(const Vec2& anchr)
{
    cpGrooveJointSetAnchorB(main(), toChipmunk(anchr));
    sync();
}

PhysicsJointRotarySpring* PhysicsJointRotarySpring::construct(
    PhysicsBody* a, PhysicsBody* b, float stiffness, float damping)
{
    return connect<PhysicsJointRotarySpring>(a, b, [&](auto* a, auto* b) {
        double restAngle = cpBodyGetAngle(a) - cpBodyGetAngle(b);
        return cpDampedRotarySpringNew(a, b, restAngle, saneTorque(stiffness), saneTorque(damping));
    });
}

float PhysicsJointRotarySpring::getRestAngle() const { return cpDampedRotarySpringGetRestAngle(main()); }
void PhysicsJointRotarySpring::setRestAngle(float angle) { cpDampedRotarySpringSetRestAngle(main(), sane(angle)); }
float PhysicsJointRotarySpring::getStiffness() const { return cpDampedRotarySpringGetStiffness(main()); }
void PhysicsJointRotarySpring::setStiffness(float stiffness)
{
    cpDampedRotarySpringSetStiffness(main(), saneTorque(stiffness));
}
float PhysicsJointRotarySpring::getDamping() const { return cpDampedRotarySpringGetDamping(main()); }
void PhysicsJointRotarySpring::setDamping(float damping)
{
    cpDampedRotarySpringSetDamping(main(), saneTorque(damping));
}

/// Solves a limit once more at the end of each step. A motor that was added later would turn through it otherwise.
static cpConstraint* solvedLast(cpConstraint* limit)
{
    limit->postSolve = [](cpConstraint* self, cpSpace* space) { self->klass->applyImpulse(self, space->curr_dt); };
    return limit;
}

PhysicsJointRotaryLimit* PhysicsJointRotaryLimit::construct(PhysicsBody* a, PhysicsBody* b, float min, float max)
{
    return connect<PhysicsJointRotaryLimit>(
        a, b, [&](auto* a, auto* b) { return solvedLast(cpRotaryLimitJointNew(a, b, sane(min), sane(max))); });
}

float PhysicsJointRotaryLimit::getMin() const { return cpRotaryLimitJointGetMin(main()); }
void PhysicsJointRotaryLimit::setMin(float min) { cpRotaryLimitJointSetMin(main(), sane(min)); }
float PhysicsJointRotaryLimit::getMax() const { return cpRotaryLimitJointGetMax(main()); }
void PhysicsJointRotaryLimit::setMax(float max) { cpRotaryLimitJointSetMax(main(), sane(max)); }

PhysicsJointRatchet* PhysicsJointRatchet::construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratchet)
{
    if (!isDivisor("angle of a ratchet", ratchet)) return nullptr;
    return connect<PhysicsJointRatchet>(
        a, b, [&](auto* a, auto* b) { return cpRatchetJointNew(a, b, sane(phase), ratchet); });
}

float PhysicsJointRatchet::getAngle() const { return cpRatchetJointGetAngle(main()); }
void PhysicsJointRatchet::setAngle(float angle) { cpRatchetJointSetAngle(main(), sane(angle)); }
float PhysicsJointRatchet::getPhase() const { return cpRatchetJointGetPhase(main()); }
void PhysicsJointRatchet::setPhase(float phase) { cpRatchetJointSetPhase(main(), sane(phase)); }
float PhysicsJointRatchet::getRatchet() const { return cpRatchetJointGetRatchet(main()); }
void PhysicsJointRatchet::setRatchet(float ratchet)
{
    if (isDivisor("angle of a ratchet", ratchet)) cpRatchetJointSetRatchet(main(), ratchet);
}

PhysicsJointGear* PhysicsJointGear::construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio)
{
    if (!isDivisor("ratio of a gear", ratio)) return nullptr;
    return connect<PhysicsJointGear>(a, b, [&](auto* a, auto* b) { return cpGearJointNew(a, b, sane(phase), ratio); });
}

float PhysicsJointGear::getPhase() const { return cpGearJointGetPhase(main()); }
void PhysicsJointGear::setPhase(float phase) { cpGearJointSetPhase(main(), sane(phase)); }
float PhysicsJointGear::getRatio() const { return cpGearJointGetRatio(main()); }
void PhysicsJointGear::setRatio(float ratio)
{
    if (isDivisor("ratio of a gear", ratio)) cpGearJointSetRatio(main(), ratio);
}

PhysicsJointMotor* PhysicsJointMotor::construct(PhysicsBody* a, PhysicsBody* b, float rate)
{
    return connect<PhysicsJointMotor>(a, b, [&](auto* a, auto* b) { return cpSimpleMotorNew(a, b, sane(rate)); });
}

float PhysicsJointMotor::getRate() const { return cpSimpleMotorGetRate(main()); }
void PhysicsJointMotor::setRate(float rate)
{
    if (rate != getRate()) forgetFights();
    cpSimpleMotorSetRate(main(), sane(rate));
}

}
