#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

#include <vector>

struct cpBody;
struct cpConstraint;

namespace cc {

class PhysicsBody;
class PhysicsWorld;

/// Ties two bodies together from the moment it is added to their world. Its bodies own it: it dies with either of them,
/// or by `destroy`. Anchors count in the space of their body, a single anchor in that of the scene, angles in radians.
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
    void setCollisionEnable(bool enable) { _collisionEnabled = enable; }   // of its two bodies with each other
    float getMaxForce() const;
    void setMaxForce(float force);

protected:
    /// Makes the joint that these constraints form. Null when there are not two bodies.
    template<class T, class... Make> static T* connect(PhysicsBody* a, PhysicsBody* b, Make&&... make);
    static void bring(PhysicsBody& body, const Vec2& place);
    cpConstraint* main() const { return _constraints.front(); }
    void sync();   // after a change that decides whether its constraints are in the space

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

/// Holds both at one point and at one angle to each other. Moves the nodes of both to that point first.
class PhysicsJointFixed : public PhysicsJoint {
public:
    static PhysicsJointFixed* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr);
};

/// Lets both turn around one point.
class PhysicsJointPin : public PhysicsJoint {
public:
    static PhysicsJointPin* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr);
};

/// Keeps the distance of two anchors between two limits, like a rope. Without limits: no longer than it is now.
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

/// Keeps the distance of two anchors as it is now, like a rod.
class PhysicsJointDistance : public PhysicsJoint {
public:
    static PhysicsJointDistance* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2);

    float getDistance() const;
    void setDistance(float distance);
};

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

/// Turns both back to the angle that they have to each other now.
class PhysicsJointRotarySpring : public PhysicsJoint {
public:
    static PhysicsJointRotarySpring* construct(PhysicsBody* a, PhysicsBody* b, float stiffness, float damping);

    float getRestAngle() const;
    void setRestAngle(float angle);
    float getStiffness() const;
    void setStiffness(float stiffness);
    float getDamping() const;
    void setDamping(float damping);
};

/// Keeps their angle to each other between two limits.
class PhysicsJointRotaryLimit : public PhysicsJoint {
public:
    static PhysicsJointRotaryLimit* construct(PhysicsBody* a, PhysicsBody* b, float min = 0, float max = 0);

    float getMin() const;
    void setMin(float min);
    float getMax() const;
    void setMax(float max);
};

/// Lets them turn in one direction only, in clicks of an angle.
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

/// Turns one as the other turns.
class PhysicsJointGear : public PhysicsJoint {
public:
    static PhysicsJointGear* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio);

    float getPhase() const;
    void setPhase(float phase);
    float getRatio() const;
    void setRatio(float ratio);
};

/// Turns them against each other at a steady rate. A joint that limits the turn has to be added later, or gives way.
class PhysicsJointMotor : public PhysicsJoint {
public:
    static PhysicsJointMotor* construct(PhysicsBody* a, PhysicsBody* b, float rate);

    float getRate() const;
    void setRate(float rate);
};

}
