#pragma once

namespace cc {

class Node;
class Touch;

/// The part of widgets, controls, menus and lists that decides what becomes of the touches they have claimed. Listeners
/// of scripts have none: to them, every end is one.
class TouchOwner {
public:
    virtual bool isTouchedBy(Touch*) = 0;   // one that begins
    /// For what scrolls: it goes on by itself. Then the finger that stops it is kept from all that has an owner in it.
    virtual bool isGliding() const { return false; }
    virtual bool isSwitchedOn() const { return true; }   // or the finger that leaves taps nothing
    /// Gives its touch to what scrolls. Others want the finger's way, such as sliders; they rest while they are off.
    virtual bool waitsForTaps() const { return true; }
    virtual const Node* getPressedItem() const { return nullptr; }   // for who has several
    /// For what scrolls: somebody in it has claimed a touch that begins, so it comes to rest. If it may take the touch
    /// away, it answers whether it follows it.
    virtual bool followTouchWithin(Touch*, const Node& /*claimant*/, bool /*mayTake*/) { return false; }

protected:
    ~TouchOwner() = default;
};

}
