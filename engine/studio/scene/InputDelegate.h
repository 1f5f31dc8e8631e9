#pragma once

#include "engine/2d/node/Layer.h"
#include "engine/event/EventListener.h"

namespace ccs {

/// Lets what is no node hear of touches, keys and the accelerometer: switch them on, and override their handlers.
class InputDelegate {
public:
    using DispatchMode = cc::Layer::DispatchMode;
    using Touches = std::vector<cc::Touch*>;

    InputDelegate();
    InputDelegate(const InputDelegate&) = delete;
    virtual ~InputDelegate();

    void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return _touchListener; }
    void setTouchMode(DispatchMode mode);   // one by one, it swallows the touches that it claims
    DispatchMode getTouchMode() const { return _touchMode; }
    void setTouchPriority(int priority);
    int getTouchPriority() const { return _touchPriority; }
    void setAccelerometerEnabled(bool enabled);   // and the device with it, whoever else listens
    bool isAccelerometerEnabled() const { return _accelerationListener; }
    void setKeypadEnabled(bool enabled);
    bool isKeypadEnabled() const { return _keyboardListener; }

    virtual bool onTouchBegan(cc::Touch*, cc::Event*) { return true; }
    virtual void onTouchMoved(cc::Touch*, cc::Event*) {}
    virtual void onTouchEnded(cc::Touch*, cc::Event*) {}
    virtual void onTouchCancelled(cc::Touch*, cc::Event*) {}
    virtual void onTouchesBegan(const Touches&, cc::Event*) {}
    virtual void onTouchesMoved(const Touches&, cc::Event*) {}
    virtual void onTouchesEnded(const Touches&, cc::Event*) {}
    virtual void onTouchesCancelled(const Touches&, cc::Event*) {}
    virtual void onAcceleration(cc::Acceleration*, cc::Event*) {}
    virtual void onKeyPressed(cc::EventKeyboard::KeyCode, cc::Event*) {}
    virtual void onKeyReleased(cc::EventKeyboard::KeyCode, cc::Event*) {}

private:
    static constexpr int aheadOfNodes = -1;

    cc::EventListener* createTouchListener();
    cc::EventListener* createKeyboardListener();
    void replace(cc::RefPtr<cc::EventListener>& current, cc::EventListener* listener, int priority = aheadOfNodes);

    cc::RefPtr<cc::EventDispatcher> _dispatcher;
    cc::RefPtr<cc::EventListener> _touchListener, _accelerationListener, _keyboardListener;   // null while it is off
    DispatchMode _touchMode = DispatchMode::ALL_AT_ONCE;
    int _touchPriority = aheadOfNodes;
};

}
