#pragma once

#include "engine/2d/node/Layer.h"
#include "engine/event/Touch.h"
#include "engine/event/TouchTarget.h"

#include <functional>
#include <memory>

namespace cc::extension {

/// Base of what a finger works, such as buttons and sliders. It follows the fingers that went down on it, and
/// tells others what happens.
class Control : public Layer, public TouchTarget {
public:
    // One bit each: a number may name several.
    enum EventType : int {
        TOUCH_DOWN = 1,
        DRAG_INSIDE = 2,
        DRAG_OUTSIDE = 4,
        DRAG_ENTER = 8,
        DRAG_EXIT = 16,
        TOUCH_UP_INSIDE = 32,
        TOUCH_UP_OUTSIDE = 64,
        TOUCH_CANCEL = 128,
        VALUE_CHANGED = 256
    };
    enum class State { NORMAL = 1, HIGHLIGHTED = 2, DISABLED = 4, SELECTED = 8 };

    static Control* create() { return createWithInit<Control>(); }
    bool init() override;

    virtual void setEnabled(bool enabled);
    virtual bool isEnabled() const { return _enabled; }
    virtual void setSelected(bool selected);
    virtual bool isSelected() const { return _selected; }
    virtual void setHighlighted(bool highlighted);
    virtual bool isHighlighted() const { return _highlighted; }
    virtual State getState() const { return _state; }
    virtual void needsLayout() {}   // something that it shows has changed

    // ---- who hears of its events; the target is only a key for removal
    using Action = std::function<void(Ref* sender, int event)>;
    void addTargetWithActionForControlEvents(Ref* target, Action action, int events);
    void removeTargetWithActionForControlEvents(Ref* target, int events);   // null for all targets
    virtual void sendActionsForControlEvents(int events);

    // ---- touches
    virtual bool isTouchInside(Touch* touch);
    virtual Vec2 getTouchLocation(Touch* touch) { return convertTouchToNodeSpace(touch); }
    bool hasVisibleParents() const;
    bool isPushed() const { return _running && !_touches.empty(); }
    bool acceptsTouches() const override { return _enabled; }
    bool isTappableBy(const Touch*) const override { return false; }
    bool isTouchedBy(Touch* touch) override;
    void clearPressed(Touch*) override { cancelPress(); }
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

protected:
    bool isPressedBy(const Touch* touch) const { return std::ranges::count(_touches, touch); }
    // A press, from the first contact until the finger leaves.
    virtual bool beginPress(Touch*) { return false; }   // answers whether the touch is for this control
    virtual void movePress(Touch*) {}
    virtual void endPress(Touch*) {}
    virtual void cancelPress() {}   // it ends without effect

    /// A handler may set the value again. That is told only if it has changed, so that the two don't call each other forever.
    void sendValueChanged(bool changed);

    static Size sizeOfBoth(const Node& a, const Node& b);   // of the box around their bounding boxes

    /// Scripts may set a part to nothing: then the control keeps the one that it has.
    template<class T> static void replace(RefPtr<T>& part, T* newPart)
    {
        if (newPart) part = newPart;
    }

    bool _enabled = false, _selected = false, _highlighted = false;
    bool _opacityModifyRGB = false;
    State _state = State::NORMAL;

private:
    struct Listener {
        Ref* target;
        Action action;
        int events;   // none after its removal
    };

    bool letGo(Touch* touch);   // answers whether it has pressed the control

    std::vector<std::shared_ptr<Listener>> _listeners;
    Vector<Touch*> _touches;   // those that press it
    bool _sendingValue = false;
};

}
