#pragma once

#include "engine/base/WeakPtr.h"
#include "engine/event/EventListener.h"
#include "engine/event/Touch.h"

#include <vector>

namespace cc {

/// Decides which listeners get a touch, and whether it taps a button, drags a piece or scrolls a list.
///
/// When a touch begins, several listeners may claim it: that of a button, and those of the lists around the button.
/// Each of them gets the moves of the touch, and then either "ended", which is a tap, or "cancelled". These are the
/// rules for nodes of the engine (TouchTarget). For listeners of scripts, only the first rule applies.
///
/// 1. Paused nodes: While a node is paused or out of the scene, it gets no events and doesn't look pressed. When it is
///    back, it continues with the touch. If the touch has ended meanwhile, the node gets "cancelled".
/// 2. Taps: A node is tapped if it was enabled and all its parents were visible when the player lifted the finger. This
///    is decided before any listener gets the end, so a handler that closes the menu at that moment doesn't prevent the
///    tap. The node itself may be hidden, because some nodes blink.
/// 3. Nodes that change themselves: A button that disables itself in its own handler is still tapped. A node that moves
///    itself is being dragged, so no list around it scrolls. One exception: widgets pass a touch to the `ccui` lists
///    around them before they call their own handler, so such a list may scroll all the same.
/// 4. Scrolling: A touch that scrolls a list taps nothing in that list. The touched node still gets the moves. At the
///    end it gets "cancelled", or "ended" if it has left the list by then. If its handlers can't ask for the position
///    of the touch, the moves are useless to them, and it gets "cancelled" at once.
/// 5. Nested lists: Of several lists, the innermost one that can scroll in the direction of the touch does so. The
///    others lose the touch. A slider keeps its touch, and no list scrolls.
/// 6. Several touches: A node that one touch has hidden or scrolled away can't be tapped by another.
/// 7. Inertia: A touch that stops a list does nothing else. A cc.ScrollView that scrolls in both directions counts as a
///    map instead: such a touch still taps, and two touches don't scroll, because scripts may zoom with them.
class TouchArbiter {
public:
    explicit TouchArbiter(EventDispatcher& dispatcher) : _dispatcher(dispatcher) {}

    void dispatch(EventTouch& event);
    void cancelMissed();                   // called in each frame, for listeners that have missed the end of a touch
    void clearPressed(const Node& node);   // which leaves the scene or pauses
    static void copyClaims(const EventListener& from, EventListener& to);

    /// Called by a list that starts to scroll with a touch. Other touches tap nothing in it either, but may scroll it
    /// next. `sender` is the widget that passed on the touch. After a tentative start, a list around this one may still
    /// scroll instead.
    void startScrolling(const Touch* touch, const Node& list, const Node* sender = nullptr, bool isTentative = false);
    /// The list that scrolls with the touch instead of letting it tap or drag the node. Null if there is none.
    const Node* getScrollingList(const Touch* touch, const Node& node) const;

private:
    /// The event that a claim ends with.
    enum class End { UNDECIDED, ENDED, CANCELLED };
    /// A listener that gets a touch.
    struct Claim {
        RefPtr<EventListener> listener;
        RefPtr<Touch> touch;
        End end = End::UNDECIDED;
        bool onlySwallows = false;   // the listener gets no events; the touch just doesn't reach the nodes behind it
        WeakPtr<const Node> scrollingList{};

        TouchTarget* getTarget() const;      // null for scripts, and after the listener was removed
        const Node* getTargetNode() const;   // the same target
        bool isTappableIn(const Node& list) const;
    };
    struct Delivery;
    using Claims = std::vector<Claim>;

    void deliverBegan(Delivery& delivery);
    void deliverToClaims(Delivery& delivery);
    void deliverLastMove(Touch* touch, EventTouch& event);
    void deliverMove(const Claim& claim, Delivery& delivery);
    void deliverEnd(Claims::iterator claim, Delivery& delivery);
    bool stopsListAround(const Node& node, Touch* touch) const;
    void keepFromLists(const EventListener& mover, const Touch* touch);
    Claims::iterator find(const EventListener& listener, const Touch* touch);
    static bool isUsable(const Claim& claim);
    static bool isVisible(const Claim& claim);
    static End decideEnd(const Claim& claim);
    template<class Condition> void cancelIf(Condition condition);

    EventDispatcher& _dispatcher;
    Claims _claims;   // in the order in which the listeners got the touch: a list comes after the nodes in it
};

}
