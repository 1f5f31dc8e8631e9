#include "engine/event/EventListener.h"

#include "engine/event/EventDispatcher.h"
#include "engine/event/Touch.h"

#include <algorithm>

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

namespace {

template<class Callback, class... A> void call(const Callback& callback, A&&... a)
{
    if (callback) callback(std::forward<A>(a)...);
}

}

EventListenerTouchOneByOne* EventListenerTouchOneByOne::create() { return autoreleased<EventListenerTouchOneByOne>(); }

bool EventListenerTouchOneByOne::receive(Touch* touch, EventTouch* event)
{
    using EventCode = EventTouch::EventCode;
    const auto code = event->getEventCode();
    if (code == EventCode::BEGAN) {
        if (!onTouchBegan || !onTouchBegan(touch, event)) return false;
        // The end of a touch may have been missed. No more than so many live at a time, the newest of them.
        if (_claimedTouches.size() == EventTouch::MAX_TOUCHES) _claimedTouches.erase(_claimedTouches.begin());
        _claimedTouches.push_back(touch->getObjectID());
        return true;
    }
    auto claimed = std::find(_claimedTouches.begin(), _claimedTouches.end(), touch->getObjectID());
    if (claimed == _claimedTouches.end()) return false;
    if (code != EventCode::MOVED) _claimedTouches.erase(claimed);
    call(code == EventCode::MOVED   ? onTouchMoved
         : code == EventCode::ENDED ? onTouchEnded
                                    : onTouchCancelled,
        touch, event);
    return true;
}

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::create()
{
    return autoreleased<EventListenerTouchAllAtOnce>();
}

void EventListenerTouchAllAtOnce::receive(Touches touches, EventTouch* event)
{
    switch (event->getEventCode()) {
    case EventTouch::EventCode::BEGAN: return call(onTouchesBegan, touches, event);
    case EventTouch::EventCode::MOVED: return call(onTouchesMoved, touches, event);
    case EventTouch::EventCode::ENDED: return call(onTouchesEnded, touches, event);
    case EventTouch::EventCode::CANCELLED: return call(onTouchesCancelled, touches, event);
    }
}

EventListenerKeyboard* EventListenerKeyboard::create() { return autoreleased<EventListenerKeyboard>(); }

void EventListenerKeyboard::receive(Event* event)
{
    auto* keyboard = static_cast<EventKeyboard*>(event);
    call(keyboard->isPressed() ? onKeyPressed : onKeyReleased, keyboard->getKeyCode(), event);
}

EventListenerMouse* EventListenerMouse::create() { return autoreleased<EventListenerMouse>(); }

void EventListenerMouse::receive(Event* event)
{
    switch (static_cast<EventMouse*>(event)->getMouseEventType()) {
    case EventMouse::MouseEventType::MOUSE_NONE: return;
    case EventMouse::MouseEventType::MOUSE_DOWN: return call(onMouseDown, event);
    case EventMouse::MouseEventType::MOUSE_UP: return call(onMouseUp, event);
    case EventMouse::MouseEventType::MOUSE_MOVE: return call(onMouseMove, event);
    case EventMouse::MouseEventType::MOUSE_SCROLL: return call(onMouseScroll, event);
    }
}

EventListenerAcceleration* EventListenerAcceleration::create(const std::function<void(Acceleration*, Event*)>& callback)
{
    auto* listener = autoreleased<EventListenerAcceleration>();
    listener->onAccelerationEvent = callback;
    return listener;
}

void EventListenerAcceleration::receive(Event* event)
{
    auto acceleration = static_cast<EventAcceleration*>(event)->getAcceleration();
    call(onAccelerationEvent, &acceleration, event);
}

EventListenerCustom* EventListenerCustom::create(
    const std::string& eventName, const std::function<void(EventCustom*)>& callback)
{
    return createWithInit<EventListenerCustom>(eventName, callback);
}

bool EventListenerCustom::init(const std::string& eventName, const std::function<void(EventCustom*)>& callback)
{
    _listenerID = eventName;
    onCustomEvent = callback;
    return true;
}

void EventListenerCustom::receive(Event* event) { call(onCustomEvent, static_cast<EventCustom*>(event)); }

}
