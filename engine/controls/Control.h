#pragma once

#include "engine/scene/event/Touch.h"
#include "engine/scene/event/TouchTarget.h"
#include "engine/scene/node/Layer.h"

#include <functional>
#include <memory>

namespace cc::extension {

/// Base of the older controls, such as buttons and sliders. It follows the touches that began on it, and calls the
/// functions that were added for its events. Functions such as setThumbSprite don't show the new sprite. Instead,
/// change the picture of the current one: `slider:getThumbSprite():setTexture 'star.png'`.
class Control : public Layer, public TouchTarget {
public:
    // One bit for each event, so that a number can combine several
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
    virtual void needsLayout() {}   // called to update the parts of the control after a change

    // ---- functions that are called for events of this control. The target is only a key to remove them.
    using Action = std::function<void(Ref* sender, int event)>;
    void addTargetWithActionForControlEvents(Ref* target, Action action, int events);
    void removeTargetWithActionForControlEvents(Ref* target, int events);   // null for all targets
    virtual void sendActionsForControlEvents(int events);
    bool handlesEvents(int events) const;   // whether a function is called for one of these events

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
    // ---- a press, from the begin of a touch to its end
    virtual bool beginPress(Touch*) { return false; }   // returns whether the touch is for this control
    virtual void movePress(Touch*) {}
    virtual void endPress(Touch*) {}
    virtual void cancelPress() {}   // ends the press without changing a value

    /// Sends VALUE_CHANGED. If its handler sets the value again, the event is only sent again if the value has
    /// `changed`. Otherwise a handler that always sets the value would never end.
    void sendValueChanged(bool changed);

    static Size sizeOfBoth(const Node& a, const Node& b);   // of the smallest rectangle around both bounding boxes

    /// If a script passes null, the control keeps its part.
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
        int events;   // 0 after its removal
    };

    bool removeTouch(Touch* touch);   // returns whether the touch has pressed the control

    std::vector<std::shared_ptr<Listener>> _listeners;
    Vector<Touch*> _touches;   // touches that press the control
    bool _sendingValue = false;
};

}
