#include "engine/physics/EventListenerPhysicsContact.h"

#include "engine/physics/PhysicsBody.h"

namespace cc {

EventListenerPhysicsContact* EventListenerPhysicsContact::create()
{
    return autoreleased<EventListenerPhysicsContact>();
}

bool EventListenerPhysicsContact::checkAvailable() const
{
    return onContactBegin || onContactPreSolve || onContactPostSolve || onContactSeparate;
}

void EventListenerPhysicsContact::receive(Event* event)
{
    auto* contact = dynamic_cast<PhysicsContact*>(event);   // scripts may send other events with this name
    if (!contact) return;
    bool heard = hitTest(contact->getShapeA(), contact->getShapeB());
    switch (contact->getEventCode()) {
    case PhysicsContact::EventCode::NONE: return;
    case PhysicsContact::EventCode::BEGIN:
        contact->_result = true;
        if (!heard || !onContactBegin) return;
        contact->generateContactData();
        contact->_result = onContactBegin(*contact);
        return;
    case PhysicsContact::EventCode::PRESOLVE: {
        contact->_result = true;
        if (!heard || !onContactPreSolve) return;
        contact->generateContactData();
        PhysicsContactPreSolve solve(contact->_arbiter);
        contact->_result = onContactPreSolve(*contact, solve);
        return;
    }
    case PhysicsContact::EventCode::POSTSOLVE:
        if (heard) onContactPostSolve(*contact, PhysicsContactPostSolve(contact->_arbiter));
        return;
    case PhysicsContact::EventCode::SEPARATE:
        if (heard) onContactSeparate(*contact);
        return;
    }
}

EventListenerPhysicsContactWithBodies* EventListenerPhysicsContactWithBodies::create(PhysicsBody* a, PhysicsBody* b)
{
    return cc::create<EventListenerPhysicsContactWithBodies>([&](auto& listener) {
        if (a && b) listener._bodies = {*a, *b};
        return a && b;
    });
}

bool EventListenerPhysicsContactWithBodies::hitTest(const PhysicsShape* a, const PhysicsShape* b) const
{
    return a && b && a->getBody() && b->getBody() && Pair(*a->getBody(), *b->getBody()) == _bodies;
}

EventListenerPhysicsContactWithShapes* EventListenerPhysicsContactWithShapes::create(PhysicsShape* a, PhysicsShape* b)
{
    return cc::create<EventListenerPhysicsContactWithShapes>([&](auto& listener) {
        if (a && b) listener._shapes = {*a, *b};
        return a && b;
    });
}

bool EventListenerPhysicsContactWithShapes::hitTest(const PhysicsShape* a, const PhysicsShape* b) const
{
    return a && b && Pair(*a, *b) == _shapes;
}

EventListenerPhysicsContactWithGroup* EventListenerPhysicsContactWithGroup::create(int group)
{
    return cc::create<EventListenerPhysicsContactWithGroup>([&](auto& listener) {
        listener._group = group;
        return true;
    });
}

bool EventListenerPhysicsContactWithGroup::hitTest(const PhysicsShape* a, const PhysicsShape* b) const
{
    return (a && a->getGroup() == _group) || (b && b->getGroup() == _group);
}

}
