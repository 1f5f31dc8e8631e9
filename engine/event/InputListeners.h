#pragma once

#include "engine/event/EventListener.h"

#include <array>

namespace cc {

/// Hears of touches, keys and the accelerometer, of each once its listener is there.
class InputReceiver {
public:
    virtual ~InputReceiver() = default;
    virtual bool onTouchBegan(Touch*, Event*) { return true; }   // whether the rest of the touch is to come
    virtual void onTouchMoved(Touch*, Event*) {}
    virtual void onTouchEnded(Touch*, Event*) {}
    virtual void onTouchCancelled(Touch*, Event*) {}
    virtual void onTouchesBegan(Touches, Event*) {}
    virtual void onTouchesMoved(Touches, Event*) {}
    virtual void onTouchesEnded(Touches, Event*) {}
    virtual void onTouchesCancelled(Touches, Event*) {}
    virtual void onKeyPressed(EventKeyboard::KeyCode, Event*) {}
    virtual void onKeyReleased(EventKeyboard::KeyCode, Event*) {}
    virtual void onAcceleration(Acceleration*, Event*) {}
};

/// Switches the input of a receiver on and off: it makes, replaces and removes the listeners.
class InputListeners {
public:
    enum Kind { TOUCH, KEYBOARD, ACCELEROMETER, KINDS };
    enum class DispatchMode { ALL_AT_ONCE, ONE_BY_ONE };
    struct TouchSettings {
        DispatchMode mode = DispatchMode::ALL_AT_ONCE;
        bool swallows = true;   // one by one: what it claims goes to nobody below
        int priority = 0;       // 0: the node's place in the scene
        bool operator==(const TouchSettings&) const = default;
    };

    InputListeners(InputReceiver& receiver, Node& node);                    // where the node stands
    InputListeners(InputReceiver& receiver, EventDispatcher* dispatcher);   // ahead of all nodes
    ~InputListeners();
    InputListeners(const InputListeners&) = delete;

    void setEnabled(Kind kind, bool enabled);
    bool isEnabled(Kind kind) const { return _inputs[kind].enabled; }
    void stop(Kind kind);   // until it is switched on again; it still says that it is enabled
    void setTouchSettings(const TouchSettings& settings);
    void setTouchMode(DispatchMode mode) { setTouchSettings({mode, _settings.swallows, _settings.priority}); }
    void setSwallowsTouches(bool swallows) { setTouchSettings({_settings.mode, swallows, _settings.priority}); }
    void setTouchPriority(int priority) { setTouchSettings({_settings.mode, _settings.swallows, priority}); }
    const TouchSettings& getTouchSettings() const { return _settings; }

    static EventListener* makeTouchListener(InputReceiver& receiver, const TouchSettings& settings);

private:
    struct Input {
        bool enabled = false;
        RefPtr<EventListener> listener;
    };
    void start(Kind kind);

    InputReceiver& _receiver;
    Node* _node;                           // null without one
    RefPtr<EventDispatcher> _dispatcher;   // null with one
    TouchSettings _settings;
    std::array<Input, KINDS> _inputs;
};

}
