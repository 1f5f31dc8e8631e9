#include "engine/physics/PhysicsJoint.h"

#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SpaceLock.h"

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

void PhysicsJoint::setMaxForce(float force)
{
    if (!(force >= 0)) return;
    for (cpConstraint* constraint : _constraints) cpConstraintSetMaxForce(constraint, force);
}

/// Reduces the impulse of the last step, with which chipmunk begins the next one (warm starting), in joints of which
/// ropes and bridges consist. Chipmunk also corrects a part of a joint's error in each step. If the impulse didn't fade
/// faster than the error, the corrections would add energy, and an empty bridge would swing for ever.
static void fade(cpConstraint* joint, cpSpace* space)
{
    const cpFloat rest = std::pow(joint->errorBias, 2 * space->curr_dt);
    const auto reduce = [rest](auto& impulse) { impulse = impulse * rest; };
    if (cpConstraintIsPivotJoint(joint)) reduce(reinterpret_cast<cpPivotJoint*>(joint)->jAcc);
    if (cpConstraintIsPinJoint(joint)) reduce(reinterpret_cast<cpPinJoint*>(joint)->jnAcc);
    if (cpConstraintIsSlideJoint(joint)) reduce(reinterpret_cast<cpSlideJoint*>(joint)->jnAcc);
}

template<class T> T* PhysicsJoint::connect(PhysicsBody* a, PhysicsBody* b, auto make, auto... values)
{
    if (!a || !b || a == b) {
        complain("PhysicsJoint: it takes two bodies");
        return nullptr;
    }
    auto joint = makeRef<T>();
    joint->_constraints = {make(a->_body, b->_body, values...)};
    joint->main()->preSolve = fade;
    joint->_bodyA = a;
    joint->_bodyB = b;
    a->_joints.pushBack(joint);
    b->_joints.pushBack(joint);
    return joint;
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
        const bool canWork =
            space && takesPart(constraint->a, space) && takesPart(constraint->b, space) && isSolvable(constraint);
        cpSpace *old = constraint->space, *wanted = canWork ? space : nullptr;
        if (old == wanted) continue;
        if (SpaceLock::postpones(old, again)) return;
        if (old) cpSpaceRemoveConstraint(old, constraint);
        if (SpaceLock::postpones(wanted, again)) return;
        if (wanted) cpSpaceAddConstraint(wanted, constraint);
    }
    if (_bodyA) return;
    // The joint is destroyed. Its constraints may exist for longer than the bodies.
    for (cpConstraint* constraint : _constraints) constraint->a = constraint->b = nullptr;
}

void sortJoints(cpSpace& space)
{
    void **first = space.constraints->arr, **end = first + space.constraints->num;
    for (const auto isLast : {cpConstraintIsRotaryLimitJoint, cpConstraintIsSimpleMotor}) {
        const auto isEarlier = [&](const void* joint) { return !isLast(static_cast<const cpConstraint*>(joint)); };
        end = std::partition(first, end, isEarlier);
    }
}

cpFloat limitSpin(const cpBody& body, const cpBody& other, cpFloat spin)
{
    for (const cpConstraint* joint = body.constraintList; joint;) {
        const bool isFirst = joint->a == &body;
        const cpBody& partner = *(isFirst ? joint->b : joint->a);
        // Bodies that can't turn, such as the ground and a wall, are treated as the same one.
        const bool isBetween = &partner == &other || (partner.i_inv == 0 && other.i_inv == 0);
        if (isBetween && cpConstraintIsRotaryLimitJoint(joint)) {
            const cpFloat angle = joint->b->a - joint->a->a, time = joint->space->curr_dt;
            // Beyond a limit, the body turns back as fast as the limit corrects it. Otherwise the two would fight.
            const cpFloat back = 1 - std::pow(joint->errorBias, time);
            const cpFloat low = cpRotaryLimitJointGetMin(joint) - angle, high = cpRotaryLimitJointGetMax(joint) - angle;
            const cpFloat least = low / time * (low > 0 ? back : 1), most = high / time * (high < 0 ? back : 1);
            spin = isFirst ? -std::min(std::max(-spin, least), most) : std::min(std::max(spin, least), most);
        }
        joint = isFirst ? joint->next_a : joint->next_b;
    }
    return spin;
}

// ---- the kinds of joints

PhysicsJointFixed* PhysicsJointFixed::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr)
{
    const auto pinAtAnchor = [&](cpBody* bodyA, cpBody* bodyB) {
        for (PhysicsBody* body : {a, b}) body->moveTo(anchr);
        return cpPivotJointNew(bodyA, bodyB, toChipmunk(anchr));
    };
    auto* joint = connect<PhysicsJointFixed>(a, b, pinAtAnchor);
    if (!joint) return nullptr;
    joint->_constraints.push_back(cpGearJointNew(joint->main()->a, joint->main()->b, 0, 1));
    joint->setCollisionEnable(false);
    return joint;
}

PhysicsJointPin* PhysicsJointPin::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr)
{
    return connect<PhysicsJointPin>(a, b, cpPivotJointNew, toChipmunk(anchr));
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
    return connect<PhysicsJointLimit>(
        a, b, cpSlideJointNew, toChipmunk(anchr1), toChipmunk(anchr2), sane(min), sane(max));
}

PhysicsJointDistance* PhysicsJointDistance::construct(
    PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2)
{
    return connect<PhysicsJointDistance>(a, b, cpPinJointNew, toChipmunk(anchr1), toChipmunk(anchr2));
}

PhysicsJointSpring* PhysicsJointSpring::construct(
    PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2, float stiffness, float damping)
{
    return connect<PhysicsJointSpring>(a, b, cpDampedSpringNew, toChipmunk(anchr1), toChipmunk(anchr2),
        distance(a, b, anchr1, anchr2), sane(stiffness), sane(damping));
}

/// Checks and reports a value by which chipmunk divides.
static bool isDivisor(const char* what, float number)
{
    bool valid = std::isfinite(number) && number != 0;
    if (!valid) complain(StringUtils::format("PhysicsJoint: the %s can't be %g", what, number));
    return valid;
}

static bool isGroove(const Vec2& a, const Vec2& b) { return isDivisor("length of a groove", a.distance(b)); }

PhysicsJointGroove* PhysicsJointGroove::construct(
    PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA, const Vec2& grooveB, const Vec2& anchr2)
{
    if (!isGroove(grooveA, grooveB)) return nullptr;
    return connect<PhysicsJointGroove>(
        a, b, cpGrooveJointNew, toChipmunk(grooveA), toChipmunk(grooveB), toChipmunk(anchr2));
}

void PhysicsJointGroove::setGrooveA(const Vec2& grooveA)
{
    if (isGroove(grooveA, getGrooveB())) cpGrooveJointSetGrooveA(main(), toChipmunk(grooveA));
    sync();
}

void PhysicsJointGroove::setGrooveB(const Vec2& grooveB)
{
    if (isGroove(grooveB, getGrooveA())) cpGrooveJointSetGrooveB(main(), toChipmunk(grooveB));
    sync();
}

void PhysicsJointGroove::setAnchr2(const Vec2& anchr)
{
    cpGrooveJointSetAnchorB(main(), toChipmunk(anchr));
    sync();
}

PhysicsJointRotarySpring* PhysicsJointRotarySpring::construct(
    PhysicsBody* a, PhysicsBody* b, float stiffness, float damping)
{
    return connect<PhysicsJointRotarySpring>(a, b, [&](cpBody* bodyA, cpBody* bodyB) {
        const cpFloat restAngle = bodyA->a - bodyB->a;
        return cpDampedRotarySpringNew(bodyA, bodyB, restAngle, saneTorque(stiffness), saneTorque(damping));
    });
}

PhysicsJointRotaryLimit* PhysicsJointRotaryLimit::construct(PhysicsBody* a, PhysicsBody* b, float min, float max)
{
    return connect<PhysicsJointRotaryLimit>(a, b, cpRotaryLimitJointNew, sane(min) - tolerance, sane(max) + tolerance);
}

PhysicsJointRatchet* PhysicsJointRatchet::construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratchet)
{
    if (!isDivisor("angle of a ratchet", ratchet)) return nullptr;
    return connect<PhysicsJointRatchet>(a, b, cpRatchetJointNew, sane(phase), ratchet);
}

void PhysicsJointRatchet::setRatchet(float ratchet)
{
    if (isDivisor("angle of a ratchet", ratchet)) cpRatchetJointSetRatchet(main(), ratchet);
}

PhysicsJointGear* PhysicsJointGear::construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio)
{
    if (!isDivisor("ratio of a gear", ratio)) return nullptr;
    return connect<PhysicsJointGear>(a, b, cpGearJointNew, sane(phase), ratio);
}

void PhysicsJointGear::setRatio(float ratio)
{
    if (isDivisor("ratio of a gear", ratio)) cpGearJointSetRatio(main(), ratio);
}

/// Prepares a motor for the next step. If it worked against a limit, or against a crate in a claw, its impulse would
/// grow in each step. In the end, it would shoot away the crate, or the next ball that hits a flipper.
static void prepareMotor(cpConstraint* constraint, cpSpace*)
{
    auto& motor = *reinterpret_cast<cpSimpleMotor*>(constraint);
    const cpBody &a = *constraint->a, &b = *constraint->b;
    const float rate = static_cast<PhysicsJointMotor*>(constraint->userData)->getRate();
    // Search the joints of a body that can turn, because its limit may connect it with another wall than the motor.
    motor.rate = a.i_inv > 0 ? limitSpin(a, b, rate) : -limitSpin(b, a, -rate);
    const cpFloat most = 100 / (a.i_inv + b.i_inv);   // changes the spin by 100 radians/s, which lifts heavy loads
    motor.jAcc = std::clamp(motor.jAcc, -most, most);
}

PhysicsJointMotor* PhysicsJointMotor::construct(PhysicsBody* a, PhysicsBody* b, float rate)
{
    auto* joint = connect<PhysicsJointMotor>(a, b, cpSimpleMotorNew, 0);
    if (!joint) return nullptr;
    joint->setRate(rate);
    joint->main()->userData = joint;
    joint->main()->preSolve = prepareMotor;
    return joint;
}

}
