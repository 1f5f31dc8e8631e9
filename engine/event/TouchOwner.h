#pragma once

namespace cc {

class Node;
class Touch;

/// What widgets, controls, menus and lists tell of themselves, so that Fingers can judge what becomes of a touch.
class TouchOwner {
public:
    virtual bool isTouchedBy(Touch*) = 0;   // one that begins
    virtual bool isSwitchedOn() const { return true; }
    virtual bool waitsForTaps(const Touch*) const { return true; }   // others want the finger's way, such as sliders
    virtual bool tellsPlace() const { return false; }                // its handlers know where the finger is
    virtual const Node* getPressedItem() const { return nullptr; }   // for who has several
    virtual void unpress(Touch*) {}                                  // looks pressed by it no longer

    // ---- for what scrolls
    virtual bool scrolls() const { return false; }
    virtual bool isGliding() const { return false; }   // by itself, so that a finger stops it
    /// Somebody in it has claimed a touch that begins, so it comes to rest. If it may take the touch away, it answers
    /// whether it claims it, too.
    virtual bool followTouchWithin(Touch*, const Node& /*claimant*/, bool /*mayTake*/) { return false; }

protected:
    ~TouchOwner() = default;
};

}
