#pragma once

#include "engine/scene/event/InputListeners.h"
#include "engine/scene/node/Node.h"

namespace cc {

/// A node as large as the window. It can receive touches and accelerometer events, but never keys.
class Layer : public Node, public InputReceiver {
public:
    using DispatchMode = InputListeners::DispatchMode;

    static Layer* create() { return createWithInit<Layer>(); }
    Layer();
    bool init() override;
    std::string getDescription() const override;

    InputListeners& getInput() { return _input; }   // the listeners that the functions below switch on and off
    void setTouchEnabled(bool enabled) { _input.setEnabled(InputListeners::TOUCH, enabled); }
    bool isTouchEnabled() const { return _input.isEnabled(InputListeners::TOUCH); }
    void setTouchMode(DispatchMode mode) { _input.setTouchMode(mode); }
    DispatchMode getTouchMode() const { return _input.getTouchSettings().mode; }
    /// With single touches: whether a touch that this layer claims is kept from the nodes below.
    void setSwallowsTouches(bool swallows) { _input.setSwallowsTouches(swallows); }
    bool isSwallowsTouches() const { return _input.getTouchSettings().swallows; }
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;
    void onTouchesBegan(Touches touches, Event* event) override;
    void onTouchesMoved(Touches touches, Event* event) override;
    void onTouchesEnded(Touches touches, Event* event) override;
    void onTouchesCancelled(Touches touches, Event* event) override;

    void setAccelerometerEnabled(bool enabled);   // switches the sensor on, also for other listeners
    bool isAccelerometerEnabled() const { return _input.isEnabled(InputListeners::ACCELEROMETER); }
    void setAccelerometerInterval(double seconds);
    void onAcceleration(Acceleration* acceleration, Event* event) override;

    /// has no effect: as on a phone, no key events are sent
    void setKeyboardEnabled(bool enabled) { _input.setEnabled(InputListeners::KEYBOARD, enabled); }
    bool isKeyboardEnabled() const { return _input.isEnabled(InputListeners::KEYBOARD); }
    void setKeypadEnabled(bool enabled) { setKeyboardEnabled(enabled); }
    bool isKeypadEnabled() const { return isKeyboardEnabled(); }
    void onKeyReleased(EventKeyboard::KeyCode keyCode, Event* event) override;

protected:
    int executeScriptTouchHandler(EventTouch::EventCode code, Touch* touch, Event* event);
    int executeScriptTouchesHandler(EventTouch::EventCode code, Touches touches, Event* event);
    void alwaysListenToTouches();   // listens to single touches, independently of setTouchEnabled

private:
    InputListeners _input{*this, *this};
};

}
