#include "engine/studio/scene/InputDelegate.h"

#include "engine/director/Device.h"
#include "engine/director/Director.h"
#include "engine/event/EventDispatcher.h"

namespace ccs {

using namespace cc;
using std::bind_front;

InputDelegate::InputDelegate() : _dispatcher(Director::getInstance()->getEventDispatcher()) {}

InputDelegate::~InputDelegate()
{
    setTouchEnabled(false);
    setAccelerometerEnabled(false);
    setKeypadEnabled(false);
}

void InputDelegate::setTouchEnabled(bool enabled)
{
    if (enabled != isTouchEnabled()) replace(_touchListener, enabled ? createTouchListener() : nullptr, _touchPriority);
}

void InputDelegate::setTouchMode(DispatchMode mode)
{
    if (std::exchange(_touchMode, mode) != mode && isTouchEnabled())
        replace(_touchListener, createTouchListener(), _touchPriority);
}

void InputDelegate::setTouchPriority(int priority)
{
    if (std::exchange(_touchPriority, priority) != priority && isTouchEnabled())
        replace(_touchListener, createTouchListener(), _touchPriority);
}

void InputDelegate::setAccelerometerEnabled(bool enabled)
{
    if (enabled == isAccelerometerEnabled()) return;
    Device::setAccelerometerEnabled(enabled);
    const auto onSample = bind_front(&InputDelegate::onAcceleration, this);
    replace(_accelerationListener, enabled ? EventListenerAcceleration::create(onSample) : nullptr);
}

void InputDelegate::setKeypadEnabled(bool enabled)
{
    if (enabled != isKeypadEnabled()) replace(_keyboardListener, enabled ? createKeyboardListener() : nullptr);
}

EventListener* InputDelegate::createTouchListener()
{
    if (_touchMode == DispatchMode::ONE_BY_ONE) {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->setSwallowTouches(true);
        listener->onTouchBegan = bind_front(&InputDelegate::onTouchBegan, this);
        listener->onTouchMoved = bind_front(&InputDelegate::onTouchMoved, this);
        listener->onTouchEnded = bind_front(&InputDelegate::onTouchEnded, this);
        listener->onTouchCancelled = bind_front(&InputDelegate::onTouchCancelled, this);
        return listener;
    }
    auto* listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = bind_front(&InputDelegate::onTouchesBegan, this);
    listener->onTouchesMoved = bind_front(&InputDelegate::onTouchesMoved, this);
    listener->onTouchesEnded = bind_front(&InputDelegate::onTouchesEnded, this);
    listener->onTouchesCancelled = bind_front(&InputDelegate::onTouchesCancelled, this);
    return listener;
}

EventListener* InputDelegate::createKeyboardListener()
{
    auto* listener = EventListenerKeyboard::create();
    listener->onKeyPressed = bind_front(&InputDelegate::onKeyPressed, this);
    listener->onKeyReleased = bind_front(&InputDelegate::onKeyReleased, this);
    return listener;
}

void InputDelegate::replace(RefPtr<EventListener>& current, EventListener* listener, int priority)
{
    _dispatcher->removeEventListener(current);
    current = listener;
    if (listener) _dispatcher->addEventListenerWithFixedPriority(listener, priority);
}

}
