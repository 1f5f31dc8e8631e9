#pragma once

#include "engine/base/WeakPtr.h"
#include "engine/event/EventListener.h"
#include "engine/event/Touch.h"

#include <vector>

namespace cc {

/// Who gets which finger. A *claim* is who hears of it, with an end: open, ended, cancelled. A *taker* scrolls with it.
///
/// 1. Who claims a finger hears its way and its end. Who is off the stage or paused hears nothing and doesn't look
///    pressed; back on it, he goes on with the finger, or hears "cancelled" if that has left meanwhile.
/// 2. The end is judged as the player left it, before anybody hears of it: what is off by then, or lies in something
///    hidden, hears "cancelled".
/// 3. What a thing does to itself as it hears of the finger doesn't count against it: if it switches itself off it is
///    tapped; if it moves, it is dropped where it is, and nothing around it scrolls.
/// 4. What scrolls takes the tap, not the finger: the thing in it hears on, and "cancelled" at the end. It keeps the
///    tap only while the thing lies in it. Whose handlers aren't told where the finger is may be cancelled at once.
/// 5. Of what scrolls, the nearest that goes the finger's way has it. Only what scrolls loses it; sliders keep theirs.
/// 6. Nobody taps what another finger has hidden or scrolled away.
/// 7. A finger that stops a gliding list does nothing else. A cc.ScrollView that scrolls both ways is no list but a map:
///    there it taps, and two fingers don't scroll.
///
/// A thing is what has a TouchOwner. The functions of scripts have none: to them, every end is one. Widgets tell their
/// `ccui` lists of a finger before they hear of it themselves, so such a list also scrolls with one that moves itself.
class Fingers {
public:
    explicit Fingers(EventDispatcher& dispatcher) : _dispatcher(dispatcher) {}

    void dispatch(EventTouch& event);
    void cancelMissed();            // called each frame, for those who are back
    void rest(const Node& thing);   // it leaves the stage, or pauses
    static void share(const EventListener& listener, EventListener& copy);   // who hears of the same fingers

    /// For what scrolls, as it sets off with a finger. Other fingers in it tap nothing either, but may scroll it next.
    /// `teller` is the widget from which it hears of the finger. What takes it loosely may lose it to what scrolls around.
    void take(const Touch* touch, const Node& taker, const Node* teller = nullptr, bool loosely = false);
    const Node* getTaker(
        const Touch* touch, const Node& thing) const;   // null for a finger that the thing has for itself

private:
    enum class End { OPEN, ENDED, CANCELLED };
    struct Claim {
        RefPtr<EventListener> listener;
        RefPtr<Touch> touch;
        End end = End::OPEN;
        bool isDeaf = false;   // it only keeps the finger from those below
        WeakPtr<const Node> taker{};

        TouchOwner* getOwner() const;   // null for scripts, and for who listens no more
        const Node* getThing() const;   // the owner, as a node
        bool isTappedIn(const Node& taker) const;
    };
    struct Round;
    using Claims = std::vector<Claim>;

    void offer(Round& round);
    void pass(Round& round);
    void passLastWay(Touch* touch, EventTouch& event);
    void passMove(const Claim& claim, Round& round);
    void passEnd(Claims::iterator claim, Round& round);
    bool stopsListAround(const Node& thing, Touch* touch) const;
    void keepFromTakers(const EventListener& mover, const Touch* touch);
    Claims::iterator find(const EventListener& listener, const Touch* touch);
    static bool isOn(const Claim& claim);
    static bool isSeen(const Claim& claim);
    static End judge(const Claim& claim);
    template<class Condition> void cancelIf(Condition condition);

    EventDispatcher& _dispatcher;
    Claims _claims;   // the oldest first: what scrolls around a thing comes after it
};

}
