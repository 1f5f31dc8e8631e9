#pragma once

#include "engine/event/InputListeners.h"

namespace ccs {

/// Lets what is no node hear of touches, keys and the accelerometer: switch them on, and override their handlers.
class InputDelegate : public cc::InputReceiver {
public:
    using DispatchMode = cc::InputListeners::DispatchMode;

    InputDelegate();
    ~InputDelegate() override;

    void setTouchEnabled(bool enabled) { _input.setEnabled(cc::InputListeners::TOUCH, enabled); }
    bool isTouchEnabled() const { return _input.isEnabled(cc::InputListeners::TOUCH); }
    // One by one, it swallows the touches that it claims.
    void setTouchMode(DispatchMode mode) { _input.setTouchMode(mode); }
    DispatchMode getTouchMode() const { return _input.getTouchSettings().mode; }
    void setTouchPriority(int priority) { _input.setTouchPriority(priority); }
    int getTouchPriority() const { return _input.getTouchSettings().priority; }
    void setAccelerometerEnabled(bool enabled);   // and the device with it, whoever else listens
    bool isAccelerometerEnabled() const { return _input.isEnabled(cc::InputListeners::ACCELEROMETER); }
    void setKeypadEnabled(bool enabled) { _input.setEnabled(cc::InputListeners::KEYBOARD, enabled); }
    bool isKeypadEnabled() const { return _input.isEnabled(cc::InputListeners::KEYBOARD); }

private:
    cc::InputListeners _input;
};

}
