#include "engine/scene/event/TouchArbiter.h"

#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/Touch.h"
#include "engine/scene/event/TouchTarget.h"
#include "engine/scene/node/ClippingArea.h"

#include <algorithm>

namespace cc {

namespace {

bool isLast(const EventTouch& event)
{
    return event.getEventCode() == EventTouch::EventCode::ENDED ||
           event.getEventCode() == EventTouch::EventCode::CANCELLED;
}

/// Whether a list around the target may take over the touch and scroll.
bool letsListsScroll(const TouchTarget& target, const Touch* touch)
{
    return target.isTappableBy(touch) && !target.isFollowedByScript();
}

Vec2 getWorldPosition(const Node& node) { return node.convertToWorldSpace(node.getAnchorPointInPoints()); }

}

/// One touch of an event, on its way from the topmost listener to the lowest.
struct TouchArbiter::Delivery {
    Touch* touch;
    EventTouch& event;
    bool onlyToTargets = false;   // not to scripts
    bool isSwallowed = false;     // doesn't reach the listeners behind the swallower
    RefPtr<Node> swallower{};     // the lists around this node still get the touch

    bool reaches(const EventListener& listener) const
    {
        if (onlyToTargets && !listener._target) return false;
        return !isSwallowed || (swallower && listener._target && listener._node && swallower->isWithin(listener._node));
    }
    void hasReached(const EventListenerTouchOneByOne& listener)
    {
        if (!listener._dispatcher || !(isSwallowed || listener._swallowTouches)) return;
        isSwallowed = true;
        swallower = listener._node;
    }
};

TouchTarget* TouchArbiter::Claim::getTarget() const { return listener->_dispatcher ? listener->_target : nullptr; }

const Node* TouchArbiter::Claim::getTargetNode() const { return getTarget() ? listener->_node : nullptr; }

/// Whether the touch is on a node in this list, and the list may scroll with it.
bool TouchArbiter::Claim::letsScroll(const Node& list) const
{
    const Node* node = getTargetNode();
    return node && node != &list && node->isWithin(&list) && letsListsScroll(*getTarget(), touch);
}

/// Whether the touch scrolls a list instead of tapping the node.
bool TouchArbiter::Claim::isScrolling() const
{
    const Node* list = scrollingList.get();
    return list && (isPassedOn ? list != getTargetNode() : letsScroll(*list));
}

// ---- delivery

void TouchArbiter::dispatch(EventTouch& event)
{
    const bool begins = event.getEventCode() == EventTouch::EventCode::BEGAN;
    std::array<Touch*, EventTouch::MAX_TOUCHES> touches;   // the touches that no listener has swallowed
    auto end = touches.begin();
    for (Touch* touch : event.getTouches()) {
        deliverLastMove(touch, event);
        Delivery delivery{touch, event};
        if (begins) deliverBegan(delivery);
        else deliverToClaims(delivery);
        if (event.isStopped()) return;
        if (!delivery.isSwallowed) *end++ = touch;
    }
    if (end == touches.begin()) return;
    const auto receive = [&](EventListener& listener) {
        const Touches received(touches.begin(), end);
        for (Touch* touch : received) {
            const auto claim = find(listener, touch);
            if (begins && claim == _claims.end()) _claims.push_back({&listener, touch});
            else if (isLast(event) && claim != _claims.end()) _claims.erase(claim);
        }
        static_cast<EventListenerTouchAllAtOnce&>(listener).receive(received, &event);
        return false;
    };
    _dispatcher.deliver(event, EventListenerTouchAllAtOnce::LISTENER_ID, std::ref(receive));
}

/// Asks the listeners under a new touch whether they claim it.
void TouchArbiter::deliverBegan(Delivery& delivery)
{
    Touch* const touch = delivery.touch;
    bool mayScroll = false;   // whether a list around the swallower may scroll with the touch
    const auto receive = [&](EventListener& receiver) {
        auto& listener = static_cast<EventListenerTouchOneByOne&>(receiver);
        if (!delivery.reaches(listener)) return false;
        TouchTarget* const target = listener._target;
        const Node* const node = listener._node;   // EventDispatcher::call keeps it alive
        const bool onlySwallows = target && node && target->isTouchedBy(touch) && stopsListAround(*node, touch);
        const auto claims = [&] {
            if (onlySwallows) return !delivery.isSwallowed;
            if (delivery.isSwallowed) return target->onTouchClaimedInside(touch, *delivery.swallower, mayScroll);
            return listener.receive(touch, &delivery.event);
        };
        if (!claims() || !listener._dispatcher) return false;
        if (find(listener, touch) == _claims.end()) {
            Claim& claim = _claims.emplace_back(Claim{&listener, touch, End::UNDECIDED, onlySwallows});
            if (!isUsable(claim)) claim.end = End::ENDED;   // it has disabled itself
        }
        // The handler may have paused or removed the node, when clearPressed() couldn't find this claim yet.
        if (target && !EventDispatcher::isActive(listener)) target->clearPressed(touch);
        delivery.hasReached(listener);
        mayScroll = onlySwallows || (target && letsListsScroll(*target, touch));
        return false;
    };
    _dispatcher.deliver(delivery.event, EventListenerTouchOneByOne::LISTENER_ID, std::ref(receive));
}

/// Whether the touch is on a node in a list that still scrolls by inertia.
bool TouchArbiter::stopsListAround(const Node& node, Touch* touch) const
{
    for (Node* parent = node.getParent(); parent; parent = parent->getParent()) {
        const auto [first, last] = _dispatcher._listenersOfNode.equal_range(parent);
        for (auto listener = first; listener != last; ++listener) {
            TouchTarget* target = listener->second->_target;
            if (target && target->isDecelerating() && _dispatcher.canReceiveInput(*listener->second) &&
                target->isTouchedBy(touch))
                return true;
        }
    }
    return false;
}

/// Delivers a move or the end of a touch to the listeners that have claimed it.
void TouchArbiter::deliverToClaims(Delivery& delivery)
{
    const bool ends = isLast(delivery.event);
    Claims others;   // of other touches, on nodes that are visible now
    std::ptrdiff_t remaining = 0;
    for (Claim& claim : _claims) {
        if (claim.touch == delivery.touch) {
            ++remaining;
            if (ends) claim.end = decideEnd(claim);
        } else if (ends && isVisible(claim)) {
            others.push_back(claim);
        }
    }
    const auto receive = [&](EventListener& receiver) {
        auto& listener = static_cast<EventListenerTouchOneByOne&>(receiver);
        const auto claim = find(listener, delivery.touch);
        if (claim == _claims.end()) return remaining == 0;   // after the last claim, no listener needs to be asked
        --remaining;
        if (!delivery.reaches(listener)) return remaining == 0;
        if (ends) deliverEnd(claim, delivery);
        else deliverMove(*claim, delivery);
        delivery.hasReached(listener);
        return remaining == 0;
    };
    _dispatcher.deliver(delivery.event, EventListenerTouchOneByOne::LISTENER_ID, std::ref(receive));
    for (const Claim& other : others) {
        const auto claim = find(*other.listener, other.touch);
        if (claim != _claims.end() && claim->end == End::UNDECIDED && !isVisible(*claim)) claim->end = End::CANCELLED;
    }
}

/// The end of a quick flick has a new position. Targets get it as a move first, or the flick would count as a tap.
/// Scripts don't, because some throw an object by the distance that the touch has moved at its end.
void TouchArbiter::deliverLastMove(Touch* touch, EventTouch& event)
{
    if (event.getEventCode() != EventTouch::EventCode::ENDED || touch->getDelta() == Vec2::ZERO) return;
    event.setEventCode(EventTouch::EventCode::MOVED);
    Delivery delivery{touch, event, true};
    deliverToClaims(delivery);
    event.setEventCode(EventTouch::EventCode::ENDED);
}

void TouchArbiter::deliverMove(Claim& claim, Delivery& delivery)
{
    const bool wasUsable = isUsable(claim);
    if (claim.onlySwallows) return;
    if (!wasUsable && !claim.getTarget()->isTappableBy(delivery.touch)) return;   // a disabled slider doesn't follow
    const RefPtr node(claim.getTargetNode());
    if (node) claim.position = getWorldPosition(*node);
    claim.isPassedOn = false;
    auto& listener = static_cast<EventListenerTouchOneByOne&>(*claim.listener);
    listener.receive(delivery.touch, &delivery.event);
    const auto known = find(listener, delivery.touch);
    if (known == _claims.end()) return;
    const bool isDragged = node && getWorldPosition(*node) != known->position;
    if (wasUsable && !isUsable(*known)) known->end = End::ENDED;
    if (!isDragged) return;
    known->end = End::DRAGGED;
    known->isPassedOn = false;
    keepFromLists(listener, delivery.touch);
}

void TouchArbiter::deliverEnd(Claims::iterator known, Delivery& delivery)
{
    const Claim claim = std::move(*known);
    _claims.erase(known);
    if (claim.onlySwallows) return;
    const auto code = delivery.event.getEventCode();
    if (claim.end == End::CANCELLED) delivery.event.setEventCode(EventTouch::EventCode::CANCELLED);
    static_cast<EventListenerTouchOneByOne&>(*claim.listener).receive(delivery.touch, &delivery.event);
    delivery.event.setEventCode(code);
}

// ---- taps

/// Whether a player can use the node. It may be hidden itself, since some nodes blink, but its parents may not.
bool TouchArbiter::isUsable(const Claim& claim)
{
    const Node* node = claim.getTargetNode();
    return !node || (hasVisibleParents(*node) && claim.getTarget()->acceptsTouches());
}

/// Whether neither the node nor its pressed item is hidden itself.
bool TouchArbiter::isVisible(const Claim& claim)
{
    const Node* node = claim.getTargetNode();
    if (!node || !node->isVisible()) return false;
    const Node* item = claim.getTarget()->getPressedItem();
    return !item || item->isVisible();
}

TouchArbiter::End TouchArbiter::decideEnd(const Claim& claim)
{
    if (claim.isScrolling()) return End::CANCELLED;
    if (claim.end != End::UNDECIDED) return claim.end;
    return isUsable(claim) ? End::ENDED : End::CANCELLED;
}

// ---- scrolling

/// For a node that is dragged. The lists around it have claimed the touch after the node, so their claims come later.
/// They can't be found through its parents, because the node may be in another parent by now.
void TouchArbiter::keepFromLists(const EventListener& mover, const Touch* touch)
{
    const auto losesTouch = [&](const Claim& other) {
        const TouchTarget* target = other.touch == touch ? other.getTarget() : nullptr;
        return target && target->scrolls() && &other > std::to_address(find(mover, touch));
    };
    const auto claim = find(mover, touch);
    for (const Claim& other : _claims)
        if (losesTouch(other) && other.getTargetNode() == claim->scrollingList.get()) claim->scrollingList = {};
    cancelIf(losesTouch);
}

void TouchArbiter::startScrolling(const Touch* touch, const Node& list, const Node* sender, bool isTentative)
{
    for (Claim& claim : _claims) {
        const bool letsScroll = claim.letsScroll(list);
        if (claim.touch == touch) {
            if (letsScroll || !isTentative) claim.scrollingList = &list;
            if (letsScroll && claim.getTarget()->reportsPosition()) claim.getTarget()->clearPressed(claim.touch);
        } else if (letsScroll && claim.end == End::UNDECIDED) {
            claim.end = End::CANCELLED;
        }
    }
    cancelIf([&](const Claim& claim) {
        const Node* node = claim.getTargetNode();
        if (claim.touch != touch || !node || node == &list || node == sender) return false;
        const TouchTarget& target = *claim.getTarget();
        if (claim.letsScroll(list)) return target.scrolls() || !target.reportsPosition();
        return target.scrolls() && !isTentative && list.isWithin(node);
    });
}

const Node* TouchArbiter::getScrollingList(const Touch* touch, const Node& node) const
{
    const Claim* claim = findClaim(touch, node);
    return claim ? claim->scrollingList.get() : nullptr;
}

bool TouchArbiter::isScrolling(const Touch* touch, const Node& node) const
{
    const Claim* claim = findClaim(touch, node);
    return claim && claim->isScrolling();
}

bool TouchArbiter::isDragged(const Touch* touch, const Node& node) const
{
    const Claim* claim = findClaim(touch, node);
    return claim && claim->end == End::DRAGGED;
}

void TouchArbiter::setPassedOn(const Touch* touch, const Node& node, const Vec2& before)
{
    Claim* claim = findClaim(touch, node);
    if (!claim) return;   // the touch begins or ends
    claim->isPassedOn = true;
    if (claim->position == before) claim->position = getWorldPosition(node);
    if (claim->isScrolling()) claim->getTarget()->clearPressed(claim->touch);
}

// ---- paused nodes

void TouchArbiter::clearPressed(const Node& node)
{
    const auto isItsOwn = [&](const Claim& claim) { return claim.getTargetNode() == &node && !claim.onlySwallows; };
    Claims claims;   // a copy, since handlers may be called that change _claims
    std::ranges::copy_if(_claims, std::back_inserter(claims), isItsOwn);
    for (const Claim& claim : claims)
        if (TouchTarget* target = claim.getTarget()) target->clearPressed(claim.touch);
}

void TouchArbiter::cancelMissed()
{
    if (_dispatcher.isDispatching()) return;
    cancelIf([](const Claim& claim) { return claim.touch->isOver(); });
    std::erase_if(_claims, [this](const Claim& claim) {
        return claim.touch->isOver() && (claim.onlySwallows || claim.listener->_dispatcher != &_dispatcher);
    });
}

void TouchArbiter::copyClaims(const EventListener& from, EventListener& to)
{
    if (!from._dispatcher) return;
    Claims& claims = from._dispatcher->_touchArbiter._claims;
    for (std::size_t i = 0, size = claims.size(); i < size; ++i)
        if (claims[i].listener == &from) claims.emplace_back(Claim(claims[i])).listener = &to;
}

TouchArbiter::Claims::iterator TouchArbiter::find(const EventListener& listener, const Touch* touch)
{
    return std::ranges::find_if(
        _claims, [&](const Claim& claim) { return claim.listener == &listener && claim.touch == touch; });
}

const TouchArbiter::Claim* TouchArbiter::findClaim(const Touch* touch, const Node& node) const
{
    const auto claim = std::ranges::find_if(
        _claims, [&](const Claim& claim) { return claim.touch == touch && claim.getTargetNode() == &node; });
    return claim == _claims.end() ? nullptr : &*claim;
}

/// Sends "cancelled" at once to the claims that meet the condition. Afterwards they only swallow the touch.
template<class Condition> void TouchArbiter::cancelIf(Condition condition)
{
    const auto isDue = [&](const Claim& claim) {
        return !claim.onlySwallows && _dispatcher.canReceiveInput(*claim.listener) && condition(claim);
    };
    while (true) {
        const auto found = std::ranges::find_if(_claims, isDue);
        if (found == _claims.end()) return;
        found->onlySwallows = true;
        const Claim claim = *found;
        const auto event = makeRef<EventTouch>();   // scripts may keep it
        event->setEventCode(EventTouch::EventCode::CANCELLED);
        event->addTouch(claim.touch);
        _dispatcher.sendTo(*claim.listener, *event);
        *event = EventTouch();   // the touch may be destroyed before the event is
    }
}

}
