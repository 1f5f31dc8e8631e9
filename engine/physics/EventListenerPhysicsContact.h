#pragma once

#include "engine/physics/PhysicsContact.h"
#include "engine/scene/event/EventListener.h"

namespace cc {

/// Gets the contacts of a physics world. If onContactBegin returns false, the shapes pass through each other until they
/// have separated; if onContactPreSolve does, they pass in this step. If several listeners get the same contact, the
/// last one decides.
class EventListenerPhysicsContact : public EventListenerCustom {
public:
    static EventListenerPhysicsContact* create();
    EventListenerPhysicsContact() { _listenerID = PHYSICSCONTACT_EVENT_NAME; }

    bool checkAvailable() const override;
    EventListenerPhysicsContact* clone() const override { return copyOf(*this); }
    /// Whether the listener gets the contacts of these shapes.
    virtual bool hitTest(const PhysicsShape*, const PhysicsShape*) const { return true; }

    Callback<bool(PhysicsContact&)> onContactBegin;
    Callback<bool(PhysicsContact&, PhysicsContactPreSolve&)> onContactPreSolve;
    Callback<void(PhysicsContact&, const PhysicsContactPostSolve&)> onContactPostSolve;
    Callback<void(PhysicsContact&)> onContactSeparate;

protected:
    /// The IDs of two objects in any order. Another object may reuse an address, but not an ID.
    using Pair = std::pair<unsigned, unsigned>;
    static Pair pairOf(const Ref* a, const Ref* b);
    void receive(Event* event) override;
};

/// Gets only the contacts between two bodies.
class EventListenerPhysicsContactWithBodies : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithBodies* create(PhysicsBody* a, PhysicsBody* b);
    EventListenerPhysicsContactWithBodies* clone() const override { return copyOf(*this); }
    bool hitTest(const PhysicsShape* a, const PhysicsShape* b) const override;

private:
    Pair _bodies;
};

/// Gets only the contacts between two shapes.
class EventListenerPhysicsContactWithShapes : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithShapes* create(PhysicsShape* a, PhysicsShape* b);
    EventListenerPhysicsContactWithShapes* clone() const override { return copyOf(*this); }
    bool hitTest(const PhysicsShape* a, const PhysicsShape* b) const override;

private:
    Pair _shapes;
};

/// Gets the contacts in which at least one of the two shapes belongs to a group.
class EventListenerPhysicsContactWithGroup : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithGroup* create(int group);
    EventListenerPhysicsContactWithGroup* clone() const override { return copyOf(*this); }
    bool hitTest(const PhysicsShape* a, const PhysicsShape* b) const override;

private:
    int _group = 0;
};

}
