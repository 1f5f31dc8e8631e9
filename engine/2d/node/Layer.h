#pragma once

#include "engine/2d/node/Node.h"
#include "engine/event/EventListener.h"

namespace cc {

/// A node as large as the window that can receive touches, keys and the accelerometer, for itself or for a script.
class Layer : public Node {
public:
    enum class DispatchMode { ALL_AT_ONCE, ONE_BY_ONE };

    static Layer* create() { return createWithInit<Layer>(); }
    Layer();
    bool init() override;
    std::string getDescription() const override;

    void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return _touchListener; }
    virtual void setTouchMode(DispatchMode mode);
    virtual DispatchMode getTouchMode() const { return _touchMode; }
    virtual void setSwallowsTouches(bool swallowsTouches);   // one by one: what it claims goes to no layer below
    virtual bool isSwallowsTouches() const { return _swallowsTouches; }
    virtual bool onTouchBegan(Touch* touch, Event* event);
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);
    virtual void onTouchesBegan(const std::vector<Touch*>& touches, Event* event);
    virtual void onTouchesMoved(const std::vector<Touch*>& touches, Event* event);
    virtual void onTouchesEnded(const std::vector<Touch*>& touches, Event* event);
    virtual void onTouchesCancelled(const std::vector<Touch*>& touches, Event* event);

    virtual void setAccelerometerEnabled(bool enabled);
    virtual bool isAccelerometerEnabled() const { return _accelerationListener; }
    virtual void setAccelerometerInterval(double seconds);
    virtual void onAcceleration(Acceleration* acceleration, Event* event);

    virtual void setKeyboardEnabled(bool enabled);
    virtual bool isKeyboardEnabled() const { return _keyboardListener; }
    void setKeypadEnabled(bool enabled) { setKeyboardEnabled(enabled); }
    bool isKeypadEnabled() const { return isKeyboardEnabled(); }
    virtual void onKeyPressed(EventKeyboard::KeyCode, Event*) {}
    virtual void onKeyReleased(EventKeyboard::KeyCode keyCode, Event* event);

protected:
    int executeScriptTouchHandler(EventTouch::EventCode code, Touch* touch, Event* event);
    int executeScriptTouchesHandler(EventTouch::EventCode code, const std::vector<Touch*>& touches, Event* event);
    EventListener* makeTouchListener(DispatchMode mode);

private:
    void replaceListener(RefPtr<EventListener>& current, EventListener* listener);

    RefPtr<EventListener> _touchListener, _keyboardListener, _accelerationListener;
    DispatchMode _touchMode = DispatchMode::ALL_AT_ONCE;
    bool _swallowsTouches = true;
};

}
