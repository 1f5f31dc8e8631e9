#pragma once

#include "engine/event/Event.h"
#include "engine/physics/PhysicsShape.h"

#include <array>
#include <optional>

struct cpArbiter;
struct cpSpace;

namespace cc {

class Scene;

inline const std::string PHYSICSCONTACT_EVENT_NAME = "PhysicsContactEvent";

struct PhysicsContactData {
    static constexpr int POINT_MAX = 4;
    std::array<Vec2, POINT_MAX> points;
    int count = 0;
    Vec2 normal;
};

/// Whether two shapes stop each other, by their groups, masks and joints. Contact listeners can still prevent it.
bool collide(const PhysicsShape& a, const PhysicsShape& b);
/// Whether contact listeners are called for two shapes.
bool areReported(const PhysicsShape& a, const PhysicsShape& b);

/// Two shapes that touch: the same event in all its phases, from when they meet to when they part.
class PhysicsContact : public EventCustom {
public:
    enum class EventCode { NONE, BEGIN, PRESOLVE, POSTSOLVE, SEPARATE };

    /// Makes contacts of the collisions in a space and sends them through the dispatcher of the scene. Without a scene,
    /// nobody hears of them any more.
    static void report(cpSpace* space, Scene* scene);

    PhysicsShape* getShapeA() const { return _shapeA; }
    PhysicsShape* getShapeB() const { return _shapeB; }
    EventCode getEventCode() const { return _eventCode; }
    const PhysicsContactData* getContactData() const { return _data ? &*_data : nullptr; }
    const PhysicsContactData* getPreContactData() const { return _previousData ? &*_previousData : nullptr; }

private:
    friend class EventListenerPhysicsContact;
    PhysicsContact(PhysicsShape* a, PhysicsShape* b, cpArbiter* arbiter);
    bool send(void* sender, EventCode phase);   // which is a Scene, or null
    void generateContactData();

    RefPtr<PhysicsShape> _shapeA, _shapeB;
    cpArbiter* _arbiter;   // null once they have parted
    EventCode _eventCode = EventCode::NONE;
    bool _result = true;   // what the listeners answer: whether the two collide
    std::optional<PhysicsContactData> _data, _previousData;
};

/// How the collision of this step was reckoned. Valid only during the call that gets it.
class PhysicsContactPostSolve : public ScriptObject {
public:
    explicit PhysicsContactPostSolve(cpArbiter* arbiter) : _arbiter(arbiter) {}
    float getRestitution() const;
    float getFriction() const;
    Vec2 getSurfaceVelocity() const;

protected:
    cpArbiter* _arbiter;
};

/// The same before it is reckoned, so that a listener can still change it.
class PhysicsContactPreSolve : public PhysicsContactPostSolve {
public:
    using PhysicsContactPostSolve::PhysicsContactPostSolve;
    void setRestitution(float restitution);
    void setFriction(float friction);
    void setSurfaceVelocity(const Vec2& velocity);
    void ignore();   // until they part
};

}
