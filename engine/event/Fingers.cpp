#include "engine/event/Fingers.h"

#include "engine/2d/drawing/ClippingArea.h"
#include "engine/event/EventDispatcher.h"
#include "engine/event/Touch.h"
#include "engine/event/TouchOwner.h"

#include <algorithm>

namespace cc {

namespace {

bool isLast(const EventTouch& event)
{
    return event.getEventCode() == EventTouch::EventCode::ENDED ||
           event.getEventCode() == EventTouch::EventCode::CANCELLED;
}

Vec2 getPlace(const Node& node) { return node.convertToWorldSpace(node.getAnchorPointInPoints()); }

}

/// One finger in one event, on its way from the topmost listener to the lowest.
struct Fingers::Round {
    Touch* touch;
    EventTouch& event;
    bool isForThings = false;   // not for scripts
    bool isKept = false;        // from those below
    RefPtr<Node> keeper{};      // but not from what scrolls around him

    bool reaches(const EventListener& listener) const
    {
        if (isForThings && !listener._owner) return false;
        return !isKept || (keeper && listener._owner && listener._node && keeper->isWithin(listener._node));
    }
    void hasReached(const EventListenerTouchOneByOne& listener)
    {
        if (!listener._dispatcher || !(isKept || listener._swallowTouches)) return;
        isKept = true;
        keeper = listener._node;
    }
};

TouchOwner* Fingers::Claim::getOwner() const { return listener->_dispatcher ? listener->_owner : nullptr; }

const Node* Fingers::Claim::getThing() const { return getOwner() ? listener->_node : nullptr; }

/// Whether it waits for a tap on something that lies in the other.
bool Fingers::Claim::isTappedIn(const Node& taker) const
{
    const Node* thing = getThing();
    return thing && thing != &taker && thing->isWithin(&taker) && getOwner()->waitsForTaps(touch);
}

// ---- an event

void Fingers::dispatch(EventTouch& event)
{
    const bool begins = event.getEventCode() == EventTouch::EventCode::BEGAN;
    std::array<Touch*, EventTouch::MAX_TOUCHES> touches;   // that nobody keeps from those below
    auto end = touches.begin();
    for (Touch* touch : event.getTouches()) {
        passLastWay(touch, event);
        Round round{touch, event};
        if (begins) offer(round);
        else pass(round);
        if (event.isStopped()) return;
        if (!round.isKept) *end++ = touch;
    }
    if (end == touches.begin()) return;
    const auto receive = [&](EventListener& listener) {
        const Touches heard(touches.begin(), end);
        for (Touch* touch : heard) {
            const auto claim = find(listener, touch);
            if (begins && claim == _claims.end()) _claims.push_back({&listener, touch});
            else if (isLast(event) && claim != _claims.end()) _claims.erase(claim);
        }
        static_cast<EventListenerTouchAllAtOnce&>(listener).receive(heard, &event);
        return false;
    };
    _dispatcher.deliver(event, EventListenerTouchAllAtOnce::LISTENER_ID, std::ref(receive));
}

/// Looks for who claims a finger that comes down.
void Fingers::offer(Round& round)
{
    Touch* const touch = round.touch;
    bool waitsForTap = false;   // who keeps it
    const auto receive = [&](EventListener& receiver) {
        auto& listener = static_cast<EventListenerTouchOneByOne&>(receiver);
        if (!round.reaches(listener)) return false;
        TouchOwner* const owner = listener._owner;
        const Node* const node = listener._node;   // kept by who calls this
        const bool isDeaf = owner && node && owner->isTouchedBy(touch) && stopsListAround(*node, touch);
        const auto claims = [&] {
            if (isDeaf) return !round.isKept;
            if (round.isKept) return owner->followTouchWithin(touch, *round.keeper, waitsForTap);
            return listener.receive(touch, &round.event);
        };
        if (!claims() || !listener._dispatcher) return false;
        if (find(listener, touch) == _claims.end()) {
            Claim& claim = _claims.emplace_back(Claim{&listener, touch, End::OPEN, isDeaf});
            if (!isOn(claim)) claim.end = End::ENDED;   // it has switched itself off
        }
        // Its own handler may have paused it or taken it out of the scene, before `rest` could know of this touch.
        if (owner && !EventDispatcher::hears(listener)) owner->unpress(touch);
        round.hasReached(listener);
        waitsForTap = isDeaf || (owner && owner->waitsForTaps(touch));
        return false;
    };
    _dispatcher.deliver(round.event, EventListenerTouchOneByOne::LISTENER_ID, std::ref(receive));
}

bool Fingers::stopsListAround(const Node& thing, Touch* touch) const
{
    for (Node* above = thing.getParent(); above; above = above->getParent()) {
        const auto [first, last] = _dispatcher._listenersOfNode.equal_range(above);
        for (auto listener = first; listener != last; ++listener) {
            TouchOwner* owner = listener->second->_owner;
            if (owner && owner->isGliding() && _dispatcher.canHear(*listener->second) && owner->isTouchedBy(touch))
                return true;
        }
    }
    return false;
}

/// Tells those who have claimed a finger what becomes of it.
void Fingers::pass(Round& round)
{
    const bool ends = isLast(round.event);
    Claims others;   // that a player sees now
    std::ptrdiff_t waiting = 0;
    for (Claim& claim : _claims) {
        if (claim.touch == round.touch) {
            ++waiting;
            if (ends) claim.end = judge(claim);
        } else if (ends && isSeen(claim)) {
            others.push_back(claim);
        }
    }
    const auto receive = [&](EventListener& receiver) {
        auto& listener = static_cast<EventListenerTouchOneByOne&>(receiver);
        const auto claim = find(listener, round.touch);
        if (claim == _claims.end()) return waiting == 0;   // behind the last one, nobody needs to be asked
        --waiting;
        if (!round.reaches(listener)) return waiting == 0;
        if (ends) passEnd(claim, round);
        else passMove(*claim, round);
        round.hasReached(listener);
        return waiting == 0;
    };
    _dispatcher.deliver(round.event, EventListenerTouchOneByOne::LISTENER_ID, std::ref(receive));
    for (const Claim& other : others) {
        const auto claim = find(*other.listener, other.touch);
        if (claim != _claims.end() && claim->end == End::OPEN && !isSeen(*claim)) claim->end = End::CANCELLED;
    }
}

/// A quick flick is no tap, so things hear of its way as a move first. Scripts throw what it held by the way of its end.
void Fingers::passLastWay(Touch* touch, EventTouch& event)
{
    if (event.getEventCode() != EventTouch::EventCode::ENDED || touch->getDelta() == Vec2::ZERO) return;
    event.setEventCode(EventTouch::EventCode::MOVED);
    Round round{touch, event, true};
    pass(round);
    event.setEventCode(EventTouch::EventCode::ENDED);
}

void Fingers::passMove(const Claim& claim, Round& round)
{
    const bool wasOn = isOn(claim);
    if (claim.isDeaf || (!wasOn && !claim.getOwner()->waitsForTaps(round.touch)))
        return;   // a slider rests while it is off
    const RefPtr thing(claim.getThing());
    const Vec2 place = thing ? getPlace(*thing) : Vec2::ZERO;
    auto& listener = static_cast<EventListenerTouchOneByOne&>(*claim.listener);
    listener.receive(round.touch, &round.event);
    const auto known = find(listener, round.touch);
    if (known == _claims.end()) return;
    const bool moves = thing && getPlace(*thing) != place;
    if (moves || (wasOn && !isOn(*known))) known->end = End::ENDED;
    if (moves) keepFromTakers(listener, round.touch);
}

void Fingers::passEnd(Claims::iterator known, Round& round)
{
    const Claim claim = std::move(*known);
    _claims.erase(known);
    if (claim.isDeaf) return;
    const auto code = round.event.getEventCode();
    if (claim.end == End::CANCELLED) round.event.setEventCode(EventTouch::EventCode::CANCELLED);
    static_cast<EventListenerTouchOneByOne&>(*claim.listener).receive(round.touch, &round.event);
    round.event.setEventCode(code);
}

// ---- how it ends

/// Whether a player can reach it now. What hides only itself may be blinking.
bool Fingers::isOn(const Claim& claim)
{
    const Node* thing = claim.getThing();
    return !thing || (hasVisibleParents(*thing) && claim.getOwner()->isSwitchedOn());
}

/// Whether it doesn't hide itself.
bool Fingers::isSeen(const Claim& claim)
{
    const Node* thing = claim.getThing();
    if (!thing || !thing->isVisible()) return false;
    const Node* item = claim.getOwner()->getPressedItem();
    return !item || item->isVisible();
}

Fingers::End Fingers::judge(const Claim& claim)
{
    const Node* taker = claim.taker.get();
    if (taker && claim.isTappedIn(*taker)) return End::CANCELLED;
    if (claim.end != End::OPEN) return claim.end;
    return isOn(claim) ? End::ENDED : End::CANCELLED;
}

/// For what moves itself with the finger. What scrolls around the place where that came down has claimed it later; the
/// thing may lie elsewhere by now, in front of everything.
void Fingers::keepFromTakers(const EventListener& mover, const Touch* touch)
{
    const auto losesIt = [&](const Claim& other) {
        const TouchOwner* owner = other.touch == touch ? other.getOwner() : nullptr;
        return owner && owner->scrolls() && &other > std::to_address(find(mover, touch));
    };
    const auto claim = find(mover, touch);
    for (const Claim& other : _claims)
        if (losesIt(other) && other.getThing() == claim->taker.get()) claim->taker = {};
    cancelIf(losesIt);
}

void Fingers::take(const Touch* touch, const Node& taker, const Node* teller, bool loosely)
{
    const auto isHeld = [=](const Claim& claim) { return claim.touch == touch; };
    for (Claim& claim : _claims) {
        const bool isTapped = claim.isTappedIn(taker);
        if (isHeld(claim) && (isTapped || !loosely)) claim.taker = &taker;
        if (isHeld(claim) && isTapped && claim.getOwner()->tellsPlace()) claim.getOwner()->unpress(claim.touch);
        if (!isHeld(claim) && isTapped && claim.end == End::OPEN) claim.end = End::CANCELLED;
    }
    cancelIf([&](const Claim& claim) {
        const Node* thing = claim.getThing();
        if (!isHeld(claim) || !thing || thing == &taker || thing == teller) return false;
        const TouchOwner& owner = *claim.getOwner();
        if (claim.isTappedIn(taker)) return owner.scrolls() || !owner.tellsPlace();
        return owner.scrolls() && !loosely && taker.isWithin(thing);
    });
}

const Node* Fingers::getTaker(const Touch* touch, const Node& thing) const
{
    const auto claim = std::ranges::find_if(
        _claims, [&](const Claim& claim) { return claim.touch == touch && claim.getThing() == &thing; });
    return claim == _claims.end() ? nullptr : claim->taker.get();
}

// ---- those who are away

void Fingers::rest(const Node& thing)
{
    const auto isItsOwn = [&](const Claim& claim) { return claim.getThing() == &thing && !claim.isDeaf; };
    Claims resting;   // a copy, since handlers may hear of it
    std::ranges::copy_if(_claims, std::back_inserter(resting), isItsOwn);
    for (const Claim& claim : resting)
        if (TouchOwner* owner = claim.getOwner()) owner->unpress(claim.touch);
}

void Fingers::cancelMissed()
{
    if (_dispatcher.isDispatching()) return;
    cancelIf([](const Claim& claim) { return claim.touch->isOver(); });
    std::erase_if(_claims, [this](const Claim& claim) {
        return claim.touch->isOver() && (claim.isDeaf || claim.listener->_dispatcher != &_dispatcher);
    });
}

void Fingers::share(const EventListener& listener, EventListener& copy)
{
    if (!listener._dispatcher) return;
    Claims& claims = listener._dispatcher->_fingers._claims;
    for (std::size_t i = 0, size = claims.size(); i < size; ++i)
        if (claims[i].listener == &listener) claims.emplace_back(Claim(claims[i])).listener = &copy;
}

Fingers::Claims::iterator Fingers::find(const EventListener& listener, const Touch* touch)
{
    return std::ranges::find_if(
        _claims, [&](const Claim& claim) { return claim.listener == &listener && claim.touch == touch; });
}

/// Tells them at once, and nothing more.
template<class Condition> void Fingers::cancelIf(Condition condition)
{
    const auto isDue = [&](const Claim& claim) {
        return !claim.isDeaf && _dispatcher.canHear(*claim.listener) && condition(claim);
    };
    for (auto found = _claims.begin(); (found = std::ranges::find_if(_claims, isDue)) != _claims.end();) {
        found->isDeaf = true;
        const Claim claim = *found;
        const auto event = makeRef<EventTouch>();   // scripts may keep it
        event->setEventCode(EventTouch::EventCode::CANCELLED);
        event->addTouch(claim.touch);
        _dispatcher.tell(*claim.listener, *event);
        *event = EventTouch();   // the touch may be gone before it is
    }
}

}
