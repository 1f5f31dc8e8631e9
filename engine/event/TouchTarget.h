#pragma once

namespace cc {

class Node;
class Touch;

/// A node of the engine that touches tap, drag or scroll. Here it tells TouchArbiter what it does with them.
class TouchTarget {
public:
    virtual bool isTouchedBy(Touch*) = 0;   // a touch that begins, by its position
    virtual bool acceptsTouches() const { return true; }
    /// False for a touch whose moves the node needs itself, like a slider: no list scrolls with that one.
    virtual bool isTappableBy(const Touch*) const { return true; }
    virtual bool reportsPosition() const { return false; }           // its handlers can ask where the touch is
    virtual const Node* getPressedItem() const { return nullptr; }   // of a node with several items, like a menu
    virtual void clearPressed(Touch*) {}                             // it no longer looks pressed by this touch

    // ---- lists, and other containers that scroll
    virtual bool scrolls() const { return false; }
    virtual bool isDecelerating() const { return false; }   // still scrolls by inertia, until a touch stops it
    /// Called when a touch begins on a node in this container, which has claimed it. The container stops its inertia.
    /// If it may scroll with the touch, it returns whether it claims the touch as well.
    virtual bool onTouchClaimedInside(Touch*, const Node& /*claimant*/, bool /*mayScroll*/) { return false; }

protected:
    ~TouchTarget() = default;
};

}
