#pragma once

#include "engine/scene/event/EventListener.h"

#include <array>

namespace cc {

/// Gets touches, keys and samples of the accelerometer. InputListeners switches each of them on and off.
class InputReceiver {
public:
    virtual ~InputReceiver() = default;
    virtual bool onTouchBegan(Touch*, Event*) { return true; }   // returns true to get the rest of the touch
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

/// Switches the input of a receiver on and off, by adding and removing its listeners.
class InputListeners {
public:
    enum Kind { TOUCH, KEYBOARD, ACCELEROMETER, KINDS };
    enum class DispatchMode { ALL_AT_ONCE, ONE_BY_ONE };
    struct TouchSettings {
        DispatchMode mode = DispatchMode::ALL_AT_ONCE;
        bool swallows = true;   // only for ONE_BY_ONE: claimed touches don't reach nodes behind
        int priority = 0;       // 0 for the position of the node in the scene
        bool operator==(const TouchSettings&) const = default;
    };

    InputListeners(InputReceiver& receiver, Node& node);                    // with the priority of the node
    InputListeners(InputReceiver& receiver, EventDispatcher* dispatcher);   // before all nodes
    ~InputListeners();
    InputListeners(const InputListeners&) = delete;

    void setEnabled(Kind kind, bool enabled);
    bool isEnabled(Kind kind) const { return _inputs[kind].enabled; }
    void stop(Kind kind);   // until it is enabled again; isEnabled() doesn't change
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
    Node* _node;                           // null when there is a _dispatcher
    RefPtr<EventDispatcher> _dispatcher;   // null when there is a _node
    TouchSettings _settings;
    std::array<Input, KINDS> _inputs;
};

}
