#include "engine/scene/event/EventListener.h"

#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/Touch.h"

namespace cc {

void EventListener::stopListening()
{
    if (_dispatcher) _dispatcher->removeEventListener(this);
}

const std::string EventListenerTouchOneByOne::LISTENER_ID = "__cc_touch_one_by_one";
const std::string EventListenerTouchAllAtOnce::LISTENER_ID = "__cc_touch_all_at_once";
const std::string EventListenerKeyboard::LISTENER_ID = "__cc_keyboard";
const std::string EventListenerMouse::LISTENER_ID = "__cc_mouse";
const std::string EventListenerAcceleration::LISTENER_ID = "__cc_acceleration";
const std::string EventListenerFocus::LISTENER_ID = "__cc_focus_event";

EventListenerTouchOneByOne* EventListenerTouchOneByOne::create() { return autoreleased<EventListenerTouchOneByOne>(); }

EventListenerTouchOneByOne* EventListenerTouchOneByOne::clone() const
{
    auto* copy = copyOf(*this);
    TouchArbiter::copyClaims(*this, *copy);
    return copy;
}

void EventListenerTouchOneByOne::receive(Event* event)
{
    auto* touches = static_cast<EventTouch*>(event);
    for (Touch* touch : touches->getTouches()) receive(touch, touches);
}

bool EventListenerTouchOneByOne::receive(Touch* touch, EventTouch* event)
{
    switch (event->getEventCode()) {
    case EventTouch::EventCode::BEGAN: return onTouchBegan(touch, event);
    case EventTouch::EventCode::MOVED: onTouchMoved(touch, event); break;
    case EventTouch::EventCode::ENDED: onTouchEnded(touch, event); break;
    case EventTouch::EventCode::CANCELLED: onTouchCancelled(touch, event); break;
    }
    return true;
}

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::create()
{
    return autoreleased<EventListenerTouchAllAtOnce>();
}

void EventListenerTouchAllAtOnce::receive(Event* event)
{
    auto* touches = static_cast<EventTouch*>(event);
    receive(touches->getTouches(), touches);
}

void EventListenerTouchAllAtOnce::receive(Touches touches, EventTouch* event)
{
    switch (event->getEventCode()) {
    case EventTouch::EventCode::BEGAN: return onTouchesBegan(touches, event);
    case EventTouch::EventCode::MOVED: return onTouchesMoved(touches, event);
    case EventTouch::EventCode::ENDED: return onTouchesEnded(touches, event);
    case EventTouch::EventCode::CANCELLED: return onTouchesCancelled(touches, event);
    }
}

EventListenerKeyboard* EventListenerKeyboard::create() { return autoreleased<EventListenerKeyboard>(); }

void EventListenerKeyboard::receive(Event* event)
{
    auto* keyboard = static_cast<EventKeyboard*>(event);
    (keyboard->isPressed() ? onKeyPressed : onKeyReleased)(keyboard->getKeyCode(), event);
}

EventListenerMouse* EventListenerMouse::create() { return autoreleased<EventListenerMouse>(); }

void EventListenerMouse::receive(Event* event)
{
    switch (static_cast<EventMouse*>(event)->getMouseEventType()) {
    case EventMouse::MouseEventType::MOUSE_NONE: return;
    case EventMouse::MouseEventType::MOUSE_DOWN: return onMouseDown(event);
    case EventMouse::MouseEventType::MOUSE_UP: return onMouseUp(event);
    case EventMouse::MouseEventType::MOUSE_MOVE: return onMouseMove(event);
    case EventMouse::MouseEventType::MOUSE_SCROLL: return onMouseScroll(event);
    }
}

EventListenerAcceleration* EventListenerAcceleration::create(const Callback<void(Acceleration*, Event*)>& callback)
{
    auto* listener = autoreleased<EventListenerAcceleration>();
    listener->onAccelerationEvent = callback;
    return listener;
}

void EventListenerAcceleration::receive(Event* event)
{
    auto acceleration = static_cast<EventAcceleration*>(event)->getAcceleration();
    onAccelerationEvent(&acceleration, event);
}

EventListenerCustom* EventListenerCustom::create(
    const std::string& eventName, const Callback<void(EventCustom*)>& callback)
{
    return createWithInit<EventListenerCustom>(eventName, callback);
}

bool EventListenerCustom::init(const std::string& eventName, const Callback<void(EventCustom*)>& callback)
{
    _listenerID = eventName;
    onCustomEvent = callback;
    return true;
}

void EventListenerCustom::receive(Event* event) { onCustomEvent(static_cast<EventCustom*>(event)); }

}
