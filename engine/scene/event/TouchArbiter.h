#pragma once

#include "engine/base/WeakPtr.h"
#include "engine/scene/event/EventListener.h"
#include "engine/scene/event/Touch.h"

#include <utility>
#include <vector>

namespace cc {

/// Decides which nodes get a touch, and whether the touch taps a button, drags a piece or scrolls a list.
///
/// A touch often begins on several nodes at once: on a button, and on the lists around it. Each of them may claim the
/// touch. It then gets the moves of the touch, and at last either "ended" or "cancelled". A button is tapped only
/// by "ended". These rules decide between the two. They apply to nodes of the engine (TouchTarget). For listeners of
/// scripts, only the first rule applies.
///
/// 1. Paused nodes: While a node is paused or removed from the scene, it gets no events and doesn't look pressed. When
///    it is back, it continues with the touch. If the touch has ended meanwhile, the node gets "cancelled".
/// 2. Taps: A node is tapped if it is enabled and all its parents are visible when the player lifts the finger. The
///    node itself may be hidden, because some nodes blink. This is decided before any handler is called for the end of
///    the touch, so a handler that closes the whole menu doesn't prevent the tap.
/// 3. Nodes that change during the touch: A button that disables itself in its own handler is still tapped. If a node
///    moves itself, it is being dragged, and no list around it scrolls. There is one exception: widgets report a touch
///    to the `ccui` lists around them before they call their own handler, so such a list may scroll nevertheless.
/// 4. Scrolling: A touch that scrolls a list doesn't tap the nodes in it. Widgets still get the moves, because their
///    handlers can ask for the position of the touch. At the end they get "cancelled", or "ended" if a handler has
///    moved them out of the list. Other nodes, such as menus, get "cancelled" as soon as the list scrolls. A
///    script may pass on the touch of a widget to a list that doesn't get it otherwise. If that list scrolls, the widget
///    gets "cancelled" as well.
/// 5. Nested lists: A touch scrolls the innermost list that can scroll in its direction, and the other lists get
///    "cancelled". If the touch began on a slider, or on a button whose script drags something with the touch, the node
///    keeps it and no list scrolls.
/// 6. Several touches: If one touch hides a node or scrolls the list around it, the other touches can't tap that node.
/// 7. Inertia: A touch on a list that still moves by inertia stops the list. It may scroll the list again, but it
///    neither taps nor drags the nodes in it. A cc.ScrollView that scrolls in both directions is an exception, because
///    games use it for maps: a touch that stops it can still tap, and two touches don't scroll it, because scripts may
///    zoom with them.
class TouchArbiter {
public:
    explicit TouchArbiter(EventDispatcher& dispatcher) : _dispatcher(dispatcher) {}

    void dispatch(EventTouch& event);
    void cancelMissed();                   // called in each frame, for listeners that have missed the end of a touch
    void clearPressed(const Node& node);   // called when the node is paused or removed from the scene
    static void copyClaims(const EventListener& from, EventListener& to);

    /// Called by a list that starts to scroll with a touch. Other touches that are on the list can't tap anything in it
    /// any more, but may scroll it next. `sender` is the widget that passed on the touch. After a tentative start, a
    /// list around this one may still scroll instead.
    void startScrolling(const Touch* touch, const Node& list, const Node* sender = nullptr, bool isTentative = false);
    /// The list that scrolls with the touch instead of letting it tap or drag the node. Null if there is none.
    const Node* getScrollingList(const Touch* touch, const Node& node) const;
    /// Whether the touch can't tap the node, because it scrolls a list.
    bool isScrolling(const Touch* touch, const Node& node) const;
    bool isDragged(const Touch* touch, const Node& node) const;   // the node has moved itself with the touch
    /// Called after a script has passed on a touch of the node to a list. The list may have moved the node from its world
    /// position `before`, but that doesn't mean that the node is being dragged.
    void setPassedOn(const Touch* touch, const Node& node, const Vec2& before);

private:
    /// The event that a claim ends with. A dragged node gets "ended".
    enum class End { UNDECIDED, ENDED, CANCELLED, DRAGGED };
    /// A listener that gets a touch.
    struct Claim {
        RefPtr<EventListener> listener;
        RefPtr<Touch> touch;
        End end = End::UNDECIDED;
        bool onlySwallows = false;   // the listener gets no events; the touch just doesn't reach the nodes behind it
        WeakPtr<const Node> scrollingList{};
        bool isPassedOn = false;   // a script has passed on the last move to a list
        Vec2 position{};           // of the node at the last move; if it moves itself in its handler, it is dragged

        TouchTarget* getTarget() const;      // null for scripts, and after the listener was removed
        const Node* getTargetNode() const;   // the target as a node
        bool letsScroll(const Node& list) const;
        bool isScrolling() const;
    };
    struct Delivery;
    using Claims = std::vector<Claim>;

    void deliverBegan(Delivery& delivery);
    void deliverToClaims(Delivery& delivery);
    void deliverLastMove(Touch* touch, EventTouch& event);
    void deliverMove(Claim& claim, Delivery& delivery);
    void deliverEnd(Claims::iterator claim, Delivery& delivery);
    bool stopsListAround(const Node& node, Touch* touch) const;
    void keepFromLists(const EventListener& mover, const Touch* touch);
    Claims::iterator find(const EventListener& listener, const Touch* touch);
    const Claim* findClaim(const Touch* touch, const Node& node) const;
    Claim* findClaim(const Touch* touch, const Node& node)
    {
        return const_cast<Claim*>(std::as_const(*this).findClaim(touch, node));
    }
    static bool isUsable(const Claim& claim);
    static bool isVisible(const Claim& claim);
    static End decideEnd(const Claim& claim);
    template<class Condition> void cancelIf(Condition condition);

    EventDispatcher& _dispatcher;
    Claims _claims;   // in the order in which the listeners got the touch: a list comes after the nodes in it
};

}
