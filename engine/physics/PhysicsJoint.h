#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

#include <vector>

struct cpBody;
struct cpConstraint;

namespace cc {

class PhysicsBody;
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
    float getMaxForce() const;
    void setMaxForce(float force);

protected:
    /// Creates a joint from one or more constraints. Each `make` function gets the two chipmunk bodies and returns a
    /// constraint. Returns null if a body is null, or if both are the same.
    template<class T, class... Make> static T* connect(PhysicsBody* a, PhysicsBody* b, Make&&... make);
    static void bring(PhysicsBody& body, const Vec2& position);
    cpConstraint* main() const { return _constraints.front(); }
    void forgetFights();
    void sync();   // adds the constraints to the space, or removes them, after a change of the joint or its bodies

private:
    friend class PhysicsBody;
    friend class PhysicsDebugDraw;
    friend class PhysicsWorld;

    std::vector<cpConstraint*> _constraints;
    PhysicsBody* _bodyA = nullptr;
    PhysicsBody* _bodyB = nullptr;
    PhysicsWorld* _world = nullptr;
    bool _enabled = false, _collisionEnabled = true;
    int _tag = 0;
};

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

    Vec2 getAnchr1() const;
    void setAnchr1(const Vec2& anchr);
    Vec2 getAnchr2() const;
    void setAnchr2(const Vec2& anchr);
    float getMin() const;
    void setMin(float min);
    float getMax() const;
    void setMax(float max);
};

/// Keeps two anchors at a fixed distance, like a rod. By default, it is the distance at the time of construction.
class PhysicsJointDistance : public PhysicsJoint {
public:
    static PhysicsJointDistance* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2);

    float getDistance() const;
    void setDistance(float distance);
};

/// Pulls or pushes two anchors to the distance that they have at the time of construction.
class PhysicsJointSpring : public PhysicsJoint {
public:
    static PhysicsJointSpring* construct(
        PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2, float stiffness, float damping);

    Vec2 getAnchr1() const;
    void setAnchr1(const Vec2& anchr);
    Vec2 getAnchr2() const;
    void setAnchr2(const Vec2& anchr);
    float getRestLength() const;
    void setRestLength(float length);
    float getStiffness() const;
    void setStiffness(float stiffness);
    float getDamping() const;
    void setDamping(float damping);
};

/// Lets an anchor of the second body slide along a groove in the first.
class PhysicsJointGroove : public PhysicsJoint {
public:
    static PhysicsJointGroove* construct(
        PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA, const Vec2& grooveB, const Vec2& anchr2);

    Vec2 getGrooveA() const;
    void setGrooveA(const Vec2& grooveA);
    Vec2 getGrooveB() const;
    void setGrooveB(const Vec2& grooveB);
    Vec2 getAnchr2() const;
    void setAnchr2(const Vec2& anchr);
};

/// Turns two bodies back to the relative angle that they have at the time of construction.
class PhysicsJointRotarySpring : public PhysicsJoint {
public:
    static PhysicsJointRotarySpring* construct(PhysicsBody* a, PhysicsBody* b, float stiffness, float damping);

    float getRestAngle() const;
    void setRestAngle(float angle);   // clockwise, unlike the angles of a PhysicsJointRotaryLimit
    float getStiffness() const;
    void setStiffness(float stiffness);
    float getDamping() const;
    void setDamping(float damping);
};

/// Keeps the relative angle of two bodies between two limits. It is positive if the second body is turned
/// counter-clockwise against the first.
class PhysicsJointRotaryLimit : public PhysicsJoint {
public:
    static PhysicsJointRotaryLimit* construct(PhysicsBody* a, PhysicsBody* b, float min = 0, float max = 0);

    float getMin() const;
    void setMin(float min);
    float getMax() const;
    void setMax(float max);
};

/// Lets two bodies turn against each other in one direction only. `ratchet` is the angle between two clicks.
class PhysicsJointRatchet : public PhysicsJoint {
public:
    static PhysicsJointRatchet* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratchet);

    float getAngle() const;
    void setAngle(float angle);
    float getPhase() const;
    void setPhase(float phase);
    float getRatchet() const;
    void setRatchet(float ratchet);
};

/// Keeps the ratio of the angles of two bodies constant.
class PhysicsJointGear : public PhysicsJoint {
public:
    static PhysicsJointGear* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio);

    float getPhase() const;
    void setPhase(float phase);
    float getRatio() const;
    void setRatio(float ratio);
};

/// Turns two bodies against each other at a constant rate, in radians per second. If it is positive, the second body
/// turns clockwise. Add joints that limit the angle after the motor, or it overpowers them.
class PhysicsJointMotor : public PhysicsJoint {
public:
    static PhysicsJointMotor* construct(PhysicsBody* a, PhysicsBody* b, float rate);

    float getRate() const;
    void setRate(float rate);
};

}
