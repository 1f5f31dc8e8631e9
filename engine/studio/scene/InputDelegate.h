#pragma once

#include "engine/scene/event/InputListeners.h"

namespace ccs {

/// Base class for objects that are not nodes but handle touches, keys or the accelerometer. Enable these events, and
/// override their handlers.
class InputDelegate : public cc::InputReceiver {
public:
    using DispatchMode = cc::InputListeners::DispatchMode;

    InputDelegate();
    ~InputDelegate() override;

    void setTouchEnabled(bool enabled) { _input.setEnabled(cc::InputListeners::TOUCH, enabled); }
    bool isTouchEnabled() const { return _input.isEnabled(cc::InputListeners::TOUCH); }
    // With ONE_BY_ONE, this object swallows the touches that it claims.
    void setTouchMode(DispatchMode mode) { _input.setTouchMode(mode); }
    DispatchMode getTouchMode() const { return _input.getTouchSettings().mode; }
    void setTouchPriority(int priority) { _input.setTouchPriority(priority); }
    int getTouchPriority() const { return _input.getTouchSettings().priority; }
    void setAccelerometerEnabled(bool enabled);   // also switches the device, even if others use it
    bool isAccelerometerEnabled() const { return _input.isEnabled(cc::InputListeners::ACCELEROMETER); }
    void setKeypadEnabled(bool enabled) { _input.setEnabled(cc::InputListeners::KEYBOARD, enabled); }
    bool isKeypadEnabled() const { return _input.isEnabled(cc::InputListeners::KEYBOARD); }

private:
    cc::InputListeners _input;
};

}
