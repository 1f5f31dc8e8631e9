#pragma once

#include "engine/physics/PhysicsShape.h"
#include "engine/scene/event/Event.h"

#include <array>
#include <optional>

struct cpArbiter;
struct cpSpace;

namespace cc {

class PhysicsWorld;
class Scene;

inline const std::string PHYSICSCONTACT_EVENT_NAME = "PhysicsContactEvent";

struct PhysicsContactData {
    static constexpr int POINT_MAX = 4;
    std::array<Vec2, POINT_MAX> points;
    int count = 0;
    Vec2 normal;
};

/// Whether two shapes stop each other, by their groups, their masks and the joints between their bodies. A contact
/// listener can still let them pass.
bool collide(const PhysicsShape& a, const PhysicsShape& b);
/// Whether contact listeners are called for two shapes.
bool areReported(const PhysicsShape& a, const PhysicsShape& b);

/// A contact of two shapes. Listeners get the same object in all phases, from the first touch to the separation.
class PhysicsContact : public EventCustom {
public:
    enum class EventCode { NONE, BEGIN, PRESOLVE, POSTSOLVE, SEPARATE };

    /// Sends the contacts of a space through the event dispatcher of a scene. Null ends that.
    static void report(cpSpace* space, Scene* scene);
    /// Whether listeners can get the end of a contact whose shapes have parted. Many scripts only look once in a frame
    /// whether there is a contact, so each contact lasts until the frame after its begin.
    bool isOver(unsigned frame) const;
    /// Calls the listeners. Returns whether the shapes collide, as decided by them.
    bool send(const Scene& scene, EventCode phase);

    PhysicsShape* getShapeA() const { return _shapeA; }
    PhysicsShape* getShapeB() const { return _shapeB; }
    EventCode getEventCode() const { return _eventCode; }
    const PhysicsContactData* getContactData() const { return _data ? &*_data : nullptr; }
    const PhysicsContactData* getPreContactData() const { return _previousData ? &*_previousData : nullptr; }

private:
    friend class EventListenerPhysicsContact;
    PhysicsContact(PhysicsShape* a, PhysicsShape* b);
    static bool begin(cpArbiter* arbiter, bool collides);
    bool preSolve(const PhysicsWorld& world);
    void generateContactData();

    RefPtr<PhysicsShape> _shapeA, _shapeB;
    RefPtr<PhysicsBody> _bodyA, _bodyB;   // or shapes would lose a removed body before listeners get the separation
    cpArbiter* _arbiter = nullptr;        // null after the separation
    EventCode _eventCode = EventCode::NONE;
    bool _result = true;   // whether the two collide, as returned by the last listener
    std::optional<PhysicsContactData> _data, _previousData;

    bool _isAccepted = true;   // whether the two can collide until they part, as decided when the contact began
    struct {
        double restitution, friction;
        Vec2 surfaceVelocity;
    } _settings{};          // by the listeners, for all steps of a frame
    unsigned _begun = 0;    // the frame in which the contact began, or in which it last went on after a moment apart
    unsigned _solved = 0;   // the last frame in which listeners got the contact before it was solved
};

/// The values with which a collision was calculated. Valid only during the listener's call.
class PhysicsContactPostSolve : public ScriptObject {
public:
    explicit PhysicsContactPostSolve(cpArbiter* arbiter) : _arbiter(arbiter) {}
    float getRestitution() const;
    float getFriction() const;
    Vec2 getSurfaceVelocity() const;

protected:
    cpArbiter* _arbiter;
};

/// The values with which a collision will be calculated. Listeners can change them for this frame. Valid only during
/// the listener's call.
class PhysicsContactPreSolve : public PhysicsContactPostSolve {
public:
    using PhysicsContactPostSolve::PhysicsContactPostSolve;
    void setRestitution(float restitution);
    void setFriction(float friction);
    void setSurfaceVelocity(const Vec2& velocity);
    void ignore();   // the shapes pass through each other until they have separated
};

}
