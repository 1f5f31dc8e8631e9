#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/event/Event.h"

namespace cc {

class EventDispatcher;
class TouchTarget;

/// Receives events of one kind. The dispatcher delivers to it while it is registered, enabled and not paused.
class EventListener : public Ref {
public:
    enum class Type { UNKNOWN, TOUCH_ONE_BY_ONE, TOUCH_ALL_AT_ONCE, KEYBOARD, MOUSE, ACCELERATION, CUSTOM = 7 };

    virtual bool checkAvailable() const = 0;    // false without callbacks; then the dispatcher refuses it
    virtual EventListener* clone() const = 0;   // with the same callbacks, not yet registered

    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }
    void stopListening();   // removes it from its dispatcher

protected:
    friend class EventDispatcher;
    friend class TouchArbiter;

    EventListener(Type type, std::string listenerID) : _type(type), _listenerID(std::move(listenerID)) {}
    EventListener(const EventListener& other) : EventListener(other._type, other._listenerID) {}
    template<class T> static T* copyOf(const T& listener)   // for clone()
    {
        auto* copy = new T(listener);
        copy->autorelease();
        return copy;
    }
    virtual void receive(Event*) {}

    Type _type;
    std::string _listenerID;          // decides which events it gets
    TouchTarget* _target = nullptr;   // null for scripts; exists as long as the listener is registered

private:
    bool _enabled = true;

    // Set by the dispatcher.
    EventDispatcher* _dispatcher = nullptr;   // null while it is not registered
    Node* _node = nullptr;                    // null for a listener with a fixed priority
    int _fixedPriority = 0;
    float _firstUse = -1;   // View::time of the frame in which it got its first node; negative before that
    /// HIDDEN: it gets no events, but will be ACTIVE when its node is shown above the scenes again.
    enum class State { ACTIVE, PAUSED, HIDDEN } _state = State::PAUSED;
    std::size_t _index = 0;   // index among the listeners with the same id
};

/// Receives each touch by itself. It gets only the touches that its onTouchBegan has claimed by returning true.
class EventListenerTouchOneByOne : public EventListener {
public:
    static const std::string LISTENER_ID;
    static EventListenerTouchOneByOne* create();
    EventListenerTouchOneByOne() : EventListener(Type::TOUCH_ONE_BY_ONE, LISTENER_ID) {}

    bool checkAvailable() const override { return bool(onTouchBegan); }
    EventListenerTouchOneByOne* clone() const override;   // also gets the rest of the touches that this one has claimed
    /// Whether the listeners behind this one don't get the touches that it claims. A change applies at once, also to
    /// current touches: a map can leave taps to the nodes behind it, and swallow a touch that begins to drag.
    void setSwallowTouches(bool swallow) { _swallowTouches = swallow; }
    bool isSwallowTouches() const { return _swallowTouches; }
    void setTarget(TouchTarget* target) { _target = target; }

    Callback<bool(Touch*, Event*)> onTouchBegan;   // returns true to claim the touch and get the rest of it
    Callback<void(Touch*, Event*)> onTouchMoved, onTouchEnded, onTouchCancelled;

private:
    friend class EventDispatcher;
    friend class TouchArbiter;
    void receive(Event* event) override;
    bool receive(Touch* touch, EventTouch* event);   // for "began", returns whether it claims the touch

    bool _swallowTouches = false;
};

/// Receives all touches of an event with one call, except for swallowed ones.
class EventListenerTouchAllAtOnce : public EventListener {
public:
    static const std::string LISTENER_ID;
    static EventListenerTouchAllAtOnce* create();
    EventListenerTouchAllAtOnce() : EventListener(Type::TOUCH_ALL_AT_ONCE, LISTENER_ID) {}

    bool checkAvailable() const override
    {
        return onTouchesBegan || onTouchesMoved || onTouchesEnded || onTouchesCancelled;
    }
    EventListenerTouchAllAtOnce* clone() const override { return copyOf(*this); }

    Callback<void(Touches, Event*)> onTouchesBegan, onTouchesMoved, onTouchesEnded, onTouchesCancelled;

private:
    friend class EventDispatcher;
    friend class TouchArbiter;
    void receive(Event* event) override;
    void receive(Touches touches, EventTouch* event);
};

/// Has no effect: as on a phone, no key events are sent.
class EventListenerKeyboard : public EventListener {
public:
    static const std::string LISTENER_ID;
    static EventListenerKeyboard* create();
    EventListenerKeyboard() : EventListener(Type::KEYBOARD, LISTENER_ID) {}

    bool checkAvailable() const override { return onKeyPressed || onKeyReleased; }
    EventListenerKeyboard* clone() const override { return copyOf(*this); }

    Callback<void(EventKeyboard::KeyCode, Event*)> onKeyPressed, onKeyReleased;

protected:
    void receive(Event* event) override;
};

/// Has no effect: no mouse events are sent. Use touches.
class EventListenerMouse : public EventListener {
public:
    static const std::string LISTENER_ID;
    static EventListenerMouse* create();
    EventListenerMouse() : EventListener(Type::MOUSE, LISTENER_ID) {}

    bool checkAvailable() const override { return true; }
    EventListenerMouse* clone() const override { return copyOf(*this); }

    Callback<void(Event*)> onMouseDown, onMouseUp, onMouseMove, onMouseScroll;

protected:
    void receive(Event* event) override;
};

/// Receives the samples of the accelerometer. Its function gets the event, x, y, z and the time. First, switch the
/// sensor on with `setAccelerometerEnabled(true)` of a layer.
class EventListenerAcceleration : public EventListener {
public:
    static const std::string LISTENER_ID;
    static EventListenerAcceleration* create(const Callback<void(Acceleration*, Event*)>& callback);
    EventListenerAcceleration() : EventListener(Type::ACCELERATION, LISTENER_ID) {}

    bool checkAvailable() const override { return true; }
    EventListenerAcceleration* clone() const override { return copyOf(*this); }

    Callback<void(Acceleration*, Event*)> onAccelerationEvent;

protected:
    void receive(Event* event) override;
};

// Games in C++ can derive a listener for changes of the focus.
/// Has no effect: scripts can't listen to changes of the focus.
class EventListenerFocus : public EventListener {
public:
    static const std::string LISTENER_ID;

protected:
    EventListenerFocus() : EventListener(Type::UNKNOWN, LISTENER_ID) {}
};

/// Receives the custom events with one name.
class EventListenerCustom : public EventListener {
public:
    static EventListenerCustom* create(const std::string& eventName, const Callback<void(EventCustom*)>& callback);
    EventListenerCustom() : EventListener(Type::CUSTOM, {}) {}
    bool init(const std::string& eventName, const Callback<void(EventCustom*)>& callback);

    bool checkAvailable() const override { return bool(onCustomEvent); }
    EventListenerCustom* clone() const override { return copyOf(*this); }

    Callback<void(EventCustom*)> onCustomEvent;

protected:
    void receive(Event* event) override;
};

}
