#include "engine/scene/node/Layer.h"

#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/scene/event/CCAccelerometerDispatcher.h"
#include "engine/scene/event/EventDispatcher.h"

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

// ---- touches

using Code = EventTouch::EventCode;

bool Layer::onTouchBegan(Touch* touch, Event* event)
{
    return _scriptType == kScriptTypeNone || executeScriptTouchHandler(Code::BEGAN, touch, event);
}

void Layer::onTouchMoved(Touch* touch, Event* event) { executeScriptTouchHandler(Code::MOVED, touch, event); }

void Layer::onTouchEnded(Touch* touch, Event* event) { executeScriptTouchHandler(Code::ENDED, touch, event); }

void Layer::onTouchCancelled(Touch* touch, Event* event) { executeScriptTouchHandler(Code::CANCELLED, touch, event); }

void Layer::onTouchesBegan(Touches touches, Event* event) { executeScriptTouchesHandler(Code::BEGAN, touches, event); }

void Layer::onTouchesMoved(Touches touches, Event* event) { executeScriptTouchesHandler(Code::MOVED, touches, event); }

void Layer::onTouchesEnded(Touches touches, Event* event) { executeScriptTouchesHandler(Code::ENDED, touches, event); }

void Layer::onTouchesCancelled(Touches touches, Event* event)
{
    executeScriptTouchesHandler(Code::CANCELLED, touches, event);
}

int Layer::executeScriptTouchHandler(Code code, Touch* touch, Event* event)
{
    return sendScriptEvent(TouchScriptData{int(code), this, touch, event});
}

int Layer::executeScriptTouchesHandler(Code code, Touches touches, Event* event)
{
    return sendScriptEvent(TouchesScriptData{int(code), this, touches, event});
}

void Layer::alwaysListenToTouches()
{
    auto* listener = InputListeners::makeTouchListener(*this, {.mode = DispatchMode::ONE_BY_ONE});
    _eventDispatcher->addEventListenerWithSceneGraphPriority(listener, this);
}

// ---- accelerometer and keys

void Layer::setAccelerometerEnabled(bool enabled)
{
    if (!enabled && !isAccelerometerEnabled()) return;   // another layer may be using the accelerometer
    CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerEnabled(enabled);
    _input.setEnabled(InputListeners::ACCELEROMETER, enabled);
}

void Layer::setAccelerometerInterval(double seconds)
{
    if (isAccelerometerEnabled() && _running)
        CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerInterval(float(seconds));
}

void Layer::onAcceleration(Acceleration* acceleration, Event*)
{
    sendScriptEvent(AccelerationScriptData{this, *acceleration});
}

void Layer::onKeyReleased(EventKeyboard::KeyCode keyCode, Event*)
{
    sendScriptEvent(KeypadScriptData{int(keyCode), this});
}

}
