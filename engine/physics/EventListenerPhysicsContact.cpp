#include "engine/physics/EventListenerPhysicsContact.h"

#include "engine/physics/PhysicsBody.h"

#include <algorithm>

namespace cc {

EventListenerPhysicsContact* EventListenerPhysicsContact::create()
{
    return autoreleased<EventListenerPhysicsContact>();
}

bool EventListenerPhysicsContact::checkAvailable() const
{
    return onContactBegin || onContactPreSolve || onContactPostSolve || onContactSeparate;
}

EventListenerPhysicsContact::Pair EventListenerPhysicsContact::pairOf(const Ref* a, const Ref* b)
{
    return std::minmax({a ? a->getObjectID() : 0, b ? b->getObjectID() : 0});
}

void EventListenerPhysicsContact::receive(Event* event)
{
    auto* contact = dynamic_cast<PhysicsContact*>(event);   // scripts may send other events with this name
    if (!contact) return;
    contact->_result = true;
    if (!hitTest(contact->getShapeA(), contact->getShapeB())) return;
    switch (contact->getEventCode()) {
    case PhysicsContact::EventCode::NONE: return;
    case PhysicsContact::EventCode::BEGIN:
        if (!onContactBegin) return;
        contact->generateContactData();
        contact->_result = onContactBegin(*contact);
        return;
    case PhysicsContact::EventCode::PRESOLVE: {
        if (!onContactPreSolve) return;
        contact->generateContactData();
        PhysicsContactPreSolve solve(contact->_arbiter);
        contact->_result = onContactPreSolve(*contact, solve);
        return;
    }
    case PhysicsContact::EventCode::POSTSOLVE:
        return onContactPostSolve(*contact, PhysicsContactPostSolve(contact->_arbiter));
    case PhysicsContact::EventCode::SEPARATE: return onContactSeparate(*contact);
    }
}

EventListenerPhysicsContactWithBodies* EventListenerPhysicsContactWithBodies::create(PhysicsBody* a, PhysicsBody* b)
{
    if (!a || !b) return nullptr;
    auto* listener = autoreleased<EventListenerPhysicsContactWithBodies>();
    listener->_bodies = pairOf(a, b);
    return listener;
}

bool EventListenerPhysicsContactWithBodies::hitTest(const PhysicsShape* a, const PhysicsShape* b) const
{
    return a && b && pairOf(a->getBody(), b->getBody()) == _bodies;
}

EventListenerPhysicsContactWithShapes* EventListenerPhysicsContactWithShapes::create(PhysicsShape* a, PhysicsShape* b)
{
    if (!a || !b) return nullptr;
    auto* listener = autoreleased<EventListenerPhysicsContactWithShapes>();
    listener->_shapes = pairOf(a, b);
    return listener;
}

bool EventListenerPhysicsContactWithShapes::hitTest(const PhysicsShape* a, const PhysicsShape* b) const
{
    return pairOf(a, b) == _shapes;
}

EventListenerPhysicsContactWithGroup* EventListenerPhysicsContactWithGroup::create(int group)
{
    auto* listener = autoreleased<EventListenerPhysicsContactWithGroup>();
    listener->_group = group;
    return listener;
}

bool EventListenerPhysicsContactWithGroup::hitTest(const PhysicsShape* a, const PhysicsShape* b) const
{
    return (a && a->getGroup() == _group) || (b && b->getGroup() == _group);
}

}
