#pragma once

#include "engine/physics/PhysicsContact.h"
#include "engine/scene/event/EventListener.h"

namespace cc {

/// Gets the contacts of a physics world. If onContactBegin returns false, the shapes pass through each other until they
/// have separated; if onContactPreSolve does, they pass in this frame. If several listeners get the same contact, the
/// last one decides.
class EventListenerPhysicsContact : public EventListenerCustom {
public:
    static EventListenerPhysicsContact* create() { return autoreleased<EventListenerPhysicsContact>(); }
    EventListenerPhysicsContact() { _listenerID = PHYSICSCONTACT_EVENT_NAME; }

    bool checkAvailable() const override;
    EventListenerPhysicsContact* clone() const override { return copyOf(*this); }
    /// Whether the listener gets the contacts of these shapes.
    bool hitTest(const PhysicsShape* a, const PhysicsShape* b) const { return !_filter || (a && b && _filter(*a, *b)); }

    Callback<bool(PhysicsContact&)> onContactBegin;
    Callback<bool(PhysicsContact&, PhysicsContactPreSolve&)> onContactPreSolve;
    Callback<void(PhysicsContact&, const PhysicsContactPostSolve&)> onContactPostSolve;
    Callback<void(PhysicsContact&)> onContactSeparate;

protected:
    void receive(Event* event) override;

    std::function<bool(const PhysicsShape&, const PhysicsShape&)> _filter;   // empty if it gets all contacts
};

/// Gets only the contacts between two bodies.
class EventListenerPhysicsContactWithBodies : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithBodies* create(PhysicsBody* a, PhysicsBody* b);
    EventListenerPhysicsContactWithBodies* clone() const override { return copyOf(*this); }
};

/// Gets only the contacts between two shapes.
class EventListenerPhysicsContactWithShapes : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithShapes* create(PhysicsShape* a, PhysicsShape* b);
    EventListenerPhysicsContactWithShapes* clone() const override { return copyOf(*this); }
};

/// Gets the contacts in which at least one of the two shapes belongs to a group.
class EventListenerPhysicsContactWithGroup : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithGroup* create(int group);
    EventListenerPhysicsContactWithGroup* clone() const override { return copyOf(*this); }
};

}
