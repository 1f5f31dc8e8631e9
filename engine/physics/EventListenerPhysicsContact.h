#pragma once

#include "engine/event/EventListener.h"
#include "engine/physics/PhysicsContact.h"

namespace cc {

/// Hears of contacts. A false answer to the first two calls lets the shapes pass: until they part, or for this step.
/// Where several listeners hear of one contact, the last answer counts.
class EventListenerPhysicsContact : public EventListenerCustom {
public:
    static EventListenerPhysicsContact* create();
    EventListenerPhysicsContact() { _listenerID = PHYSICSCONTACT_EVENT_NAME; }

    bool checkAvailable() const override;
    EventListenerPhysicsContact* clone() const override { return copyOf(*this); }
    virtual bool hitTest(const PhysicsShape*, const PhysicsShape*) const { return true; }   // whether they matter to it

    std::function<bool(PhysicsContact&)> onContactBegin;
    std::function<bool(PhysicsContact&, PhysicsContactPreSolve&)> onContactPreSolve;
    std::function<void(PhysicsContact&, const PhysicsContactPostSolve&)> onContactPostSolve;
    std::function<void(PhysicsContact&)> onContactSeparate;

protected:
    /// Two objects, in either order. Their numbers stand for them: an address may be used again.
    class Pair {
    public:
        Pair() = default;
        Pair(const Ref& a, const Ref& b) : _a(a.getObjectID()), _b(b.getObjectID()) {}
        bool operator==(const Pair& other) const
        {
            return (_a == other._a && _b == other._b) || (_a == other._b && _b == other._a);
        }

    private:
        unsigned _a = 0, _b = 0;
    };
    void receive(Event* event) override;
};

class EventListenerPhysicsContactWithBodies : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithBodies* create(PhysicsBody* a, PhysicsBody* b);
    EventListenerPhysicsContactWithBodies* clone() const override { return copyOf(*this); }
    bool hitTest(const PhysicsShape* a, const PhysicsShape* b) const override;

private:
    Pair _bodies;
};

class EventListenerPhysicsContactWithShapes : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithShapes* create(PhysicsShape* a, PhysicsShape* b);
    EventListenerPhysicsContactWithShapes* clone() const override { return copyOf(*this); }
    bool hitTest(const PhysicsShape* a, const PhysicsShape* b) const override;

private:
    Pair _shapes;
};

/// One of the two shapes in the group is enough.
class EventListenerPhysicsContactWithGroup : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithGroup* create(int group);
    EventListenerPhysicsContactWithGroup* clone() const override { return copyOf(*this); }
    bool hitTest(const PhysicsShape* a, const PhysicsShape* b) const override;

private:
    int _group = 0;
};

}
