#pragma once

#include "engine/base/Ref.h"
#include "engine/physics/Chipmunk.h"

#include <vector>

namespace cc {

class PhysicsWorld;

/// Connects two bodies while it is in their world. The bodies own the joint: it is destroyed with either of them, or by
/// `destroy`. Two anchors are in the coordinates of their bodies, a single anchor is in those of the scene. Angles are
/// in radians.
class PhysicsJoint : public Ref {
public:
    ~PhysicsJoint() override;
    static void destroy(PhysicsJoint* joint);

    PhysicsBody* getBodyA() const { return _bodyA; }
    PhysicsBody* getBodyB() const { return _bodyB; }
    PhysicsWorld* getWorld() const { return _world; }
    void removeFormWorld();
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }
    bool isEnabled() const { return _enabled; }
    void setEnable(bool enable);
    bool isCollisionEnabled() const { return _collisionEnabled; }
    /// Sets whether the two bodies of the joint collide with each other. Switch this off if they overlap, such as a
    /// wheel and its car. Otherwise they push each other apart.
    void setCollisionEnable(bool enable) { _collisionEnabled = enable; }
    float getMaxForce() const { return cpConstraintGetMaxForce(main()); }
    void setMaxForce(float force);

protected:
    /// Creates a joint. `make` is a function such as cpPinJointNew: it gets the two chipmunk bodies and the values.
    /// Returns null if a body is null, or if both are the same.
    template<class T> static T* connect(PhysicsBody* a, PhysicsBody* b, auto make, auto... values);
    cpConstraint* main() const { return _constraints.front(); }
    void sync();   // adds the constraints to the space, or removes them, after a change of the joint or its bodies

    std::vector<cpConstraint*> _constraints;

private:
    friend class PhysicsBody;
    friend class PhysicsWorld;

    PhysicsBody* _bodyA = nullptr;
    PhysicsBody* _bodyB = nullptr;
    PhysicsWorld* _world = nullptr;
    bool _enabled = false, _collisionEnabled = true;
    int _tag = 0;
};

/// Sorts the joints of a space. Chipmunk corrects one joint after the other, and each correction disturbs the joints
/// before it. So motors come after pins and other joints, or a crane would sink under its load. Limits of angles come
/// last, or motors would turn bodies beyond them. Call this before a step.
void sortJoints(cpSpace& space);

/// Returns the spin of a body relative to another one, reduced if they would pass a rotary limit in the next step.
cpFloat limitSpin(const cpBody& body, const cpBody& other, cpFloat spin);

/// Connects two bodies rigidly at one point. First, it moves both bodies to that point.
class PhysicsJointFixed : public PhysicsJoint {
public:
    static PhysicsJointFixed* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr);
};

/// Connects two bodies at one point, around which they can turn.
class PhysicsJointPin : public PhysicsJoint {
public:
    static PhysicsJointPin* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr);
};

/// Keeps the distance of two anchors between two limits, like a rope. By default, the limits are 0 and the distance at
/// the time of construction.
class PhysicsJointLimit : public PhysicsJoint {
public:
    static PhysicsJointLimit* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2);
    static PhysicsJointLimit* construct(
        PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2, float min, float max);

    Vec2 getAnchr1() const { return fromChipmunk(cpSlideJointGetAnchorA(main())); }
    void setAnchr1(const Vec2& anchr) { cpSlideJointSetAnchorA(main(), toChipmunk(anchr)); }
    Vec2 getAnchr2() const { return fromChipmunk(cpSlideJointGetAnchorB(main())); }
    void setAnchr2(const Vec2& anchr) { cpSlideJointSetAnchorB(main(), toChipmunk(anchr)); }
    float getMin() const { return cpSlideJointGetMin(main()); }
    void setMin(float min) { cpSlideJointSetMin(main(), sane(min)); }
    float getMax() const { return cpSlideJointGetMax(main()); }
    void setMax(float max) { cpSlideJointSetMax(main(), sane(max)); }
};

/// Keeps two anchors at a fixed distance, like a rod. By default, it is the distance at the time of construction.
class PhysicsJointDistance : public PhysicsJoint {
public:
    static PhysicsJointDistance* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2);

    float getDistance() const { return cpPinJointGetDist(main()); }
    void setDistance(float distance) { cpPinJointSetDist(main(), sane(distance)); }
};

/// Pulls or pushes two anchors to the distance that they have at the time of construction.
class PhysicsJointSpring : public PhysicsJoint {
public:
    static PhysicsJointSpring* construct(
        PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2, float stiffness, float damping);

    Vec2 getAnchr1() const { return fromChipmunk(cpDampedSpringGetAnchorA(main())); }
    void setAnchr1(const Vec2& anchr) { cpDampedSpringSetAnchorA(main(), toChipmunk(anchr)); }
    Vec2 getAnchr2() const { return fromChipmunk(cpDampedSpringGetAnchorB(main())); }
    void setAnchr2(const Vec2& anchr) { cpDampedSpringSetAnchorB(main(), toChipmunk(anchr)); }
    float getRestLength() const { return cpDampedSpringGetRestLength(main()); }
    void setRestLength(float length) { cpDampedSpringSetRestLength(main(), sane(length)); }
    float getStiffness() const { return cpDampedSpringGetStiffness(main()); }
    void setStiffness(float stiffness) { cpDampedSpringSetStiffness(main(), sane(stiffness)); }
    float getDamping() const { return cpDampedSpringGetDamping(main()); }
    void setDamping(float damping) { cpDampedSpringSetDamping(main(), sane(damping)); }
};

/// Lets an anchor of the second body slide along a groove in the first.
class PhysicsJointGroove : public PhysicsJoint {
public:
    static PhysicsJointGroove* construct(
        PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA, const Vec2& grooveB, const Vec2& anchr2);

    Vec2 getGrooveA() const { return fromChipmunk(cpGrooveJointGetGrooveA(main())); }
    void setGrooveA(const Vec2& grooveA);
    Vec2 getGrooveB() const { return fromChipmunk(cpGrooveJointGetGrooveB(main())); }
    void setGrooveB(const Vec2& grooveB);
    Vec2 getAnchr2() const { return fromChipmunk(cpGrooveJointGetAnchorB(main())); }
    void setAnchr2(const Vec2& anchr);
};

/// Turns two bodies back to the relative angle that they have at the time of construction.
class PhysicsJointRotarySpring : public PhysicsJoint {
public:
    static PhysicsJointRotarySpring* construct(PhysicsBody* a, PhysicsBody* b, float stiffness, float damping);

    float getRestAngle() const { return cpDampedRotarySpringGetRestAngle(main()); }
    /// Clockwise, unlike the angles of a PhysicsJointRotaryLimit.
    void setRestAngle(float angle) { cpDampedRotarySpringSetRestAngle(main(), sane(angle)); }
    float getStiffness() const { return cpDampedRotarySpringGetStiffness(main()); }
    void setStiffness(float stiffness) { cpDampedRotarySpringSetStiffness(main(), saneTorque(stiffness)); }
    float getDamping() const { return cpDampedRotarySpringGetDamping(main()); }
    void setDamping(float damping) { cpDampedRotarySpringSetDamping(main(), saneTorque(damping)); }
};

/// Keeps the relative angle of two bodies between two limits. It is positive if the second body is turned
/// counter-clockwise against the first.
class PhysicsJointRotaryLimit : public PhysicsJoint {
public:
    static PhysicsJointRotaryLimit* construct(PhysicsBody* a, PhysicsBody* b, float min = 0, float max = 0);

    float getMin() const { return cpRotaryLimitJointGetMin(main()) + tolerance; }
    void setMin(float min) { cpRotaryLimitJointSetMin(main(), sane(min) - tolerance); }
    float getMax() const { return cpRotaryLimitJointGetMax(main()) - tolerance; }
    void setMax(float max) { cpRotaryLimitJointSetMax(main(), sane(max) + tolerance); }

private:
    /// Bodies can turn a little beyond a limit, because many scripts only turn a motor back when they are there.
    static constexpr double tolerance = 1e-4;
};

/// Lets two bodies turn against each other in one direction only. `ratchet` is the angle between two clicks.
class PhysicsJointRatchet : public PhysicsJoint {
public:
    static PhysicsJointRatchet* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratchet);

    float getAngle() const { return cpRatchetJointGetAngle(main()); }
    void setAngle(float angle) { cpRatchetJointSetAngle(main(), sane(angle)); }
    float getPhase() const { return cpRatchetJointGetPhase(main()); }
    void setPhase(float phase) { cpRatchetJointSetPhase(main(), sane(phase)); }
    float getRatchet() const { return cpRatchetJointGetRatchet(main()); }
    void setRatchet(float ratchet);
};

/// Keeps the ratio of the angles of two bodies constant.
class PhysicsJointGear : public PhysicsJoint {
public:
    static PhysicsJointGear* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio);

    float getPhase() const { return cpGearJointGetPhase(main()); }
    void setPhase(float phase) { cpGearJointSetPhase(main(), sane(phase)); }
    float getRatio() const { return cpGearJointGetRatio(main()); }
    void setRatio(float ratio);
};

/// Turns two bodies against each other at a constant rate, in radians per second. If it is positive, the second body
/// turns clockwise.
class PhysicsJointMotor : public PhysicsJoint {
public:
    static PhysicsJointMotor* construct(PhysicsBody* a, PhysicsBody* b, float rate);

    float getRate() const { return _rate; }
    void setRate(float rate) { _rate = sane(rate); }

private:
    float _rate = 0;
};

}
