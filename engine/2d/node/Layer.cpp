#include "engine/2d/node/Layer.h"

#include "engine/base/StringUtils.h"
#include "engine/director/Device.h"
#include "engine/event/EventDispatcher.h"
#include "engine/math/View.h"

namespace cc {

Layer::Layer()
{
    _ignoreAnchorPointForPosition = true;
    _anchorPoint = Vec2::ANCHOR_MIDDLE;
}

bool Layer::init()
{
    setContentSize(View::size);
    return true;
}

std::string Layer::getDescription() const { return StringUtils::format("<Layer | Tag = %d>", _tag); }

void Layer::replaceListener(RefPtr<EventListener>& current, EventListener* listener)
{
    if (current) _eventDispatcher->removeEventListener(current);
    current = listener;
    if (listener) _eventDispatcher->addEventListenerWithSceneGraphPriority(listener, this);
}

// ---- touches

void Layer::setTouchEnabled(bool enabled)
{
    if (enabled != isTouchEnabled()) replaceListener(_touchListener, enabled ? makeTouchListener(_touchMode) : nullptr);
}

void Layer::setTouchMode(DispatchMode mode)
{
    if (mode == _touchMode) return;
    _touchMode = mode;
    if (isTouchEnabled()) replaceListener(_touchListener, makeTouchListener(_touchMode));
}

void Layer::setSwallowsTouches(bool swallowsTouches)
{
    if (swallowsTouches == _swallowsTouches) return;
    _swallowsTouches = swallowsTouches;
    if (isTouchEnabled()) replaceListener(_touchListener, makeTouchListener(_touchMode));
}

EventListener* Layer::makeTouchListener(DispatchMode mode)
{
    if (mode == DispatchMode::ONE_BY_ONE) {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->setSwallowTouches(_swallowsTouches);
        listener->onTouchBegan = [this](Touch* touch, Event* event) { return onTouchBegan(touch, event); };
        listener->onTouchMoved = [this](Touch* touch, Event* event) { onTouchMoved(touch, event); };
        listener->onTouchEnded = [this](Touch* touch, Event* event) { onTouchEnded(touch, event); };
        listener->onTouchCancelled = [this](Touch* touch, Event* event) { onTouchCancelled(touch, event); };
        return listener;
    }
    using Touches = std::vector<Touch*>;
    auto* listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = [this](const Touches& touches, Event* event) { onTouchesBegan(touches, event); };
    listener->onTouchesMoved = [this](const Touches& touches, Event* event) { onTouchesMoved(touches, event); };
    listener->onTouchesEnded = [this](const Touches& touches, Event* event) { onTouchesEnded(touches, event); };
    listener->onTouchesCancelled = [this](const Touches& touches, Event* event) { onTouchesCancelled(touches, event); };
    return listener;
}

using Code = EventTouch::EventCode;

bool Layer::onTouchBegan(Touch* touch, Event* event)
{
    return _scriptType == kScriptTypeNone || executeScriptTouchHandler(Code::BEGAN, touch, event);
}

void Layer::onTouchMoved(Touch* touch, Event* event) { executeScriptTouchHandler(Code::MOVED, touch, event); }

void Layer::onTouchEnded(Touch* touch, Event* event) { executeScriptTouchHandler(Code::ENDED, touch, event); }

void Layer::onTouchCancelled(Touch* touch, Event* event) { executeScriptTouchHandler(Code::CANCELLED, touch, event); }

void Layer::onTouchesBegan(const std::vector<Touch*>& touches, Event* event)
{
    executeScriptTouchesHandler(Code::BEGAN, touches, event);
}

void Layer::onTouchesMoved(const std::vector<Touch*>& touches, Event* event)
{
    executeScriptTouchesHandler(Code::MOVED, touches, event);
}

void Layer::onTouchesEnded(const std::vector<Touch*>& touches, Event* event)
{
    executeScriptTouchesHandler(Code::ENDED, touches, event);
}

void Layer::onTouchesCancelled(const std::vector<Touch*>& touches, Event* event)
{
    executeScriptTouchesHandler(Code::CANCELLED, touches, event);
}

int Layer::executeScriptTouchHandler(Code code, Touch* touch, Event* event)
{
    return sendScriptEvent(TouchScriptData{int(code), this, touch, event});
}

int Layer::executeScriptTouchesHandler(Code code, const std::vector<Touch*>& touches, Event* event)
{
    return sendScriptEvent(TouchesScriptData{int(code), this, touches, event});
}

// ---- accelerometer and keys

void Layer::setAccelerometerEnabled(bool enabled)
{
    if (enabled == isAccelerometerEnabled()) return;
    Device::setAccelerometerEnabled(enabled);
    auto onSample = [this](Acceleration* acceleration, Event* event) { onAcceleration(acceleration, event); };
    replaceListener(_accelerationListener, enabled ? EventListenerAcceleration::create(onSample) : nullptr);
}

void Layer::setAccelerometerInterval(double seconds)
{
    if (isAccelerometerEnabled() && _running) Device::setAccelerometerInterval(float(seconds));
}

void Layer::onAcceleration(Acceleration* acceleration, Event*)
{
    sendScriptEvent(AccelerationScriptData{this, *acceleration});
}

void Layer::setKeyboardEnabled(bool enabled)
{
    if (enabled == isKeyboardEnabled()) return;
    if (!enabled) return replaceListener(_keyboardListener, nullptr);
    auto* listener = EventListenerKeyboard::create();
    listener->onKeyPressed = [this](EventKeyboard::KeyCode key, Event* event) { onKeyPressed(key, event); };
    listener->onKeyReleased = [this](EventKeyboard::KeyCode key, Event* event) { onKeyReleased(key, event); };
    replaceListener(_keyboardListener, listener);
}

void Layer::onKeyReleased(EventKeyboard::KeyCode keyCode, Event*)
{
    sendScriptEvent(KeypadScriptData{int(keyCode), this});
}

}
