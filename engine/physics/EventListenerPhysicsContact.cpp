#include "engine/physics/EventListenerPhysicsContact.h"

#include "engine/physics/PhysicsBody.h"

#include <algorithm>

namespace cc {

bool EventListenerPhysicsContact::checkAvailable() const
{
    return onContactBegin || onContactPreSolve || onContactPostSolve || onContactSeparate;
}

void EventListenerPhysicsContact::receive(Event* event)
{
    using enum PhysicsContact::EventCode;
    auto* contact = dynamic_cast<PhysicsContact*>(event);   // scripts may send other events with this name
    if (!contact) return;
    contact->_result = true;
    if (!hitTest(contact->getShapeA(), contact->getShapeB())) return;
    const PhysicsContact::EventCode phase = contact->getEventCode();
    if (phase == BEGIN && onContactBegin) {
        contact->generateContactData();
        contact->_result = onContactBegin(*contact);
    }
    if (phase == PRESOLVE && onContactPreSolve) {
        contact->generateContactData();
        PhysicsContactPreSolve solve(contact->_arbiter);
        contact->_result = onContactPreSolve(*contact, solve);
    }
    if (phase == POSTSOLVE) onContactPostSolve(*contact, PhysicsContactPostSolve(contact->_arbiter));
    if (phase == SEPARATE) onContactSeparate(*contact);
}

/// The IDs of two objects in any order. Another object may reuse an address, but not an ID.
static std::pair<unsigned, unsigned> idsOf(const Ref* a, const Ref* b)
{
    return std::minmax({a ? a->getObjectID() : 0, b ? b->getObjectID() : 0});
}

EventListenerPhysicsContactWithBodies* EventListenerPhysicsContactWithBodies::create(PhysicsBody* a, PhysicsBody* b)
{
    if (!a || !b) return nullptr;
    auto* listener = autoreleased<EventListenerPhysicsContactWithBodies>();
    listener->_filter = [ids = idsOf(a, b)](const PhysicsShape& shapeA, const PhysicsShape& shapeB) {
        return idsOf(shapeA.getBody(), shapeB.getBody()) == ids;
    };
    return listener;
}

EventListenerPhysicsContactWithShapes* EventListenerPhysicsContactWithShapes::create(PhysicsShape* a, PhysicsShape* b)
{
    if (!a || !b) return nullptr;
    auto* listener = autoreleased<EventListenerPhysicsContactWithShapes>();
    listener->_filter = [ids = idsOf(a, b)](const PhysicsShape& shapeA, const PhysicsShape& shapeB) {
        return idsOf(&shapeA, &shapeB) == ids;
    };
    return listener;
}

EventListenerPhysicsContactWithGroup* EventListenerPhysicsContactWithGroup::create(int group)
{
    auto* listener = autoreleased<EventListenerPhysicsContactWithGroup>();
    listener->_filter = [group](const PhysicsShape& shapeA, const PhysicsShape& shapeB) {
        return shapeA.getGroup() == group || shapeB.getGroup() == group;
    };
    return listener;
}

}
