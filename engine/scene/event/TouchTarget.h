#pragma once

namespace cc {

class Node;
class Touch;

/// A node of the engine that can be tapped, dragged or scrolled. TouchArbiter calls these functions to decide what a
/// touch does.
class TouchTarget {
public:
    virtual bool isTouchedBy(Touch*) = 0;   // whether a new touch is on the node
    virtual bool acceptsTouches() const { return true; }
    /// False if the node needs the moves of this touch itself, like a slider. Then no list scrolls with the touch.
    virtual bool isTappableBy(const Touch*) const { return true; }
    /// Whether a script drags something with the touch, such as a copy of the node. Then no list scrolls either.
    virtual bool isFollowedByScript() const { return false; }
    /// Whether its handlers can ask for the position of the touch.
    virtual bool reportsPosition() const { return false; }
    virtual const Node* getPressedItem() const { return nullptr; }   // for a node with several items, such as a menu
    virtual void clearPressed(Touch*) {}   // after this, the touch doesn't make the node look pressed

    // ---- lists, and other containers that scroll
    virtual bool scrolls() const { return false; }
    virtual bool isDecelerating() const { return false; }   // still scrolls by inertia, until a touch stops it
    /// Called when a node in this container has claimed a new touch. The container stops its inertia. If `mayScroll`,
    /// it returns whether it claims the touch as well.
    virtual bool onTouchClaimedInside(Touch*, const Node& /*claimant*/, bool /*mayScroll*/) { return false; }

protected:
    ~TouchTarget() = default;
};

}
