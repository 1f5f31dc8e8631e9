#pragma once

namespace cc {

class Node;
class Touch;

/// The part of widgets, controls, menus and lists that decides what becomes of the touches they have claimed. Listeners
/// of scripts have none: they keep a touch until it ends.
class TouchOwner {
public:
    virtual bool isTouchedBy(Touch*) = 0;   // one that begins
    /// For what scrolls: it goes on by itself. Then the finger that stops it is kept from all that has an owner in it.
    virtual bool isGliding() const { return false; }
    /// Once it is switched off, or no longer seen on the stage, its touches are cancelled. What it does to itself while
    /// it hears of a touch doesn't count, if it waits for taps: a button may switch itself off first, and then sell.
    virtual bool isSwitchedOn() const { return true; }
    /// Gives its touch to what scrolls. Others want the finger's way, such as sliders.
    virtual bool waitsForTaps() const { return true; }
    /// For what scrolls: somebody in it has claimed a touch that begins, so it comes to rest. If it may take the touch
    /// away, it answers whether it follows it.
    virtual bool followTouchWithin(Touch*, const Node& /*claimant*/, bool /*mayTake*/) { return false; }

protected:
    ~TouchOwner() = default;
};

}
